/** One talk on its way to the device, and off it again. */

import { type DownloadItem, type StartDownload, useDownloadStore } from '@/account/stores/downloads';
import { useUserStore } from '@/account/stores/user';
import { withTimeout } from '@/core/withTimeout';
import { t } from '@/i18n/t';
import { appState } from '@/platform/appState';
import { files } from '@/platform/files';
import { NoRoomError } from '@/platform/files/noRoom';
import { transfers } from '@/platform/transfers';
import type { Transfer } from '@/platform/transfers/types';
import { toast } from '@/ui/toast/toast';
import {
  ensureDirectoryExists,
  formatBytes,
  HLS_FILE,
  METADATA_FILE,
  MP4_FILE,
  THUMBNAIL_FILE,
  talkFolder,
} from './files';
import { downloadHlsContent } from './hls/downloadHls';
import { initialize } from './initialize';
import { askForHead, downloadMp4Content, isSuccess, type KeptContent } from './mp4';

export const RETRY_MS = 600_000; // a failed download rests ten minutes, so a dead server costs no battery
const PROGRESS_MS = 100;
const PROGRESS_STEP = 0.01;
const SAVE_LIMIT_MS = 5_000;
const NOTHING_YET = 0.001;
const PICTURE_SHARE = 0.05;
const ALMOST_DONE = 0.99; // a progress of 1 tells every screen that the talk is there, and its subtitles still come

interface Run {
  readonly id: string;
  readonly transfers: Set<Transfer>;
  /** When nothing of it writes any more. */
  ended: Promise<unknown>;
}

/** The run that may change the store. One that was cancelled may still be on its way out. */
let present: Run | undefined;
/** Talks whose files are being removed; a new run of the same talk comes after that. */
const removals = new Map<string, Promise<void>>();
/** Talks whose last try failed while nobody looked at the app. */
const failedUnseen = new Set<string>();

const { getState: store, setState } = useDownloadStore;

/** The download counts: it was neither cancelled nor removed. To be asked after each wait. */
const isPresent = (run: Run) => present === run && run.id in store().downloads;

function change(id: string, fields: Partial<DownloadItem>, others: { readonly isOver?: boolean } = {}): void {
  const { downloads } = store();
  setState({
    ...(others.isOver && { currentDownloadId: null, isDownloading: false }),
    downloads: { ...downloads, [id]: { ...downloads[id], ...fields, id } },
  });
}

export const startDownload: StartDownload = async (id, destination, thumbnailUrl, url, expensive, resolution, type) => {
  if (present && isPresent(present)) return false;
  const run: Run = { id: String(id), transfers: new Set(), ended: Promise.resolve() };
  present = run;
  setState({ currentDownloadId: run.id, isDownloading: true });
  change(run.id, {
    state: 'DOWNLOADING',
    downloadProgress: NOTHING_YET,
    thumbnailBytes: 0,
    videoBytes: 0,
    totalBytes: 0,
    expensive: expensive ?? false,
    thumbnailComplete: false,
    videoComplete: false,
  });
  const download = load(run, { destination, thumbnailUrl, url, resolution: resolution ?? 'HD', type: type ?? 'HLS' });
  run.ended = download;
  return download;
};

interface Order {
  readonly destination: string;
  readonly thumbnailUrl: string | null;
  readonly url: string;
  readonly resolution: 'HD' | 'SD';
  readonly type: 'MP4' | 'HLS';
}

async function load(run: Run, order: Order): Promise<boolean> {
  const { id } = run;
  const { destination } = order;
  try {
    await removals.get(id);
    // First the file that makes a folder a whole talk: an interrupted download must not pass for one.
    await files.remove(`${destination}/${METADATA_FILE}`);
    await files.remove(destination);
    await ensureDirectoryExists(destination);

    const thumbnailBytes = await loadThumbnail(run, order);
    if (!isPresent(run)) return await leave(run, destination);
    const video = await loadVideo(run, order);
    if (!isPresent(run)) return await leave(run, destination);

    const downloadSize = formatBytes(video.totalBytes + thumbnailBytes);
    await writeMetadata(run, order, video, downloadSize);
    if (!isPresent(run)) return await leave(run, destination);
    present = undefined;
    failedUnseen.delete(id);
    change(
      id,
      {
        downloadProgress: 1,
        state: 'DONE',
        retryAt: undefined,
        videoLocalUri: order.type === 'MP4' ? `${destination}/${MP4_FILE}` : `${id}/${HLS_FILE}`,
        imageUrlLocal: thumbnailBytes > 0 ? `${destination}/${THUMBNAIL_FILE}` : undefined,
        absolutePath: destination,
        downloadSize,
        downloadType: order.type,
        thumbnailComplete: true,
        videoComplete: true,
        availableSubtitles: video.availableSubtitles,
      },
      { isOver: true },
    );
  } catch (error) {
    if (!isPresent(run)) return leave(run, destination);
    await fail(run, destination, error);
    return false;
  }
  tellOfEnd(id);
  return true;
}

/** Ends when none of them writes any more. */
async function stopTransfers({ transfers: running }: Run): Promise<void> {
  for (const transfer of running) transfer.cancel();
  await Promise.allSettled([...running].map(({ ended }) => ended));
}

/** What a cancelled run still wrote goes too. */
async function leave(run: Run, destination: string): Promise<false> {
  console.log('[DownloadStore] Download cancelled:', run.id);
  if (present === run) present = undefined;
  await stopTransfers(run);
  await files.remove(destination).catch(() => {});
  return false;
}

