/*
 * Copies the finished downloads from the store into a database table. The hook picks them out and
 * starts `mirrorDownloads` whenever they or the database change; that function first deletes rows
 * whose talk is gone, then writes one row per talk, with title and speaker looked up in the
 * catalogue. A newer run makes the former stop at its next row.
 */
import { eq } from 'drizzle-orm';
import { useEffect } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { type DownloadItem, useDownloadStore } from '@/account/stores/downloads';
import { downloadedTalks, type LiveStoreDatabase } from '@/data/database/schema';
import { findVideoById } from '@/data/queries/videos';

/**
 * Lists and addresses are handled as values here; the table holds them as JSON text, which
 * `upsertDownloadedTalk` makes.
 */
type DownloadedTalkRow = Omit<typeof downloadedTalks.$inferSelect, 'availableSubtitles' | 'subtitleUris'> & {
  readonly availableSubtitles: readonly string[];
  /** Addresses by language code. */
  readonly subtitleUris: Readonly<Record<string, string>>;
};

/** Keeps the talks on the device in the table `downloaded_talks`, for as long as a database is given. */
export function useSyncDownloadsToDb(database: LiveStoreDatabase | null): void {
  const isInitialized = useDownloadStore((state) => state.isInitialized);
  // The filter builds a new array each time. The shallow comparison keeps the old one while its
  // items are the same, so progress of an unfinished download doesn't start the effect again.
  const finished = useDownloadStore(
    useShallow(({ downloads }) => Object.values(downloads).filter(({ state }) => state === 'DONE')),
  );
  useEffect(() => {
    // Before the store is initialised its list may be empty merely because nothing is loaded, and
    // an empty list would delete every row.
    if (!database || !isInitialized) return undefined;
    let isCurrent = true;
    mirrorDownloads(database, finished, () => isCurrent).catch((error) => {
      console.error('[useSyncDownloadsToDb]', error);
    });
    return () => {
      isCurrent = false;
    };
  }, [database, finished, isInitialized]);
}

/** Stops before its next row once `isCurrent` denies. */
export async function mirrorDownloads(
  database: LiveStoreDatabase,
  finished: readonly DownloadItem[],
  isCurrent: () => boolean,
): Promise<void> {
  const ids = new Set(finished.map(({ id }) => id));
  for (const id of await getAllDownloadedTalkIds(database)) {
    if (!isCurrent()) return;
    if (!ids.has(id)) await deleteDownloadedTalk(database, id);
  }
  for (const item of finished) {
    // Asked once per talk: a row already begun is still written after `isCurrent` denies.
    if (!isCurrent()) return;
    const { id, absolutePath = '', availableSubtitles = [] } = item;
    const talk = await findVideoById(database, id);
    await upsertDownloadedTalk(database, {
      id,
      title: talk?.title ?? 'Unknown',
      speakerName: talk?.speakerName || 'Unknown',
      downloadType: item.downloadType ?? 'Unknown',
      videoLocalUri: item.videoLocalUri ?? '',
      absolutePath,
      downloadSize: item.downloadSize ?? null,
      availableSubtitles,
      subtitleUris: Object.fromEntries(
        availableSubtitles.map((code) => [code, `${absolutePath}/subtitles/${code}.vtt`]),
      ),
      createdAt: item.createdAt,
    });
  }
}

/** A row keeps the time of its first writing. */
export async function upsertDownloadedTalk(
  database: LiveStoreDatabase,
  { id, createdAt, ...row }: Omit<DownloadedTalkRow, 'createdAt' | 'updatedAt'> & { readonly createdAt?: number },
): Promise<void> {
  const now = Date.now();
  // `id` and `createdAt` are left out because this object is also what a conflict overwrites: an
  // existing row keeps its creation time and gets a new `updatedAt`. For a new row without
  // `createdAt`, both times are `now`.
  const written = {
    ...row,
    availableSubtitles: JSON.stringify(row.availableSubtitles),
    subtitleUris: JSON.stringify(row.subtitleUris),
    updatedAt: now,
  };
  await database
    .insert(downloadedTalks)
    .values({ id, createdAt: createdAt ?? now, ...written })
    .onConflictDoUpdate({ target: downloadedTalks.id, set: written });
}

export async function deleteDownloadedTalk(database: LiveStoreDatabase, id: string): Promise<void> {
  await database.delete(downloadedTalks).where(eq(downloadedTalks.id, id));
}

export async function getAllDownloadedTalkIds(database: LiveStoreDatabase): Promise<string[]> {
  const rows = await database.select({ id: downloadedTalks.id }).from(downloadedTalks);
  return rows.map(({ id }) => id);
}
