import type { IncomingMessage } from 'node:http';
import type { ServiceRequest } from './service';

/** A request to one of the services, or to the server itself when `host` is empty. */
export async function readRequest(
  incoming: IncomingMessage,
  host: string,
  path: string,
  query: URLSearchParams,
): Promise<ServiceRequest> {
  const chunks: Buffer[] = [];
  for await (const chunk of incoming) chunks.push(chunk);
  const text = Buffer.concat(chunks).toString('utf8');
  const headers = headersOf(incoming);
  return {
    method: incoming.method ?? 'GET',
    host,
    path,
    params: {},
    query,
    headers,
    cookies: cookiesOf(headers.cookie),
    text,
    json: jsonOf(text),
    form: new URLSearchParams(headers['content-type']?.includes('form-urlencoded') ? text : ''),
  };
}

/** A page may not set `Cookie` itself: what it sends in `X-Cookie` takes its place. */
function headersOf(incoming: IncomingMessage): Readonly<Record<string, string>> {
  const headers: Record<string, string> = {};
  for (const [name, value] of Object.entries(incoming.headers)) {
    if (value !== undefined) headers[name] = Array.isArray(value) ? value.join(', ') : value;
  }
  const { 'x-cookie': cookie, [THROUGH_WORKER]: _, ...rest } = headers;
  return cookie === undefined ? rest : { ...rest, cookie };
}

/** Set by the page's worker on everything that it passes on. */
export const THROUGH_WORKER = 'x-through-worker';

function cookiesOf(header = ''): Readonly<Record<string, string>> {
  const pairs = header.split(';').flatMap((pair) => {
    const at = pair.indexOf('=');
    return at < 0 ? [] : [[pair.slice(0, at).trim(), pair.slice(at + 1).trim()]];
  });
  return Object.fromEntries(pairs);
}

function jsonOf(text: string): Readonly<Record<string, unknown>> {
  try {
    const value: unknown = JSON.parse(text);
    return typeof value === 'object' && value !== null ? (value as Readonly<Record<string, unknown>>) : {};
  } catch {
    return {};
  }
}
