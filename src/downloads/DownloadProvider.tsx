import { type ReactNode, useEffect } from 'react';
import { useDownloadStore } from '@/account/stores/downloads';
import { getDatabase } from '@/data/database/open';
import { findVideoById } from '@/data/queries/videos';
import { plimpFull } from '@/data/services/imagePresets';
import { appState } from '@/platform/appState';
import { postponeDownload } from './download';
import { mayUseConnection, readQueueConditions, useNetwork, useUserSettings } from './network';

let isInitializationAskedFor = false;
let isRunning = false;

async function getVideoRecord(id: string): Promise<{ readonly imageUrl: string | null } | null> {
  try {
    const database = await getDatabase();
    if (database instanceof Error) return null;
    const video = await findVideoById(database, id);
    return video && { imageUrl: plimpFull(video.imageUrl) };
  } catch (error) {
    console.error('[DownloadManager] getVideoRecord error:', error);
    return null;
  }
}

/** One run at a time, and only while somebody uses the app; one that is asked for meanwhile is not needed. */
async function processQueue(): Promise<void> {
  const { isInitialized, isDownloading, processQueue: runQueue } = useDownloadStore.getState();
  if (isRunning || !isInitialized || isDownloading || appState.current() !== 'active') return;
  isRunning = true;
  console.log('[DownloadManager] Processing queue...');
  try {
    await runQueue({ ...readQueueConditions(), getVideoRecord });
  } catch (error) {
    console.error('[DownloadManager] Process queue error:', error);
  } finally {
    isRunning = false;
  }
}

/** Wi-Fi is gone in the middle of a talk: the rest may not come over a connection that it could not have begun on. */
function checkConnection(): void {
  const { currentDownloadId, downloads } = useDownloadStore.getState();
  const item = currentDownloadId === null ? undefined : downloads[currentDownloadId];
  if (item && !mayUseConnection(item, readQueueConditions())) postponeDownload();
}

/** Runs the queue when somebody comes back to the app, and with each change that lets a waiting talk begin. */
export function useDownloadManager() {
  const downloads = useDownloadStore((state) => state.downloads);
  const isInitialized = useDownloadStore((state) => state.isInitialized);
  const isDownloading = useDownloadStore((state) => state.isDownloading);
  const { isConnected, isConnectionExpensive } = useNetwork();
  const { cellularDownloads, videoResolution } = useUserSettings();

  useEffect(() => {
    if (isInitializationAskedFor) return;
    isInitializationAskedFor = true;
    console.log('[DownloadManager] Initializing...');
    void useDownloadStore.getState().initialize();
  }, []);

  useEffect(
    () =>
      appState.subscribe((state) => {
        if (state !== 'active') return;
        console.log('[DownloadManager] App active, processing queue');
        void processQueue();
      }),
    [],
  );

  // biome-ignore lint/correctness/useExhaustiveDependencies: each change is a reason to look
  useEffect(checkConnection, [isConnectionExpensive, cellularDownloads]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a run reads connection and settings itself; here they only start one.
  useEffect(() => {
    if (!isInitialized || isDownloading) return;
    const pending = Object.values(downloads).filter(({ state }) => state === 'PENDING').length;
    if (pending === 0) return;
    console.log('[DownloadManager] Found pending downloads:', pending);
    void processQueue();
  }, [downloads, isInitialized, isDownloading, isConnected, isConnectionExpensive, cellularDownloads, videoResolution]);

  return { isInitialized, isDownloading, processQueue };
}

export function DownloadProvider({ children }: { readonly children: ReactNode }): ReactNode {
  useDownloadManager();
  return children;
}

export function useDownloadActions() {
  const { addToQueue, cancelDownload } = useDownloadStore.getState();
  return {
    addDownload(id: string | number, expensive = false): void {
      console.log('[useDownloadActions] Adding download:', id);
      addToQueue(id, expensive);
    },
    async removeDownload(id: string | number): Promise<void> {
      console.log('[useDownloadActions] Removing download:', id);
      await cancelDownload(id);
    },
  };
}
