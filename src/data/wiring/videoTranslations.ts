/**
 * The texts of talks in the reader's language. Where the catalogue lacks them, the talks on the screen are gathered for a
 * moment and asked for together.
 */
import { useEffect } from 'react';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { getRuntimeStore, useRuntimeStore } from '@/core/stores/runtimeStore';
import { getLiveStoreDatabase } from '../database/front';
import type { LiveStoreDatabase } from '../database/schema';
import { queryClient } from '../queries/client';
import { gather } from '../queries/gather';
import { findLanguageByCode } from '../queries/languages';
import { type DatabaseQueryResult, useDatabaseQuery, videoTranslationQueryKey } from '../queries/useDatabaseQuery';
import {
  findMissingTranslationVideoIds,
  findVideosByIds,
  getVideoTranslations,
  upsertVideoTranslations,
  type VideoTranslationRecord,
} from '../queries/videos';
import { VideoTranslationsDocument } from '../services/operations';
import { queryOnce } from '../services/queryOnce';

/** Long enough for all cards of a list to report. */
const FLUSH_DELAY_MS = 200;
/** What the service answers at most. */
const BATCH_SIZE = 50;
const MAX_ATTEMPTS = 3;

const FETCH_TAG = 'videoTranslationBackfill';
const PERSIST_TAG = 'videoTranslationBackfillPersist';

/** A talk's texts as the service has them. */
export interface TalkTranslation {
  readonly videoId: string;
  readonly title: string | null;
  readonly description: string | null;
  readonly speakerName: string | null;
}

/** One way in for each language, through which the cards of a list ask together. */
const readers = new Map<string, ReturnType<typeof gather<VideoTranslationRecord>>>();

function textsOf(locale: string) {
  const known = readers.get(locale);
  if (known) return known;
  const reader = gather(async (database, videoIds) => {
    const language = await findLanguageByCode(database, locale);
    return language ? getVideoTranslations(database, videoIds, language.id) : new Map();
  });
  readers.set(locale, reader);
  return reader;
}

export const readVideoTranslation = async (database: LiveStoreDatabase, videoId: string, locale: string) =>
  (await textsOf(locale)(database, videoId)) ?? null;

/** A talk's texts in a language of the interface; null where there are none. */
export function useVideoTranslation(
  videoId: string | number | null | undefined,
  locale: string | null | undefined,
): DatabaseQueryResult<VideoTranslationRecord | null> {
  const query = useDatabaseQuery(
    videoTranslationQueryKey(videoId, locale),
    (database) => readVideoTranslation(database, String(videoId), locale ?? ''),
    { enabled: Boolean(videoId && locale) },
  );
  // A talk that was shown before the device told of its connection is asked for as soon as it does.
  const isOnline = useRuntimeStore((state) => state.isConnected === true);
  const isMissing = isForeign(locale) && !query.data && !query.isLoading && !query.isFetching;
  useEffect(() => {
    if (videoId && locale && isMissing && isOnline) enqueueVideoTranslation(String(videoId), locale);
  }, [videoId, locale, isMissing, isOnline]);
  return query;
}

/** Talk ids by language. */
const pending = new Map<string, Set<string>>();
/** These three know a talk by "<language>:<talk id>". */
const inFlight = new Set<string>();
const done = new Set<string>();
const attempts = new Map<string, number>();
let flushTimer: ReturnType<typeof setTimeout> | undefined;

/** The catalogue itself is in English. */
const isForeign = (locale: string | null | undefined) => Boolean(locale) && !/^en/i.test(locale ?? '');

const keyOf = (locale: string, videoId: string) => `${locale}:${videoId}`;

export function enqueueVideoTranslation(videoId: string, locale: string): void {
  if (!videoId || !isForeign(locale)) return;
  const key = keyOf(locale, videoId);
  if (done.has(key) || inFlight.has(key) || getRuntimeStore().isConnected !== true) return;
  pending.set(locale, (pending.get(locale) ?? new Set()).add(videoId));
  flushTimer ??= setTimeout(() => {
    flushTimer = undefined;
    void flushVideoTranslationQueue();
  }, FLUSH_DELAY_MS);
}

