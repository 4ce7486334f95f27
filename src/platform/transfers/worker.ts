// Requests beside the page: megabytes that come in while somebody scrolls would hold up the page, and the page them.
import { findPlace } from '../files/privateFolder';
import { loadFetched } from './fetched';
import type { Part } from './transfer';

export type Question = { readonly id: number } & (
  | { readonly part: Pick<Part, 'url' | 'file' | 'etag' | 'from' | 'room' | 'isMedia'> }
  | { readonly isCancelled: true }
);

export type Answer = { readonly id: number } & (
  | { readonly begun: string | undefined }
  | { readonly written: number; readonly expected: number }
  | { readonly status: number }
  | { readonly name: string; readonly message: string }
);

/** Only workers have it, and the compiler takes this file for a page's. */
interface SyncHandle {
  write(bytes: Uint8Array, place: { readonly at: number }): number;
  truncate(size: number): void;
  close(): void;
}
type SyncFile = FileSystemFileHandle & { createSyncAccessHandle(): Promise<SyncHandle> };

const REPORT_MS = 50;
// After a reload the old page's worker may hold a file for some more moments, on a busy machine for seconds.
const HANDOVER_MS = 10_000;
const RETRY_MS = 50;

async function openHandle(place: ReturnType<typeof findPlace>): Promise<SyncHandle> {
  const { folder, name } = await place;
  const file = (await folder.getFileHandle(name, { create: true })) as SyncFile;
  for (const start = Date.now(); ; await new Promise((resolve) => setTimeout(resolve, RETRY_MS))) {
    try {
      return await file.createSyncAccessHandle();
    } catch (error) {
      const isHeld = error instanceof DOMException && /^(NoModificationAllowed|InvalidState)Error$/.test(error.name);
      if (!isHeld || Date.now() - start > HANDOVER_MS) throw error;
    }
  }
}

const load = loadFetched((file) => {
  const place = findPlace(file);
  place.catch(() => {}); // of no concern before the answer is there
  return async (from) => {
    const handle = await openHandle(place);
    handle.truncate(from);
    let at = from;
    return {
      async write(bytes) {
        at += handle.write(bytes, { at });
      },
      async close() {
        handle.close();
      },
    };
  };
});

const running = new Map<number, AbortController>();
const answer = (message: Answer) => self.postMessage(message);

self.onmessage = ({ data }: MessageEvent<Question>) => {
  const { id } = data;
  if ('isCancelled' in data) {
    running.get(id)?.abort();
    return;
  }
  const stop = new AbortController();
  running.set(id, stop);
  let toldAt = 0;
  const onProgress = (written: number, expected: number) => {
    if (written !== expected && Date.now() - toldAt < REPORT_MS) return;
    toldAt = Date.now();
    answer({ id, written, expected });
  };
  load({ ...data.part, signal: stop.signal, onBegin: (begun) => answer({ id, begun }), onProgress })
    .then(
      (status) => answer({ id, status }),
      ({ name, message }: Error) => answer({ id, name, message }),
    )
    .finally(() => running.delete(id));
};
