import { createBreaks } from '../breaks';
import { connectivity } from '../connectivity';
import { passFault } from '../testConsole';
import type { Http, HttpAnswer, HttpBody, HttpFailure, HttpRequest } from './types';

/** Where the browser's `fetch` and the phone's differ. */
export interface Side {
  /** What to send for the caller's headers. */
  sendHeaders(headers: Readonly<Record<string, string>>): Record<string, string>;
  /** The header that brings the cookies a server sets. */
  readonly setCookieHeader: string;
  /** Decodes a body while it comes in. A browser's own way holds up the page at the end of many megabytes. */
  readonly decodesParts: boolean;
  /** What keeps a request out of the device's cache where `fetch` knows of none. */
  readonly uncachedHeaders?: Readonly<Record<string, string>>;
  readonly fetch?: typeof fetch;
}

type Stop = 'timeout' | 'cancelled' | 'tooLarge';

export function createHttp(side: Side): Http {
  return {
    async request(request) {
      const controller = new AbortController();
      let stop: Stop | undefined;
      // Raced against the exchange, since not every device lets go of a body that is being read.
      const stopped = new Promise<never>((_, reject) => {
        controller.signal.addEventListener('abort', () => reject(new Error(stop)));
      });
      stopped.catch(() => {});
      const end = (reason: Stop) => {
        stop ??= reason;
        controller.abort();
      };
      const cancel = () => end('cancelled');
      const timer = request.timeoutMs === undefined ? undefined : setTimeout(end, request.timeoutMs, 'timeout');
      let silence: ReturnType<typeof setTimeout> | undefined;
      const listen = () => {
        clearTimeout(silence);
        if (request.silenceMs !== undefined) silence = setTimeout(end, request.silenceMs, 'timeout');
      };
      listen();
      request.signal?.addEventListener('abort', cancel);
      if (request.signal?.aborted) cancel();
      try {
        return await Promise.race([stopped, exchange(side, request, controller.signal, { listen, end })]);
      } catch (error) {
        return failure(
          request,
          stop ?? (connectivity.current().isConnected === false ? 'noNetwork' : 'unreachable'),
          error,
        );
      } finally {
        clearTimeout(timer);
        clearTimeout(silence);
        request.signal?.removeEventListener('abort', cancel);
      }
    },
  };
}

async function exchange(
  side: Side,
  request: HttpRequest,
  signal: AbortSignal,
  { listen, end }: { readonly listen: () => void; readonly end: (reason: Stop) => void },
): Promise<HttpAnswer> {
  signal.throwIfAborted?.();
  await passFault('http', 'request');
  const body = request.body && encode(request.body);
  const response = await (side.fetch ?? fetch)(request.url, {
    method: request.method ?? (body ? 'POST' : 'GET'),
    headers: side.sendHeaders({
      ...(body?.type && { 'Content-Type': body.type }),
      ...(request.isUncached && side.uncachedHeaders),
      ...request.headers,
    }),
    body: body?.text,
    credentials: request.cookies ? 'include' : 'omit',
    ...(request.isUncached && { cache: 'no-store' }),
    signal,
  });
  const maxLength = (response.ok && request.maxLength) || Number.POSITIVE_INFINITY;
  const onNews = (length: number) => {
    if (length > maxLength) end('tooLarge');
    listen();
  };
  onNews(Number(response.headers.get('content-length')) || 0);
  // Read as a whole, a body tells nothing until its end.
  const isInParts = side.decodesParts || request.silenceMs !== undefined || request.maxLength !== undefined;
  const parts = isInParts ? await readParts(response, onNews) : [await response.text()];
  const headers: Record<string, string> = {};
  // Some devices call back once for each `Set-Cookie`; `get` gives them joined.
  response.headers.forEach((_, name) => {
    headers[name.toLowerCase()] = response.headers.get(name) ?? '';
  });
  return {
    ok: true,
    status: response.status,
    headers,
    setCookie: headers[side.setCookieHeader] ?? '',
    // Not `join`: added up, the parts are put together only when somebody looks at the text.
    text: parts.reduce((text, part) => text + part, ''),
    parts,
    url: response.url || request.url,
  };
}

async function readParts(response: Response, onNews: (length: number) => void): Promise<readonly string[]> {
  const reader = response.body?.getReader();
  if (!reader) return [await response.text()];
  const decoder = new TextDecoder();
  const parts: string[] = [];
  let length = 0;
  const takeBreak = createBreaks();
  for (;;) {
    await takeBreak(); // what has come already is read without any
    const { done, value } = await reader.read();
    const part = done ? decoder.decode() : decoder.decode(value, { stream: true });
    parts.push(part);
    length += part.length;
    onNews(length);
    if (done) return parts;
  }
}

function encode(body: HttpBody): { readonly text: string; readonly type?: string } {
  if ('json' in body) return { text: JSON.stringify(body.json), type: 'application/json' };
  if ('text' in body) return { text: body.text, type: body.contentType };
  const pairs = Object.entries(body.form).map((pair) => pair.map(encodeURIComponent).join('='));
  return { text: pairs.join('&'), type: 'application/x-www-form-urlencoded' };
}

const MESSAGES: Record<HttpFailure['reason'], string> = {
  timeout: 'No complete answer in time',
  tooLarge: 'The answer is too large',
  cancelled: 'Cancelled',
  noNetwork: 'The device is offline',
  unreachable: 'No answer',
};

function failure({ url, method = 'GET' }: HttpRequest, reason: HttpFailure['reason'], error: unknown): HttpFailure {
  // The query stays out: it may hold what no log should.
  const place = `${method} ${url.split('?')[0]}`;
  const detail = reason === 'unreachable' && error instanceof Error ? ` (${error.message})` : '';
  return { ok: false, reason, message: `${MESSAGES[reason]}: ${place}${detail}` };
}
