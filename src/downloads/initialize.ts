/** Readies the download store when the app starts, so that stored records and the files on the device agree. */

import { type DownloadItem, storedDownloads, useDownloadStore } from '@/account/stores/downloads';
import { isLegacySliceWaiting } from '@/account/stores/legacy';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { TIMED_OUT, withTimeout } from '@/core/withTimeout';
import { files } from '@/platform/files';
import {
  ensureDirectoryExists,
  isSafeName,
  METADATA_FILE,
  retrieveExistingDownloads,
  STATIC_SERVER_PATH,
} from './files';
import { carryOverLegacyDownloads, LEGACY_DOWNLOADS_SLICE } from './legacy';

const STORAGE_LIMIT_MS = 10_000;

const { getState: store, setState } = useDownloadStore;

/** Never rejects. */
export async function prepareDownloads(): Promise<void> {
  try {
    const outcome = await withTimeout(hydrated(), STORAGE_LIMIT_MS);
    if (outcome === TIMED_OUT) {
      const error = new Error('The stored downloads have not arrived');
      ErrorTracker.logError(error, { component: 'useDownloadStore.hydrate' });
      // What lies on the device can be watched meanwhile.
      void hydrated().then(carryOver).then(agreeWithFiles);
    } else {
      await withTimeout(carryOver(), STORAGE_LIMIT_MS);
    }
    await ensureDirectoryExists(STATIC_SERVER_PATH);
    await agreeWithFiles();
  } catch (error) {
    console.error('[DownloadStore] Initialize error:', error);
  }
  setState({ isInitialized: true });
}

/** The talks of this release don't wait for it. */
const carryOver = () =>
  carryOverLegacyDownloads().catch((error) => console.error('[DownloadStore] Initialize error:', error));

function hydrated(): Promise<void> {
  const { persist } = useDownloadStore;
  return new Promise((resolve) => {
    if (persist.hasHydrated()) resolve();
    else persist.onFinishHydration(resolve);
  });
}

async function agreeWithFiles(): Promise<void> {
  const found = await retrieveExistingDownloads();
  if (found.length > 0) store().setDownloadedVideos(found);
  const names = await files.list(STATIC_SERVER_PATH).catch(() => undefined);
  await restartUnfinished(names !== undefined);
  const isAllKnown =
    storedDownloads()?.isWhole && !(await isLegacySliceWaiting(LEGACY_DOWNLOADS_SLICE).catch(() => true));
  if (names && isAllKnown) await removeStrays(names);
}

/** Talks that a kill has interrupted, and those whose video is gone: they could not even be played online. */
async function restartUnfinished(canSeeFiles: boolean): Promise<void> {
  const isToRestart = async (item: DownloadItem) => {
    if (item.state === 'DOWNLOADING') return item.id !== store().currentDownloadId;
    return canSeeFiles && isLost(item);
  };
  const items = Object.values(store().downloads);
  const restarts = await Promise.all(items.map(isToRestart));
  const again = items
    .filter((item, index) => restarts[index] && store().downloads[item.id] === item)
    .map((item): [string, DownloadItem] => [item.id, queueAgain(item)]);
  if (again.length > 0) setState({ downloads: { ...store().downloads, ...Object.fromEntries(again) } });
}

/** What was on its way goes on where it was; of a film that is gone nothing is left to go on with. */
function queueAgain(item: DownloadItem): DownloadItem {
  if (item.state === 'DOWNLOADING') return { ...item, state: 'PENDING' };
  const { id, createdAt, queueOrder, expensive, sourceContext } = item;
  return { id, createdAt, queueOrder, expensive, sourceContext, state: 'PENDING', downloadProgress: 0.001 };
}

/** Only what lies in the downloads folder can be told to be gone; nothing when the device won't say. */
async function isLost({ state, downloadType, videoLocalUri }: DownloadItem): Promise<boolean> {
  if (state !== 'DONE' || !videoLocalUri) return false;
  const address = downloadType === 'HLS' ? `${STATIC_SERVER_PATH}/${videoLocalUri}` : videoLocalUri;
  if (!address.startsWith(`${STATIC_SERVER_PATH}/`)) return false;
  const video = await files.read(address).catch(() => undefined);
  return video?.exists === false;
}

/** Folders that neither a record nor a file of facts knows: what a download or a removal has left half done. */
async function removeStrays(names: readonly string[]): Promise<void> {
  const known = Object.values(store().downloads);
  for (const name of names.filter(isSafeName)) {
    const folder = `${STATIC_SERVER_PATH}/${name}`;
    const isKnown = known.some(
      ({ id, absolutePath, videoLocalUri }) =>
        id === name || absolutePath === folder || videoLocalUri?.startsWith(`${folder}/`),
    );
    if (isKnown) continue;
    const facts = await files.read(`${folder}/${METADATA_FILE}`).catch(() => undefined);
    if (facts?.exists === false) await files.remove(folder).catch(() => {});
  }
}
