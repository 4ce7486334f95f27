/** One talk after the other. */
import { listEligible, type QueueParams, useDownloadStore } from '@/account/stores/downloads';
import { DOWNLOAD_SERVICE } from '@/data/services/endpoints';
import { RETRY_MS, startDownload } from './download';
import { talkFolder } from './files';
import { mayUseConnection, readQueueConditions } from './network';

const PAUSE_MS = 500;

/** The place is taken before the first wait: two runs would otherwise load one talk into one file. */
let isLooking = false;

export async function processQueue(params: QueueParams): Promise<void> {
  const { isDownloading, isInitialized } = useDownloadStore.getState();
  if (isLooking || isDownloading || !isInitialized || !params.networkConnected) return;
  isLooking = true;
  const started = await startNext(params).finally(() => {
    isLooking = false;
  });
  if (!started) return;
  await started.ended;
  // What held when the first talk began may hold no longer: Wi-Fi is gone, a setting was changed.
  setTimeout(() => void processQueue({ ...params, ...readQueueConditions() }), PAUSE_MS);
}

/** Talks that the catalogue lacks, or that fail before they begin, hold up nobody. */
async function startNext(params: QueueParams): Promise<{ readonly ended: Promise<unknown> } | undefined> {
  const { videoResolution, getVideoRecord } = params;
  for (const item of listEligible(useDownloadStore.getState().downloads)) {
    if (!mayUseConnection(item, params)) return undefined;
    const { id, expensive } = item;
    try {
      const video = await getVideoRecord(id);
      if (!(id in useDownloadStore.getState().downloads)) continue;
      if (!video) {
        console.log('[DownloadStore] Video not found:', id);
        continue;
      }
      const url = DOWNLOAD_SERVICE.buildTalkUrl(id, videoResolution);
      return { ended: startDownload(id, talkFolder(id), video.imageUrl, url, expensive, videoResolution, 'MP4') };
    } catch (error) {
      console.error('[DownloadStore] Process queue error:', error);
      const { downloads } = useDownloadStore.getState();
      const failed = { ...downloads[id], id, state: 'FAILED', retryAt: Date.now() + RETRY_MS } as const;
      useDownloadStore.setState({ downloads: { ...downloads, [id]: failed } });
    }
  }
  return undefined;
}
