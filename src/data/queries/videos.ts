/**
 * What the app asks about talks. A talk can be stored twice, as the content sync delivered it and as the app learned of
 * it by itself; the synced row counts, the cached one fills gaps.
 */
import { and, asc, eq, inArray, type SQL, sql } from 'drizzle-orm';
import { type DubbedStreams, normalizeDubbedStreamKeys } from '@/data/dubbing/languages';
import { possibleTime } from '../database/possibleTime';
import {
  type LiveStoreDatabase,
  relatedVideosFromCache,
  relatedVideosFromSync,
  type speakersFromSync,
  videoLanguages,
  videoSpeakersFromCache,
  videoSpeakersFromSync,
  videosFromCache,
  videosFromSync,
  videoTopicTagsFromCache,
  videoTopicTagsFromSync,
  videoTranslations,
  videoViewCount,
} from '../database/schema';
import {
  readAllTalks,
  readFilteredTalkIds,
  readFilteredTalks,
  type VideoFilters,
  type VideoRecord,
} from './talkCatalogue';

export type { VideoFilters, VideoRecord };
export type SpeakerRecord = typeof speakersFromSync.$inferSelect;
export type VideoTranslationRecord = typeof videoTranslations.$inferSelect;
export type VideoViewCountRecord = typeof videoViewCount.$inferSelect;

export interface VideoTranslationItem {
  readonly videoId: string;
  readonly languageId: string;
  readonly title?: string | null;
  readonly description?: string | null;
  readonly speakerName?: string | null;
}

/** A talk with dubbed audio, as far as a list shows it. */
export type VocariVideo = Pick<
  VideoRecord,
  | 'id'
  | 'videoId'
  | 'title'
  | 'slug'
  | 'speakerName'
  | 'imageUrl'
  | 'duration'
  | 'publishedTimestamp'
  | 'mediaType'
  | 'youtubeIdentifier'
  | 'hasDubbedStreams'
>;

export interface VideoVocariData {
  readonly dubbedStreams: DubbedStreams | null;
  readonly subtitlesMetadataUrl: string | null;
  readonly hasDubbedStreams: boolean;
}

type VideosTable = typeof videosFromSync | typeof videosFromCache;
type Id = string | number;

const distinct = (...lists: readonly (readonly string[])[]) => [...new Set(lists.flat())];

export async function findVideoById(database: LiveStoreDatabase, videoId: Id): Promise<VideoRecord | null> {
  const [video] = await findVideosByIds(database, [videoId]);
  return video ?? null;
}

/** In the order of the ids; a talk that is not stored is left out. */
export async function findVideosByIds(database: LiveStoreDatabase, videoIds: readonly Id[]): Promise<VideoRecord[]> {
  const ids = videoIds.map(String);
  const videos = new Map<string, VideoRecord>();
  for (const table of [videosFromSync, videosFromCache]) {
    const missing = distinct(ids).filter((id) => !videos.has(id));
    if (missing.length === 0) break;
    for (const video of await database.select().from(table).where(inArray(table.id, missing)))
      videos.set(video.id, video);
  }
  return ids.flatMap((id) => videos.get(id) ?? []);
}

export async function findVideosBySlugs(database: LiveStoreDatabase, slugs: readonly string[]): Promise<VideoRecord[]> {
  if (slugs.length === 0) return [];
  const [cached, synced] = await Promise.all(
    [videosFromCache, videosFromSync].map((table) =>
      database
        .select()
        .from(table)
        .where(inArray(table.slug, [...slugs])),
    ),
  );
  const videos = new Map([...(cached ?? []), ...(synced ?? [])].map((video) => [video.slug, video]));
  return slugs.flatMap((slug) => videos.get(slug) ?? []);
}

export function findAllVideos(database: LiveStoreDatabase): Promise<VideoRecord[]> {
  return readAllTalks(database);
}

/** One talk, drawn anew at each call. */
export async function surpriseMeVideo(database: LiveStoreDatabase): Promise<VideoRecord | null> {
  const [row] = await database.values<[string]>(sql`
    SELECT id FROM (SELECT id FROM ${videosFromSync} UNION SELECT id FROM ${videosFromCache}) ORDER BY random() LIMIT 1`);
  return row ? findVideoById(database, row[0]) : null;
}

export function findVideosWithFilters(database: LiveStoreDatabase, filters: VideoFilters = {}): Promise<VideoRecord[]> {
  return readFilteredTalks(database, filters);
}

/** The same talks by their ids alone. */
export function findVideoIdsWithFilters(database: LiveStoreDatabase, filters: VideoFilters = {}): Promise<string[]> {
  return readFilteredTalkIds(database, filters);
}

