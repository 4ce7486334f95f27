/** The talk search of the maker's service. What it finds is stored, so that it opens and is listed like any talk. */
import { getTableColumns, sql } from 'drizzle-orm';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { getLiveStoreDatabase } from '../database/front';
import {
  type LiveStoreDatabase,
  relatedVideosFromCache,
  speakersFromCache,
  videoSpeakersFromCache,
  videosFromCache,
  videoTopicTagsFromCache,
} from '../database/schema';
import { queryClient } from '../queries/client';
import { devicesApi } from '../services/devicesApi';
import type { ApiResponse } from '../services/http';
import { buildIncludesMap, type FoundTalks, parseVideos, type SearchResultRow } from './parseResponse';

/** Before a request, and between a request and its retry. */
export const SEARCH_DEBOUNCE_MS = 300;

export const waitForSearch = () => new Promise((resolve) => setTimeout(resolve, SEARCH_DEBOUNCE_MS));

interface SearchDocument {
  readonly data?: unknown;
  readonly included?: unknown;
}

/**
 * An answer that says nothing is asked for once more. Null when the service failed; rejects when there was no answer to
 * speak of.
 */
export async function searchVideosByText(keywords: string): Promise<readonly SearchResultRow[] | null> {
  let answer = await devicesApi.search<SearchDocument>(keywords);
  if (isWorthRetrying(answer)) {
    await waitForSearch();
    answer = await devicesApi.search<SearchDocument>(keywords);
  }
  return answer.ok && answer.data?.data ? sanitizeOrlemVideoResponseData(answer) : null;
}

const isWorthRetrying = (answer: ApiResponse<SearchDocument>): boolean =>
  (answer.status ?? 0) > 300 || countRows(answer) === 0;

function countRows({ data }: ApiResponse<SearchDocument>): number {
  if (Array.isArray(data?.data)) return data.data.length;
  throw new Error('apiDevices.search returned a malformed response body: data.data is not an array');
}

/** The rows of an answer, whose talks are stored on the way. Never fails. */
export async function sanitizeOrlemVideoResponseData({
  ok,
  data: document,
}: ApiResponse<SearchDocument>): Promise<readonly SearchResultRow[]> {
  if (!ok || !document) return [];
  const { data = [], included } = document;
  const { includesMap, speakers } = buildIncludesMap(included);
  const found = parseVideos(includesMap, Array.isArray(data) ? data : [data]);
  try {
    const database = await getLiveStoreDatabase();
    if (database) await store(database, found, speakers);
  } catch (error) {
    // A full device still shows what was found.
    ErrorTracker.logError('sanitizeOrlemVideoResponseData', error);
  }
  return found.results;
}

async function store(database: LiveStoreDatabase, found: FoundTalks, speakers: readonly object[]): Promise<void> {
  const now = Date.now();
  await upsert(database, speakersFromCache, speakers, now);
  await upsert(database, videosFromCache, found.videos, now);
  await upsert(database, relatedVideosFromCache, found.relatedVideos, now);
  await upsert(database, videoSpeakersFromCache, found.speakers, now);
  await upsert(database, videoTopicTagsFromCache, found.topicTags, now);
  // Somebody may have asked for one of these talks before it was there.
  for (const { id } of found.videos) void queryClient.invalidateQueries({ queryKey: ['video', id] });
}

type CacheTable =
  | typeof speakersFromCache
  | typeof videosFromCache
  | typeof relatedVideosFromCache
  | typeof videoSpeakersFromCache
  | typeof videoTopicTagsFromCache;

/** A stored row takes over what the rows say and keeps the rest: its age, and a talk's dubbed streams. */
async function upsert(
  database: LiveStoreDatabase,
  table: CacheTable,
  rows: readonly object[],
  now: number,
): Promise<void> {
  if (rows.length === 0) return;
  const written = Object.entries(getTableColumns(table)).filter(
    ([field]) => field !== 'id' && field in (rows[0] ?? {}),
  );
  await database
    .insert(table as typeof speakersFromCache)
    .values(rows.map((row) => ({ ...row, createdAt: now, updatedAt: now }) as typeof speakersFromCache.$inferInsert))
    .onConflictDoUpdate({
      target: table.id,
      set: {
        ...Object.fromEntries(written.map(([field, { name }]) => [field, sql.raw(`excluded."${name}"`)])),
        updatedAt: now,
      },
    });
}
