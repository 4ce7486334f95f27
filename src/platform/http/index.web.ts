import { createHttp } from './exchange';

// A page may neither send `Cookie` nor read `Set-Cookie`, so both travel under names of their own.
export const http = createHttp({
  sendHeaders: (headers) =>
    Object.fromEntries(
      Object.entries(headers).map(([name, value]) => [name.toLowerCase() === 'cookie' ? 'X-Cookie' : name, value]),
    ),
  setCookieHeader: 'x-set-cookie',
  isOffline: () => navigator.onLine === false,
});
