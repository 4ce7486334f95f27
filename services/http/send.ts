import type { IncomingMessage, ServerResponse } from 'node:http';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import type { Answer } from './service';

type Range = { readonly start: number; readonly end: number };

/** What a `Range` header asks for; a header of another form counts as none, and the caller gets everything. */
export function rangeOf(header: string | undefined, size: number): Range | 'everything' | 'outside' {
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(header ?? '') ?? [];
  if (from === undefined || to === undefined || (from === '' && to === '')) return 'everything';
  const start = from === '' ? Math.max(0, size - Number(to)) : Number(from);
  const end = from === '' || to === '' ? size : Math.min(size, Number(to) + 1);
  return start < end ? { start, end } : 'outside';
}

/** Writes an answer; a request for a part gets that part. */
export async function send(request: IncomingMessage, response: ServerResponse, answer: Answer): Promise<void> {
  const { body = '' } = answer;
  let status = answer.status ?? 200;
  for (const [name, value] of Object.entries(answer.headers ?? {})) response.setHeader(name, value);
  if (answer.setCookies?.length) response.setHeader('set-cookie', [...answer.setCookies]);

  if (typeof body === 'string') {
    response.setHeader('content-length', Buffer.byteLength(body));
    response.writeHead(status).end(request.method === 'HEAD' ? undefined : body);
    return;
  }
  if (body.kind === 'silence') return;
  if (body.kind === 'stream') {
    response.writeHead(status);
    response.flushHeaders();
    body.opened((text) => response.write(text));
    return;
  }

  response.setHeader('accept-ranges', 'bytes');
  const asked = status === 200 ? rangeOf(request.headers.range, body.size) : 'everything';
  if (asked === 'outside') {
    response.writeHead(416, { 'content-range': `bytes */${body.size}` }).end();
    return;
  }
  const range = asked === 'everything' ? { start: 0, end: body.size } : asked;
  if (asked !== 'everything') {
    status = 206;
    response.setHeader('content-range', `bytes ${range.start}-${range.end - 1}/${body.size}`);
  }
  response.setHeader('content-length', range.end - range.start);
  response.writeHead(status);
  if (request.method === 'HEAD') {
    response.end();
    return;
  }
  // A player that seeks drops the old request: no fault of ours.
  await pipeline(Readable.from(body.read(range.start, range.end)), response).catch(() => response.destroy());
}
