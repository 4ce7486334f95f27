/*
 * Ties the download queue to React: mounting the provider starts the queue, and the store's
 * pending talks are looked up in the database so that the queue looks again once some are found
 * there.
 */
import { type ReactNode, useEffect } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useDownloadStore } from '@/account/stores/downloads';
import { useDatabaseQuery } from '@/data/queries/useDatabaseQuery';
import { findVideosByIds } from '@/data/queries/videos';
import { downloadQueue } from './downloadQueue';

/** Runs the download queue for as long as the component is there. */
export function useDownloadManager() {
  const isInitialized = useDownloadStore((state) => state.isInitialized);
  const isDownloading = useDownloadStore((state) => state.isDownloading);
  // Passed bare, so it runs once per mount and whatever it returns serves as the cleanup.
  useEffect(downloadQueue.start, []);
  useLookAfterSyncs();
  return { isInitialized, isDownloading, processQueue: downloadQueue.look };
}

/** A queued talk that the catalogue lacked may have come with a sync, which has everything read anew. */
function useLookAfterSyncs(): void {
  // Shallow comparison keeps the same array while the pending ids stay equal, so other changes in
  // the store cause no render here.
  const waiting = useDownloadStore(
    useShallow(({ downloads }) => Object.values(downloads).flatMap(({ id, state }) => (state === 'PENDING' ? id : []))),
  );
  const { data: known } = useDatabaseQuery(
    ['queuedTalks', ...waiting],
    async (database) => (await findVideosByIds(database, waiting)).map(({ id }) => id),
    { enabled: waiting.length > 0 },
  );
  // An empty or undefined result wakes nothing; a new array with at least one id does.
  useEffect(() => {
    if (known?.length) void downloadQueue.look();
  }, [known]);
}

export function DownloadProvider({ children }: { readonly children: ReactNode }): ReactNode {
  useDownloadManager();
  return children;
}

/**
 * Reads the store without subscribing, so callers don't render again when downloads change.
 */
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
