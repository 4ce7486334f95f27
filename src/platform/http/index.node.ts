import { createHttp } from './exchange';

export const http = createHttp({
  sendHeaders: (headers) => ({ ...headers }),
  setCookieHeader: 'set-cookie',
  decodesParts: true,
});
