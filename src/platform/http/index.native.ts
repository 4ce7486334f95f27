import { createHttp } from './exchange';

export const http = createHttp({
  sendHeaders: (headers) => ({ ...headers }),
  setCookieHeader: 'set-cookie',
  uncachedHeaders: { 'Cache-Control': 'no-cache, no-store' },
  decodesParts: false, // a phone decodes beside the app's own thread
});
