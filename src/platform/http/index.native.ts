import { createHttp } from './exchange';

export const http = createHttp({
  sendHeaders: (headers) => ({ ...headers }),
  setCookieHeader: 'set-cookie',
  decodesParts: false, // a phone decodes beside the app's own thread
});
