/** What home is made of, as the catalogue and the caches have it. */
import type { QueryClient } from '@tanstack/react-query';
import { inArray } from 'drizzle-orm';
import { useDownloadStore } from '@/account/stores/downloads';
import { type LiveStoreDatabase, videosFromCache, videosFromSync } from '@/data/database/schema';
import { findAllRibbons, getRibbonVideosData, getRibbonVideosForNewest } from '@/data/queries/ribbons';
import { videoTranslationQueryKey } from '@/data/queries/useDatabaseQuery';
import { findVideosByIds, type VideoTranslationRecord } from '@/data/queries/videos';
import type { HomeData } from '@/homeContent/snapshot';
import { type HomeOverlays, MAX_CARDS } from '@/homeContent/visibleHome';

/** A sync may write for longer than home should wait; its end asks anew. */
const MAX_READS = 3;

async function readHomeData(database: LiveStoreDatabase, recommendedIds: readonly string[]): Promise<HomeData> {
  const [ribbons, newest, userRecommendedVideos] = await Promise.all([
    findAllRibbons(database),
    getRibbonVideosForNewest(database),
    findVideosByIds(database, recommendedIds),
  ]);
  const contents = await Promise.all(
    ribbons.map(async ({ id }) => [id, (await getRibbonVideosData(database, id)).slice(0, MAX_CARDS)] as const),
  );
  return {
    ribbons,
    ribbonContents: Object.fromEntries(contents),
    videosFromNewest: newest.slice(0, MAX_CARDS),
    userRecommendedVideos,
  };
}

/** Rises with every row that the app writes. */
async function countChanges({ connection }: LiveStoreDatabase): Promise<number> {
  const [row] = await connection.all('SELECT total_changes()');
  return Number(row?.[0]);
}

/**
 * Reads home's content. It is asked twice a second while home lacks something, for example without a network, so what was
 * read is given again until somebody writes to the database. What was read while somebody wrote is read once more.
 */
export function createHomeDataResolver(database: LiveStoreDatabase) {
  let known: { readonly ids: string; readonly changes: number; readonly data: HomeData } | undefined;
  return async (recommendedIds: readonly string[]): Promise<HomeData> => {
    const ids = recommendedIds.join();
    let changes = await countChanges(database);
    if (known?.ids === ids && known.changes === changes) return known.data;
    for (let reads = 1; ; reads++) {
      const data = await readHomeData(database, recommendedIds);
      const changesAfter = await countChanges(database);
      if (changesAfter === changes) {
        known = { ids, changes, data };
        return data;
      }
      if (reads === MAX_READS) return data;
      changes = changesAfter;
    }
  };
}

/** Which of these talks are stored, be it because somebody recommended them. */
export async function findStoredTalks(database: LiveStoreDatabase, ids: readonly string[]): Promise<readonly string[]> {
  const tables = [videosFromSync, videosFromCache];
  const rows = await Promise.all(
    tables.map((table) =>
      database
        .select({ id: table.id })
        .from(table)
        .where(inArray(table.id, [...ids])),
    ),
  );
  return rows.flat().map(({ id }) => id);
}

/** The titles and pictures that cards show now, as far as they are at hand. */
export function collectHomeOverlays(cache: QueryClient, locale: string): HomeOverlays {
  const translatedTitles: Record<string, string> = {};
  for (const { queryKey, state } of cache.getQueryCache().findAll({ queryKey: ['video'] })) {
    const [, id] = queryKey;
    const title = (state.data as Partial<VideoTranslationRecord> | null | undefined)?.title;
    const isTranslation = JSON.stringify(queryKey) === JSON.stringify(videoTranslationQueryKey(String(id), locale));
    if (title && isTranslation) translatedTitles[String(id)] = title;
  }
  const downloadedImages: Record<string, string> = {};
  for (const [id, { imageUrlLocal }] of Object.entries(useDownloadStore.getState().downloads)) {
    if (imageUrlLocal) downloadedImages[id] = imageUrlLocal;
  }
  return { translatedTitles, downloadedImages };
}