export async function hasVideosForLanguage(
  database: LiveStoreDatabase,
  languageId: string | null | undefined,
): Promise<boolean> {
  if (!languageId) return false;
  const rows = await database
    .select({ id: videoLanguages.id })
    .from(videoLanguages)
    .where(eq(videoLanguages.languageId, languageId))
    .limit(1);
  return rows.length > 0;
}

export async function getVideoSpeakers(database: LiveStoreDatabase, videoId: string): Promise<string[]> {
  const lists = await Promise.all(
    [videoSpeakersFromSync, videoSpeakersFromCache].map((table) =>
      database.select({ id: table.speakerId }).from(table).where(eq(table.videoId, videoId)),
    ),
  );
  return distinct(lists.flat().map(({ id }) => id));
}

export async function getVideoTopics(database: LiveStoreDatabase, videoId: string): Promise<string[]> {
  return (await getVideoTopicsByVideoIds(database, [videoId])).get(videoId) ?? [];
}

export async function getRelatedVideos(database: LiveStoreDatabase, videoId: string, limit = 30): Promise<string[]> {
  const lists = await Promise.all(
    [relatedVideosFromSync, relatedVideosFromCache].map((table) =>
      database
        .select({ id: table.relatedVideoId })
        .from(table)
        .where(eq(table.videoId, videoId))
        .orderBy(asc(table.index))
        .limit(limit),
    ),
  );
  return distinct(lists.flat().map(({ id }) => id)).slice(0, limit);
}

/** Talks without topics are not in the map. */
export async function getVideoTopicsByVideoIds(
  database: LiveStoreDatabase,
  videoIds: readonly (Id | null | undefined)[],
): Promise<Map<string, string[]>> {
  const ids = videoIds.flatMap((id) => (id === null || id === undefined ? [] : String(id)));
  const topics = new Map<string, string[]>();
  if (ids.length === 0) return topics;
  for (const table of [videoTopicTagsFromSync, videoTopicTagsFromCache]) {
    const rows = await database
      .select({ videoId: table.videoId, topicTagId: table.topicTagId })
      .from(table)
      .where(inArray(table.videoId, ids));
    for (const { videoId, topicTagId } of rows) {
      const known = topics.get(videoId) ?? [];
      if (!known.includes(topicTagId)) topics.set(videoId, [...known, topicTagId]);
    }
  }
  return topics;
}

/** The texts of a talk in a language (its id, not its code); of several rows the one written last. */
export async function getVideoTranslation(
  database: LiveStoreDatabase,
  videoId: string,
  languageId: string,
): Promise<VideoTranslationRecord | null> {
  return (await getVideoTranslations(database, [videoId], languageId)).get(videoId) ?? null;
}

/** The same for many talks; those without texts are not in the map. */
export async function getVideoTranslations(
  database: LiveStoreDatabase,
  videoIds: readonly string[],
  languageId: string,
): Promise<Map<string, VideoTranslationRecord>> {
  const rows = await database
    .select()
    .from(videoTranslations)
    .where(and(inArray(videoTranslations.videoId, [...videoIds]), eq(videoTranslations.languageId, languageId)))
    .orderBy(asc(videoTranslations.updatedAt));
  return new Map(rows.map((row) => [row.videoId, row]));
}

export async function findMissingTranslationVideoIds(
  database: LiveStoreDatabase,
  videoIds: readonly string[],
  languageId: string,
): Promise<string[]> {
  if (videoIds.length === 0) return [];
  const rows = await database
    .selectDistinct({ videoId: videoTranslations.videoId })
    .from(videoTranslations)
    .where(and(eq(videoTranslations.languageId, languageId), inArray(videoTranslations.videoId, [...videoIds])));
  const translated = new Set(rows.map(({ videoId }) => videoId));
  return videoIds.filter((id) => !translated.has(id));
}

export async function upsertVideoTranslations(
  database: LiveStoreDatabase,
  items: readonly VideoTranslationItem[],
): Promise<void> {
  if (items.length === 0) return;
  const now = Date.now();
  const written = (column: { name: string }) => sql.raw(`excluded."${column.name}"`);
  await database
    .insert(videoTranslations)
    .values(
      items.map(({ videoId, languageId, title, description, speakerName }) => ({
        id: `${videoId}-${languageId}`,
        videoId,
        languageId,
        title: title ?? null,
        description: description ?? null,
        speakerName: speakerName ?? null,
        createdAt: now,
        updatedAt: now,
      })),
    )
    .onConflictDoUpdate({
      target: videoTranslations.id,
      set: {
        title: written(videoTranslations.title),
        description: written(videoTranslations.description),
        speakerName: written(videoTranslations.speakerName),
        updatedAt: now,
      },
    });
}

export async function getVideoViewCount(database: LiveStoreDatabase, videoId: string): Promise<number | null> {
  return (await findVideoViewCountRecord(database, videoId))?.viewCount ?? null;
}

