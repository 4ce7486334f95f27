import type { Part } from './transfer';

/** Where the bytes go. */
export interface Writer {
  write(bytes: Uint8Array<ArrayBuffer>): Promise<unknown>;
  close(): Promise<unknown>;
}

/** A request through `fetch`, whose bytes are written as they come. `open` keeps the first `from` bytes of the file. */
export const loadFetched =
  (open: (file: string, from: number) => Promise<Writer>) =>
  async ({ url, file, etag, from, signal, onProgress }: Part): Promise<number> => {
    const headers = from > 0 && etag ? { Range: `bytes=${from}-`, 'If-Range': etag } : undefined;
    const response = await fetch(url, { headers, signal, credentials: 'omit', cache: 'no-store' });
    if (!response.ok || !response.body) {
      await response.body?.cancel();
      return response.status;
    }
    // A file that has changed since comes whole.
    const start = response.status === 206 ? from : 0;
    const length = Number(response.headers.get('content-length'));
    const expected = length > 0 ? start + length : 0;
    const writer = await open(file, start);
    let written = start;
    const reader = response.body.getReader();
    try {
      for (let part = await reader.read(); !part.done; part = await reader.read()) {
        await writer.write(part.value);
        written += part.value.length;
        onProgress(written, expected);
      }
    } catch (error) {
      await reader.cancel().catch(() => {});
      // What has come stays, for the request that goes on from there.
      await writer.close().catch(() => {});
      throw error;
    }
    await writer.close();
    if (written < expected) throw new Error(`Ended after ${written} of ${expected} bytes`);
    return response.status;
  };
