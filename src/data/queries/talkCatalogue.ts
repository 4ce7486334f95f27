/**
 * Every stored talk in one answer. Each crosses from the engine as one JSON text, several times as fast as value by value,
 * and filters and order are the engine's work.
 */

import { getTableColumns, inArray, type SQL, sql } from 'drizzle-orm';
import { createBreaks } from '@/platform/breaks';
import {
  type LiveStoreDatabase,
  videoLanguages,
  videosFromCache,
  videosFromSync,
  videoTopicTagsFromCache,
  videoTopicTagsFromSync,
} from '../database/schema';

/** One talk as stored. */
export type VideoRecord = typeof videosFromSync.$inferSelect;

export type SortOrder = 'newest' | 'oldest';

const SORT_ORDERS: Readonly<Record<SortOrder, SQL>> = {
  newest: sql`published DESC, `,
  oldest: sql`published, `,
};

export interface VideoFilters {
  /** Talks that carry any of these. */
  readonly topicTags?: readonly string[];
  /** Talks with subtitles in this language (the id of a language, not its code). */
  readonly languageId?: string | null;
  /** Seconds, both ends included: "180-360", or "1081" for that and longer. */
  readonly durationFilters?: readonly string[];
  /** The newest first unless told otherwise. */
  readonly sortOrder?: SortOrder;
}

type VideosTable = typeof videosFromSync | typeof videosFromCache;

/** Each talk once, the synced row before the cached one, in the order in which they were first stored. */
export async function readAllTalks(database: LiveStoreDatabase): Promise<VideoRecord[]> {
  return parseTalks(await database.values<[string]>(selectTalks(talkAsJson, {}, sql``)));
}

export async function readFilteredTalks(database: LiveStoreDatabase, filters: VideoFilters): Promise<VideoRecord[]> {
  return parseTalks(await database.values<[string]>(selectTalks(talkAsJson, filters, orderOf(filters))));
}

/** A small part of the work where each talk is then read by itself, as long lists do. */
export async function readFilteredTalkIds(database: LiveStoreDatabase, filters: VideoFilters): Promise<string[]> {
  const ids = selectTalks(idAsJson, filters, orderOf(filters));
  const [row] = await database.values<[string | null]>(sql`SELECT '[' || group_concat(talk) || ']' FROM (${ids})`);
  return row?.[0] ? JSON.parse(row[0]) : [];
}

/** Parsed in a millisecond or two. */
const TALKS_AT_ONCE = 250;

/** With pauses, since a whole catalogue would hold up the interface for several frames. */
async function parseTalks(rows: readonly (readonly [string])[]): Promise<VideoRecord[]> {
  const talks: VideoRecord[] = [];
  const takeBreak = createBreaks();
  for (let start = 0; start < rows.length; start += TALKS_AT_ONCE) {
    await takeBreak();
    const list = rows.slice(start, start + TALKS_AT_ONCE).map(([talk]) => talk);
    for (const values of JSON.parse(`[${list}]`) as TalkValues[]) talks.push(toVideoRecord(values));
  }
  return talks;
}

const orderOf = ({ sortOrder = 'newest' }: VideoFilters): SQL => SORT_ORDERS[sortOrder] ?? SORT_ORDERS.oldest;

