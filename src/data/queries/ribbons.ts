import { asc, eq, gte } from 'drizzle-orm';
import { type LiveStoreDatabase, ribbons, ribbonVideos, videosFromCache } from '../database/schema';
import { findVideosByIds, type VideoRecord } from './videos';

export type RibbonRecord = typeof ribbons.$inferSelect;

/** The ribbon of the newest talks. */
const NEWEST_RIBBON_ID = 'newest';

export function findAllRibbons(database: LiveStoreDatabase): Promise<RibbonRecord[]> {
  return database.select().from(ribbons).orderBy(asc(ribbons.index));
}

/** The ids of a ribbon's talks. */
export async function getRibbonVideos(database: LiveStoreDatabase, ribbonId: string): Promise<string[]> {
  const rows = await database
    .select({ videoId: ribbonVideos.videoId })
    .from(ribbonVideos)
    .where(eq(ribbonVideos.ribbonId, ribbonId))
    .orderBy(asc(ribbonVideos.index));
  return rows.map(({ videoId }) => videoId);
}

export async function getRibbonVideosData(database: LiveStoreDatabase, ribbonId: string): Promise<VideoRecord[]> {
  return findVideosByIds(database, await getRibbonVideos(database, ribbonId));
}

/** The newest talks: the ribbon, with fresher talks that the app learned of by itself in their place among them. */
export async function getRibbonVideosForNewest(database: LiveStoreDatabase): Promise<VideoRecord[]> {
  const ribbon = await getRibbonVideosData(database, NEWEST_RIBBON_ID);
  if (ribbon.length === 0) return ribbon;
  const oldest = Math.min(...ribbon.map((video) => video.publishedTimestamp));
  const cached = await database
    .select({ id: videosFromCache.id })
    .from(videosFromCache)
    .where(gte(videosFromCache.publishedTimestamp, oldest));
  const known = new Set(ribbon.map((video) => video.id));
  const others = cached.map(({ id }) => id).filter((id) => !known.has(id));
  return mergeNewestByPublished(ribbon, await findVideosByIds(database, others));
}

/** As many talks as `base` holds, the newest of both lists; `base` itself when the candidates bring nothing new. */
export function mergeNewestByPublished<Talk extends { readonly id: string; readonly publishedTimestamp: number }>(
  base: readonly Talk[],
  candidates: readonly Talk[],
): Talk[] {
  const known = new Set(base.map(({ id }) => id));
  const others = candidates.filter(({ id }) => !known.has(id));
  if (others.length === 0) return [...base];
  return [...base, ...others].sort((a, b) => b.publishedTimestamp - a.publishedTimestamp).slice(0, base.length);
}