/** Works off all that is pending. Never rejects. */
export async function flushVideoTranslationQueue(): Promise<void> {
  const languages = [...pending].map(([locale, ids]) => ({ locale, ids: [...ids] }));
  pending.clear();
  for (const { locale, ids } of languages) for (const id of ids) inFlight.add(keyOf(locale, id));
  for (const { locale, ids } of languages) await backfillLanguage(locale, ids);
}

/** For tests: forgets everything. */
export function resetVideoTranslationBackfill(): void {
  for (const memory of [pending, inFlight, done, attempts]) memory.clear();
  clearTimeout(flushTimer);
  flushTimer = undefined;
}

async function backfillLanguage(locale: string, videoIds: readonly string[]): Promise<void> {
  // What was let go may be in flight again by the time this ends.
  const held = new Set(videoIds);
  const release = (ids: Iterable<string>) => {
    for (const id of ids) if (held.delete(id)) inFlight.delete(keyOf(locale, id));
  };
  try {
    const database = await getLiveStoreDatabase();
    if (!database) return;
    const language = await findLanguageByCode(database, locale);
    if (!language) {
      ErrorTracker.logError(FETCH_TAG, 'language row not found', { locale });
      return;
    }
    const missing = await findMissingTranslationVideoIds(database, videoIds, language.id);
    const isMissing = new Set(missing);
    release(videoIds.filter((id) => !isMissing.has(id)));
    for (let start = 0; start < missing.length; start += BATCH_SIZE) {
      const batch = missing.slice(start, start + BATCH_SIZE);
      await backfillBatch(database, batch, locale, language.id);
      release(batch);
    }
  } catch (failure) {
    ErrorTracker.logError(FETCH_TAG, failure, { locale, videoCount: videoIds.length });
  } finally {
    release([...held]);
  }
}

async function backfillBatch(
  database: LiveStoreDatabase,
  videoIds: readonly string[],
  locale: string,
  languageId: string,
): Promise<void> {
  const keys = videoIds.map((id) => keyOf(locale, id));
  let tag = FETCH_TAG;
  try {
    const translations = await fetchVideoTranslations(videoIds, locale);
    const titles = new Map((await findVideosByIds(database, videoIds)).map(({ id, title }) => [id, title]));
    // A talk without a translation comes back with its own title.
    const items = translations
      .filter(({ videoId, title }) => title && titles.has(videoId) && titles.get(videoId) !== title)
      .map((translation) => ({ ...translation, languageId }));
    tag = PERSIST_TAG;
    await upsertVideoTranslations(database, items);
    for (const { videoId } of items) {
      void queryClient.invalidateQueries({ queryKey: videoTranslationQueryKey(videoId, locale) });
    }
    for (const key of keys) settle(key);
  } catch (failure) {
    for (const key of keys) {
      const count = (attempts.get(key) ?? 0) + 1;
      if (count >= MAX_ATTEMPTS) settle(key);
      else attempts.set(key, count);
    }
    ErrorTracker.logError(tag, failure, { locale, videoCount: videoIds.length });
  }
}

function settle(key: string): void {
  done.add(key);
  attempts.delete(key);
}

export async function fetchVideoTranslations(videoIds: readonly string[], locale: string): Promise<TalkTranslation[]> {
  if (videoIds.length === 0) return [];
  const data = await queryOnce(VideoTranslationsDocument, { ids: videoIds.map(Number), language: locale });
  return (data?.videos?.nodes ?? []).flatMap((node) =>
    node
      ? {
          videoId: String(node.id),
          title: node.title ?? null,
          description: node.description ?? null,
          speakerName: node.presenterDisplayName ?? null,
        }
      : [],
  );
}
