import type { FileHandle } from 'node:fs/promises';
import { open } from 'node:fs/promises';

/** Bytes that may be asked for in part. */
export interface Bytes {
  readonly kind: 'bytes';
  readonly size: number;
  /** From `start` up to, not including, `end`. */
  read(start: number, end: number): AsyncIterable<Uint8Array> | Iterable<Uint8Array>;
}

/** An answer that stays open: `opened` may write until the caller goes away. */
export interface Stream {
  readonly kind: 'stream';
  opened(write: (text: string) => void): void;
}

/** Never answers, as a dead server behind a live address does. */
export interface Silence {
  readonly kind: 'silence';
}

export type Body = Bytes | Stream | Silence;

export function bytes(data: Uint8Array): Bytes {
  return { kind: 'bytes', size: data.length, read: (start, end) => [data.subarray(start, end)] };
}

/** The same bytes again and again, up to `size`. */
export function repeated(data: Uint8Array, size: number): Bytes {
  return {
    kind: 'bytes',
    size,
    *read(start, end) {
      for (let at = start; at < end; ) {
        const from = at % data.length;
        const piece = data.subarray(from, Math.min(data.length, from + end - at));
        yield piece;
        at += piece.length;
      }
    },
  };
}

/** One after the other. */
export function joined(first: Uint8Array, rest: Bytes): Bytes {
  return {
    kind: 'bytes',
    size: first.length + rest.size,
    async *read(start, end) {
      if (start < first.length) yield first.subarray(start, end);
      if (end > first.length) yield* rest.read(Math.max(0, start - first.length), end - first.length);
    },
  };
}

const PIECE = 256 * 1024;

export async function fileBytes(path: string): Promise<Bytes> {
  const handle = await open(path);
  const { size } = await handle.stat().finally(() => handle.close());
  return {
    kind: 'bytes',
    size,
    async *read(start, end) {
      let file: FileHandle | undefined;
      try {
        file = await open(path);
        for (let at = start; at < end; ) {
          const { bytesRead, buffer } = await file.read(Buffer.alloc(Math.min(PIECE, end - at)), 0, undefined, at);
          if (bytesRead === 0) return;
          yield buffer.subarray(0, bytesRead);
          at += bytesRead;
        }
      } finally {
        await file?.close();
      }
    },
  };
}
