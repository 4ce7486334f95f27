/*
 * Turns an `Answer` into an HTTP response. Status and headers are set first, then the kind of body
 * decides the route: text goes out at once, silence leaves the request hanging, a stream stays
 * open for its writer, and bytes are read in the range that `rangeOf` worked out. A bad line sends
 * the bytes through `over`, which slows them or breaks them off.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { setTimeout as wait } from 'node:timers/promises';
import { bytes } from './body';
import type { Answer } from './service';

type Range = { readonly start: number; readonly end: number };

/** What a `Range` header asks for; a header of another form counts as none, and the caller gets everything. */
export function rangeOf(header: string | undefined, size: number): Range | 'everything' | 'outside' {
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(header ?? '') ?? [];
  if (from === undefined || to === undefined || (from === '' && to === '')) return 'everything';
  // With a size of 2000, `bytes=-500` gives 1500 to 2000 and `bytes=0-99` gives 0 to 100, as `end`
  // is exclusive here. A start at or past the size, or behind its own end, is 'outside'.
  const start = from === '' ? Math.max(0, size - Number(to)) : Number(from);
  const end = from === '' || to === '' ? size : Math.min(size, Number(to) + 1);
  return start < end ? { start, end } : 'outside';
}

/** A bad line. */
export interface Line {
  readonly bytesPerSec?: number;
  /** The connection breaks after so many bytes of the body. */
  readonly cutAfterBytes?: number;
}

/** Writes an answer; a request for a part gets that part, unless the part is of an older file (`If-Range`). */
export async function send(
  request: IncomingMessage,
  response: ServerResponse,
  answer: Answer,
  line: Line = {},
): Promise<void> {
  const isBad = line.bytesPerSec !== undefined || line.cutAfterBytes !== undefined;
  const { body: given = '' } = answer;
  // Only bytes pass through `over`, so on a bad line text must become bytes too.
  const body = isBad && typeof given === 'string' ? bytes(Buffer.from(given)) : given;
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
  const { range: wanted, 'if-range': version } = request.headers;
  // Compares with the `etag` that the loop over the answer's headers has already put on the
  // response.
  const isSameFile = version === undefined || version === response.getHeader('etag');
  const asked = status === 200 && isSameFile ? rangeOf(wanted, body.size) : 'everything';
  if (asked === 'outside') {
    response.writeHead(416, { 'content-range': `bytes */${body.size}` }).end();
    return;
  }
  const range = asked === 'everything' ? { start: 0, end: body.size } : asked;
  if (asked !== 'everything') {
    status = 206;
    // The header names the last byte itself: 0 to 100 of 2000 becomes `bytes 0-99/2000`.
    response.setHeader('content-range', `bytes ${range.start}-${range.end - 1}/${body.size}`);
  }
  response.setHeader('content-length', range.end - range.start);
  response.writeHead(status);
  if (request.method === 'HEAD') {
    response.end();
    return;
  }
  // A player that seeks drops the old request: no fault of ours.
  const content = body.read(range.start, range.end);
  // Rejects when the client leaves or `over` throws; destroying the response then breaks the
  // connection short of the promised length.
  await pipeline(Readable.from(isBad ? over(line, content) : content), response).catch(() => response.destroy());
}

const STEP_MS = 50;

async function* over(
  { bytesPerSec = Infinity, cutAfterBytes = Infinity }: Line,
  content: Iterable<Uint8Array> | AsyncIterable<Uint8Array>,
) {
  // Bytes for one wait of 50 ms: 100000 per second gives 5000. Without a speed limit it is 64 KiB,
  // and it stays at least 1 so that the loop moves on.
  const step = Math.max(1, Math.min(64 * 1024, (bytesPerSec * STEP_MS) / 1000));
  let left = cutAfterBytes;
  for await (const piece of content) {
    for (let at = 0; at < piece.length; at += step) {
      const part = piece.subarray(at, Math.min(at + step, at + left));
      yield part;
      left -= part.length;
      if (bytesPerSec < Infinity) await wait(STEP_MS);
      if (left <= 0) {
        await wait(STEP_MS); // what was written has left by then
        throw new Error('cut off');
      }
    }
  }
}
