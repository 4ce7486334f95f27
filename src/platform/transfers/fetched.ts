import { answerError } from './answerError';
import { demandRoom } from './demandRoom';
import { isTextType } from './textType';
import type { Part } from './transfer';

/** Where the bytes go. */
export interface Writer {
  write(bytes: Uint8Array<ArrayBuffer>): Promise<unknown>;
  close(): Promise<unknown>;
}

/**
 * A request through `fetch`, whose bytes are written as they come. `find` looks for a file's place while the service is
 * asked; what it answers with opens the file and keeps its first `from` bytes.
 */
export const loadFetched =
  (find: (file: string) => (from: number) => Promise<Writer>) =>
  async ({ url, file, etag, from, room, isMedia, signal, onBegin, onProgress }: Part): Promise<number> => {
    const headers = from > 0 && etag ? { Range: `bytes=${from}-`, 'If-Range': etag } : undefined;
    const open = find(file);
    const response = await fetch(url, { headers, signal, credentials: 'omit', cache: 'no-store' });
    // Behind its last byte a file has no rest.
    if (from > 0 && response.headers.get('content-range') === `bytes */${from}`) {
      await response.body?.cancel();
      onProgress(from, from);
      return PARTIAL_CONTENT;
    }
    if (!response.ok || !response.body) {
      await response.body?.cancel();
      return response.status;
    }
    const { start, expected } = partOf(response, from);
    const type = response.headers.get('content-type') ?? '';
    const name = response.headers.get('etag') ?? undefined;
    const isShorter = expected > 0 && expected < from;
    const isOther = (isMedia && isTextType(type)) || (isShorter && !name);
    if (isOther || (start !== 0 && start !== from)) {
      // Nothing of it may touch the bytes that are there.
      await response.body.cancel();
      throw isOther
        ? answerError('otherFile', `Not the file: ${type}, ${expected} bytes in place of ${from}`)
        : answerError('wrongPart', `From byte ${start} instead of ${from}`);
    }
    demandRoom(expected - start, room);
    const writer = await open(start);
    // A part is of the file that was asked for.
    onBegin?.(start > 0 ? etag : name);
    let written = start;
    // From here on a break is worth another try, even if the connection took the first bytes with it.
    onProgress(written, expected);
    try {
      for await (const bytes of piecesOf(response.body)) {
        await writer.write(bytes);
        written += bytes.length;
        onProgress(written, expected);
      }
    } catch (error) {
      // What has come stays, for the request that goes on from there.
      await writer.close().catch(() => {});
      throw error;
    }
    await writer.close();
    if (written < expected) throw new Error(`Ended after ${written} of ${expected} bytes`);
    return response.status;
  };

const PARTIAL_CONTENT = 206;
const PIECE_BYTES = 262_144;

/** Each piece lies in the same memory: new memory for each would take longer than the bytes take to come. */
async function* piecesOf(body: ReadableStream<Uint8Array<ArrayBuffer>>): AsyncGenerator<Uint8Array<ArrayBuffer>> {
  const reader = readerOf(body);
  try {
    for (let memory = new ArrayBuffer(PIECE_BYTES); ; ) {
      const { done, value } = await reader.read(new Uint8Array(memory));
      if (done || !value) return;
      yield value;
      memory = value.buffer;
    }
  } finally {
    await reader.cancel().catch(() => {});
  }
}

interface Reader {
  read(memory: Uint8Array<ArrayBuffer>): Promise<{ readonly done: boolean; readonly value?: Uint8Array<ArrayBuffer> }>;
  cancel(): Promise<void>;
}

/** Safari brings the bytes in memory of its own only. */
function readerOf(body: ReadableStream<Uint8Array<ArrayBuffer>>): Reader {
  try {
    return body.getReader({ mode: 'byob' });
  } catch {
    return body.getReader();
  }
}

/** The first byte that an answer brings, and the length of the whole file: 0 when nobody tells. */
function partOf({ status, headers }: Response, from: number): { readonly start: number; readonly expected: number } {
  const length = Number(headers.get('content-length')) || 0;
  // A file that has changed since comes whole.
  if (status !== 206) return { start: 0, expected: length };
  const [, start, total] = /^bytes (\d+)-\d+\/(\d+|\*)$/.exec(headers.get('content-range') ?? '') ?? [];
  if (start === undefined) return { start: from, expected: length > 0 ? from + length : 0 };
  return { start: Number(start), expected: Number(total) || 0 };
}
