import { isRecord, parseJson } from '@/account/stores/recordStorage';
import { files } from '@/platform/files';
import { NoRoomError } from '@/platform/files/noRoom';
import { http } from '@/platform/http';
import { transfers } from '@/platform/transfers';
import { isTextType } from '@/platform/transfers/textType';
import type { Transfer } from '@/platform/transfers/types';
import { MP4_FILE } from './files';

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
  readonly etag: string;
}

interface Head {
  /** 0 if nobody tells. */
  readonly length: number;
  /** Names this very content of the file. */
  readonly etag?: string;
  /** A page stands in the file's place, a portal's or a service's apology. */
  readonly isPage?: boolean;
}

async function askForHead(url: string): Promise<Head> {
  const answer = await http.request({ url, method: 'HEAD', timeoutMs: ANSWER_LIMIT_MS });
  if (!answer.ok || !isSuccess(answer.status)) return { length: 0 };
  if (isTextType(answer.headers['content-type'])) return { length: 0, isPage: true };
  return { length: Number.parseInt(answer.headers['content-length'] ?? '', 10) || 0, etag: answer.headers.etag };
}

/**
 * Goes on with the beginning that an earlier try has left, if the service still has the same film. It is asked while the
 * folder is being made ready.
 */
export async function downloadMp4Content(order: ContentOrder, folderReady?: Promise<void>): Promise<KeptContent> {
  const { url, destination, isAborted, addTask, onProgress } = order;
  const file = `${destination}/${MP4_FILE}`;
  const [head, beginning, free] = await Promise.all([
    askForHead(url),
    readBeginning(order),
    files.freeBytes().catch(() => undefined),
    folderReady,
  ]);
  const { length, etag = beginning?.etag } = head;
  const kept = beginning && beginning.etag === etag ? await sizeOf(file) : 0;
  if (isAborted()) return NOTHING;
  // The page would be written over the beginning.
  if (head.isPage && kept > 0) throw new RefusalError('A page came in place of the film');
  if (free !== undefined && length - kept > free) throw new NoRoomError(`${length} bytes, and ${free} are free`);
  if (kept > 0 && kept === length) return { ...NOTHING, totalBytes: kept };

  const goesOn = kept > 0 && (length === 0 || kept < length);
  // The old film goes first: a kill in between must not give it the new one's name.
  if (!goesOn) await files.remove(file);
  if (isAborted()) return NOTHING;
  const named = goesOn ? undefined : nameBeginning(order, etag);
  let expected = length;
  const transfer = transfers.start({
    url,
    file,
    etag,
    goesOn,
    length,
    isMedia: true,
    onProgress(written, told) {
      expected = Math.max(length, told);
      // Of a file of unknown length nobody knows how much is there.
      if (expected > 0) onProgress(written / expected);
    },
  });
  addTask(transfer);
  const [end] = await Promise.all([transfer.ended, named]);
  if (isAborted()) return NOTHING;
  if (!end || !isSuccess(end.status)) throw new RefusalError(`MP4 download failed (${end?.status})`);
  const size = await sizeOf(file);
  if (size > 0 && size >= expected) return { ...NOTHING, totalBytes: size };
  // What ended in good order and is no film is not the beginning of one either.
  await files.remove(file);
  throw new RefusalError('MP4 download failed');
}

const sizeOf = async (file: string): Promise<number> => (await files.read(file)).size ?? 0;

async function readBeginning({ destination, url }: ContentOrder): Promise<Beginning | undefined> {
  const facts = parseJson(await files.readText(`${destination}/${BEGINNING_FILE}`).catch(() => undefined));
  if (!isRecord(facts) || facts.url !== url || typeof facts.etag !== 'string') return undefined;
  return { url, etag: facts.etag };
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
