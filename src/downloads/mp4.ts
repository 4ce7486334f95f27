import { isRecord, parseJson } from '@/account/stores/recordStorage';
import { files } from '@/platform/files';
import { transfers } from '@/platform/transfers';
import type { Transfer } from '@/platform/transfers/types';
import { MP4_FILE } from './files';
import { isCutShort } from './isCutShort';

/** One that hangs would stop the queue for good. */
export const ANSWER_LIMIT_MS = 10_000;

export const isSuccess = (status: number): boolean => status >= 200 && status < 300;

export interface ContentOrder {
  readonly url: string;
  /** The talk's folder. */
  readonly destination: string;
  readonly isAborted: () => boolean;
  /** Ends a transfer with the download that it belongs to. */
  readonly addTask: (transfer: Transfer) => void;
  /** From 0 to 1. */
  readonly onProgress: (fraction: number) => void;
}

export interface KeptContent {
  readonly totalBytes: number;
  readonly availableSubtitles: readonly string[];
}

const NOTHING: KeptContent = { totalBytes: 0, availableSubtitles: [] };

/** A service has answered, but not with what was asked for: another try at once would bring the same. */
export class RefusalError extends Error {}

/** Beside the beginning of a film: what it is the beginning of. */
const BEGINNING_FILE = 'video.beginning.json';

interface Beginning {
  readonly url: string;
  /** Names this very content of the file. */
  readonly etag: string;
}

/** Goes on with the beginning that an earlier try has left, if the service still has the same film. */
export async function downloadMp4Content(order: ContentOrder, folderReady?: Promise<void>): Promise<KeptContent> {
  const { url, destination, isAborted, addTask, onProgress } = order;
  const file = `${destination}/${MP4_FILE}`;
  const [known, room] = await Promise.all([
    readBeginning(order),
    files.freeBytes().catch(() => undefined),
    folderReady,
  ]);
  if (isAborted()) return NOTHING;
  let [loaded, expected] = [0, 0];
  let named: Promise<void> | undefined;
  const transfer = transfers.start({
    url,
    file,
    etag: known,
    room,
    isMedia: true,
    onBegin(etag) {
      if (!etag || etag !== known) named = nameBeginning(order, etag);
    },
    onProgress(written, told) {
      [loaded, expected] = [written, told];
      // Of a file of unknown length nobody knows how much is there.
      if (expected > 0) onProgress(written / expected);
    },
  });
  addTask(transfer);
  const end = await transfer.ended.finally(() => named);
  if (isAborted()) return NOTHING;
  if (!end || !isSuccess(end.status)) throw new RefusalError(`MP4 download failed (${end?.status})`);
  const size = loaded > 0 && loaded === expected ? loaded : await sizeOf(file);
  // What has come of it stays: the next try asks for the rest alone. One at once would bring the same.
  if (size === 0 || size < expected || (await isCutShort(file, size))) {
    throw new RefusalError(`MP4 download failed: ended after ${size} of ${expected || 'unknown'} bytes`);
  }
  return { ...NOTHING, totalBytes: size };
}

const sizeOf = async (file: string): Promise<number> => (await files.read(file)).size ?? 0;

/** The `ETag` of the film whose beginning lies there. */
async function readBeginning({ destination, url }: ContentOrder): Promise<string | undefined> {
  const text = await files.readText(`${destination}/${BEGINNING_FILE}`).catch(() => undefined);
  if (text === undefined) return undefined;
  const facts = parseJson(text);
  if (isRecord(facts) && facts.url === url && typeof facts.etag === 'string') return facts.etag;
  // Another film comes over these bytes: a kill in between must not leave it with this name.
  await forgetBeginning(destination);
  return undefined;
}

/** Without a name the film begins anew, should it break. */
function nameBeginning({ destination, url }: ContentOrder, etag: string | undefined): Promise<void> {
  const file = `${destination}/${BEGINNING_FILE}`;
  const work = etag ? files.writeText(file, JSON.stringify({ url, etag } satisfies Beginning)) : files.remove(file);
  return work.catch(() => {});
}

/** A whole film needs no name any more. */
export const forgetBeginning = (destination: string): Promise<void> =>
  files.remove(`${destination}/${BEGINNING_FILE}`).catch(() => {});