export async function findVideoViewCountRecord(
  database: LiveStoreDatabase,
  videoId: string,
): Promise<VideoViewCountRecord | null> {
  const rows = await database.select().from(videoViewCount).where(eq(videoViewCount.id, videoId)).limit(1);
  return rows[0] ?? null;
}

export async function createOrUpdateVideoViewCount(
  database: LiveStoreDatabase,
  videoId: string,
  viewCount: number,
): Promise<VideoViewCountRecord> {
  const now = Date.now();
  return database
    .insert(videoViewCount)
    .values({ id: videoId, viewCount, createdAt: now, updatedAt: now })
    .onConflictDoUpdate({ target: videoViewCount.id, set: { viewCount, updatedAt: now } })
    .returning()
    .get();
}

/** The row says something about dubbed audio, be it usable or not. */
const carriesDubbedData = (table: VideosTable) =>
  sql`(${table.hasDubbedStreams} = 1 OR ${table.dubbedStreams} IS NOT NULL)`;

/** The row has a stream in a language besides English. */
const isDubbed = (table: VideosTable): SQL<number> => sql`(${table.hasDubbedStreams} = 1 AND EXISTS (
    SELECT 1 FROM json_each(CASE WHEN json_valid(${table.dubbedStreams}) THEN ${table.dubbedStreams} ELSE '{}' END) AS stream
    WHERE typeof(stream.key) = 'text' AND lower(stream.key) <> 'en'))`;

/** Up to `count` talks with dubbed audio, drawn anew at each call. */
export async function findVocariVideos(database: LiveStoreDatabase, count = 20): Promise<VocariVideo[]> {
  const fields = (table: VideosTable) => ({
    id: table.id,
    videoId: table.videoId,
    title: table.title,
    slug: table.slug,
    speakerName: table.speakerName,
    imageUrl: table.imageUrl,
    duration: table.duration,
    publishedTimestamp: table.publishedTimestamp,
    mediaType: table.mediaType,
    youtubeIdentifier: table.youtubeIdentifier,
    hasDubbedStreams: table.hasDubbedStreams,
  });
  const isSettledBySync = sql`EXISTS (SELECT 1 FROM ${videosFromSync}
    WHERE ${videosFromSync.id} = ${videosFromCache.id} AND ${carriesDubbedData(videosFromSync)})`;
  const dubbed = database
    .select(fields(videosFromSync))
    .from(videosFromSync)
    .where(isDubbed(videosFromSync))
    .unionAll(
      database
        .select(fields(videosFromCache))
        .from(videosFromCache)
        .where(sql`${isDubbed(videosFromCache)} AND NOT ${isSettledBySync}`),
    )
    .as('dubbed');
  return database.select().from(dubbed).orderBy(sql`random()`).limit(count);
}

/** The dubbed streams of one talk, its own voice under "en". */
export async function findVideoVocariData(database: LiveStoreDatabase, videoId: Id): Promise<VideoVocariData> {
  const rows = await Promise.all(
    [videosFromSync, videosFromCache].map((table) =>
      database
        .select({
          url: table.url,
          dubbedStreams: table.dubbedStreams,
          subtitlesMetadataUrl: table.subtitlesMetadataUrl,
          carriesDubbedData: sql<number>`${carriesDubbedData(table)}`,
          isDubbed: isDubbed(table),
        })
        .from(table)
        .where(eq(table.id, String(videoId))),
    ),
  );
  const stored = rows.flat();
  const row = stored.find((candidate) => candidate.carriesDubbedData) ?? stored[0];
  if (!row) return { dubbedStreams: null, subtitlesMetadataUrl: null, hasDubbedStreams: false };
  const dubbedStreams = parseDubbedStreams(row.dubbedStreams);
  if (dubbedStreams && Object.keys(dubbedStreams).length > 0 && !dubbedStreams.en && row.url.startsWith('https://')) {
    dubbedStreams.en = row.url;
  }
  return { dubbedStreams, subtitlesMetadataUrl: row.subtitlesMetadataUrl, hasDubbedStreams: row.isDubbed === 1 };
}

function parseDubbedStreams(text: string | null): DubbedStreams | null {
  if (!text) return null;
  try {
    const streams: unknown = JSON.parse(text);
    return typeof streams === 'object' ? normalizeDubbedStreamKeys(streams as DubbedStreams | null) : null;
  } catch {
    return null;
  }
}

/** A time as services give it (seconds, milliseconds or a date text) in milliseconds; 0 when there is none. */
export function toPublishedMs(time: unknown): number {
  if (typeof time === 'number') return possibleTime(time < 1_000_000_000_000 ? time * 1_000 : time);
  return typeof time === 'string' ? possibleTime(Date.parse(time)) : 0;
}