/** One row for each talk; `asJson` says what is read of it. */
function selectTalks(asJson: (table: VideosTable) => SQL, filters: VideoFilters, order: SQL): SQL {
  const matching = matchingIds(filters);
  const conditionOn = (table: VideosTable) => {
    const conditions = [durationCondition(table, filters.durationFilters ?? [])];
    // A choice that no talk satisfies is no choice: better the whole catalogue than an empty screen.
    if (matching) conditions.push(sql`(${table.id} IN matching OR NOT EXISTS (SELECT 1 FROM matching))`);
    return sql.join(conditions, sql` AND `);
  };
  return sql`${matching ? sql`WITH matching AS MATERIALIZED (${matching})` : sql``}
    SELECT talk FROM (
      SELECT ${asJson(videosFromSync)} AS talk, ${videosFromSync.publishedTimestamp} AS published,
        (SELECT rowid FROM ${videosFromCache} WHERE ${videosFromCache.id} = ${videosFromSync.id}) AS cached_place,
        ${videosFromSync}.rowid AS place
      FROM ${videosFromSync} WHERE ${conditionOn(videosFromSync)}
      UNION ALL
      SELECT ${asJson(videosFromCache)}, ${videosFromCache.publishedTimestamp}, ${videosFromCache}.rowid, 0
      FROM ${videosFromCache} WHERE ${conditionOn(videosFromCache)}
        AND NOT EXISTS (SELECT 1 FROM ${videosFromSync} WHERE ${videosFromSync.id} = ${videosFromCache.id})
    ) ORDER BY ${order} cached_place IS NULL, cached_place, place`;
}

function matchingIds({ topicTags = [], languageId }: VideoFilters): SQL | null {
  const sets: SQL[] = [];
  if (topicTags.length > 0) {
    const tagged = [videoTopicTagsFromSync, videoTopicTagsFromCache].map(
      (table) => sql`SELECT ${table.videoId} FROM ${table} WHERE ${inArray(table.topicTagId, [...topicTags])}`,
    );
    sets.push(sql`SELECT * FROM (${sql.join(tagged, sql` UNION `)})`);
  }
  if (languageId) {
    sets.push(
      sql`SELECT ${videoLanguages.videoId} FROM ${videoLanguages} WHERE ${videoLanguages.languageId} = ${languageId}`,
    );
  }
  return sets.length > 0 ? sql.join(sets, sql` INTERSECT `) : null;
}

function durationCondition(table: VideosTable, ranges: readonly string[]): SQL {
  if (ranges.length === 0) return sql`1`;
  const conditions = ranges.map((range) => {
    const [from = '', to] = range.split('-');
    const shortest = Number.parseInt(from, 10);
    const longest = to ? Number.parseInt(to, 10) : Number.MAX_SAFE_INTEGER;
    if (Number.isNaN(shortest) || Number.isNaN(longest)) return sql`0`;
    return sql`${table.duration} BETWEEN ${shortest} AND ${longest}`;
  });
  return sql`(${sql.join(conditions, sql` OR `)})`;
}

const idAsJson = (table: VideosTable) => sql`json_quote(${table.id})`;
const talkAsJson = (table: VideosTable) => sql`json_array(${sql.join(Object.values(getTableColumns(table)), sql`, `)})`;

/** The values of a talk in the order of the table's columns. */
type TalkValues = [
  id: string,
  context: string,
  description: string,
  duration: number,
  filmedTimestamp: number,
  imageUrl: string,
  mediaSlug: string,
  mediaType: string,
  publishedTimestamp: number,
  slug: string,
  speakerName: string,
  title: string,
  url: string,
  videoId: string,
  startTime: number,
  youtubeIdentifier: string,
  createdAt: number,
  updatedAt: number,
  dubbedStreams: string | null,
  hasDubbedStreams: 0 | 1,
  subtitlesMetadataUrl: string | null,
];

/** Written out, because objects of one known shape are made several times as fast as ones filled key by key. */
function toVideoRecord(values: TalkValues): VideoRecord {
  return {
    id: values[0],
    context: values[1],
    description: values[2],
    duration: values[3],
    filmedTimestamp: values[4],
    imageUrl: values[5],
    mediaSlug: values[6],
    mediaType: values[7],
    publishedTimestamp: values[8],
    slug: values[9],
    speakerName: values[10],
    title: values[11],
    url: values[12],
    videoId: values[13],
    startTime: values[14],
    youtubeIdentifier: values[15],
    createdAt: values[16],
    updatedAt: values[17],
    dubbedStreams: values[18],
    hasDubbedStreams: values[19] === 1,
    subtitlesMetadataUrl: values[20],
  };
}
