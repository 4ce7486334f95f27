import { connectivity } from '../connectivity';
import { createHttp } from './exchange';

// A page may neither send `Cookie` nor read `Set-Cookie`, so both travel under names of their own.
export const http = createHttp({
  sendHeaders: (headers) =>
    Object.fromEntries(
      Object.entries(headers).map(([name, value]) => [name.toLowerCase() === 'cookie' ? 'X-Cookie' : name, value]),
    ),
  setCookieHeader: 'x-set-cookie',
  decodesParts: true,
  // The test console's flight mode has to keep requests in, which the browser itself would let through.
  fetch: (address, options) =>
    connectivity.current().isConnected === false
      ? Promise.reject(new TypeError('No network'))
      : fetch(address, options),
});