async function fail(run: Run, destination: string, error: unknown): Promise<void> {
  console.error('[DownloadStore] Download failed:', error);
  await stopTransfers(run);
  // A full device gets its room back before anything else is written.
  if (error instanceof NoRoomError) await files.remove(destination).catch(() => {});
  if (!isPresent(run)) return;
  present = undefined;
  const isSeen = appState.current() === 'active';
  const rests = isSeen || failedUnseen.has(run.id);
  if (isSeen) failedUnseen.delete(run.id);
  else failedUnseen.add(run.id);
  change(
    run.id,
    {
      downloadProgress: NOTHING_YET,
      state: isSeen ? 'FAILED' : 'PENDING',
      retryAt: rests ? Date.now() + RETRY_MS : undefined,
    },
    { isOver: true },
  );
}

/** The talk is there, whatever becomes of the news. */
function tellOfEnd(id: string): void {
  try {
    const sourceContext = store().downloads[id]?.sourceContext;
    void useUserStore.getState().handleEngagement(id, 'download_done', sourceContext ? { sourceContext } : {});
    toast.show({ message: t('engagement.download.complete') });
  } catch (error) {
    console.warn('[DownloadStore] Could not tell of a finished download:', error);
  }
}

/** Writes now and then a progress of which something can be seen. */
function createProgress(run: Run, toProgress: (fraction: number) => number) {
  let consideredAt = -Infinity;
  return (fraction: number) => {
    const now = Date.now();
    if (now - consideredAt < PROGRESS_MS || !isPresent(run)) return;
    consideredAt = now;
    const progress = Math.max(NOTHING_YET, toProgress(fraction));
    const stored = store().downloads[run.id]?.downloadProgress ?? 0;
    if (Math.abs(stored - progress) >= PROGRESS_STEP) change(run.id, { downloadProgress: progress });
  };
}

/** Its bytes; 0 for a talk that has no picture, which is kept without one. */
async function loadThumbnail(run: Run, { thumbnailUrl, destination }: Order): Promise<number> {
  if (!thumbnailUrl) return 0;
  const file = `${destination}/${THUMBNAIL_FILE}`;
  const setProgress = createProgress(run, (fraction) => Math.min(PICTURE_SHARE, fraction * PICTURE_SHARE));
  const { length, etag } = await askForHead(thumbnailUrl);
  if (!isPresent(run)) return 0;
  console.log('[DownloadStore] Starting thumbnail download for:', run.id);
  const transfer = transfers.start({
    url: thumbnailUrl,
    file,
    etag,
    onProgress(written, told) {
      const expected = told || length;
      if (expected > 0) setProgress(written / expected);
    },
  });
  run.transfers.add(transfer);
  const end = await transfer.ended;
  if (!isPresent(run) || !end || !isSuccess(end.status)) return 0;
  console.log('[DownloadStore] Thumbnail download completed for:', run.id);
  const { size = 0 } = await files.read(file);
  if (size === 0) return 0;
  setProgress(1);
  change(run.id, { thumbnailComplete: true });
  return size;
}

function loadVideo(run: Run, { url, destination, resolution, type }: Order): Promise<KeptContent> {
  const order = {
    url,
    destination,
    isAborted: () => !isPresent(run),
    addTask: (transfer: Transfer) => void run.transfers.add(transfer),
    onProgress: createProgress(run, (fraction) =>
      Math.min(ALMOST_DONE, PICTURE_SHARE + fraction * (1 - PICTURE_SHARE)),
    ),
  };
  return type === 'MP4'
    ? downloadMp4Content({ ...order, id: run.id })
    : downloadHlsContent({ ...order, masterUrl: url, resolution });
}

async function writeMetadata({ id }: Run, { destination, type }: Order, video: KeptContent, downloadSize: string) {
  const { availableSubtitles } = video;
  const facts =
    type === 'MP4'
      ? { version: 2, id, availableSubtitles, downloadSize }
      : { version: 1, id, m3u8FileName: HLS_FILE, availableSubtitles, downloadSize };
  await files.writeText(`${destination}/${METADATA_FILE}`, JSON.stringify(facts)).catch((error) => {
    // The stored record is enough to play it.
    console.error('[DownloadStore] Failed to write metadata:', error);
  });
}

function noteRemoval(id: string, work: Promise<unknown>): Promise<void> {
  const removal: Promise<void> = Promise.all([removals.get(id), work])
    .then(() => {})
    .finally(() => {
      if (removals.get(id) === removal) removals.delete(id);
    });
  removals.set(id, removal);
  return removal;
}

/** Puts the talk on its way back into the queue, where it waits for a connection that it may use. */
export function postponeDownload(): void {
  const run = present;
  if (!run || !isPresent(run)) return;
  present = undefined;
  void noteRemoval(run.id, run.ended);
  change(run.id, { state: 'PENDING', downloadProgress: NOTHING_YET }, { isOver: true });
  void stopTransfers(run);
}

/** Takes a talk off the device, on its way or whole. */
export function cancelDownload(id: string | number): Promise<void> {
  const key = String(id);
  return noteRemoval(key, remove(key));
}

/** In an order that leaves the talk whole or gone when the app ends in between. */
async function remove(id: string): Promise<void> {
  // The look through the folders would bring back what goes in its middle.
  if (!store().isInitialized) await initialize();
  const run = present?.id === id ? present : undefined;
  if (run) {
    present = undefined;
    setState({ currentDownloadId: null, isDownloading: false });
    void stopTransfers(run);
  }
  const folder = folderOf(id);
  if (folder) await files.remove(`${folder}/${METADATA_FILE}`).catch(() => {});
  store().removeFromQueue(id);
  await withTimeout(
    useDownloadStore.persist.saved().catch(() => {}),
    SAVE_LIMIT_MS,
  );
  await run?.ended;
  if (folder) await files.remove(folder).catch(() => {});
}

function folderOf(id: string): string | undefined {
  try {
    return talkFolder(id);
  } catch {
    return undefined;
  }
}
