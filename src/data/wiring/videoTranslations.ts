/**
 * The texts of talks in the reader's language. Where the catalogue lacks them, the talks on the screen are gathered for a
 * moment and asked for together.
 */
import { useEffect } from 'react';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { getRuntimeStore, useRuntimeStore } from '@/core/stores/runtimeStore';
import { getLiveStoreDatabase } from '../database/front';
import { possibleText } from '../database/possibleText';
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
import { queryPartly } from '../services/queryOnce';

/** Long enough for all cards of a list to report. */
const FLUSH_DELAY_MS = 200;
/** What the service answers at most. */
const BATCH_SIZE = 50;
/** After the first and the second attempt that failed. There are no more than three. */
const RETRY_AFTER_MS = [60_000, 600_000];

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
  useEffect(
    () => (videoId && locale && isMissing && isOnline ? keepAskingFor(String(videoId), locale) : undefined),
    [videoId, locale, isMissing, isOnline],
  );
  return query;
}

/** Talk ids by language. */
const pending = new Map<string, Set<string>>();
/** These know a talk by "<language>:<talk id>". */
const inFlight = new Set<string>();
const done = new Set<string>();
const attempts = new Map<string, number>();
/** How many views show the talk without its texts. */
const shown = new Map<string, number>();
/** Talks that failed, until it is time for the next attempt. */
const resting = new Map<string, ReturnType<typeof setTimeout>>();
let flushTimer: ReturnType<typeof setTimeout> | undefined;

/** The catalogue itself is in English. */
const isForeign = (locale: string | null | undefined) => Boolean(locale) && !/^en/i.test(locale ?? '');

const hasNetwork = () => getRuntimeStore().isConnected === true;

const keyOf = (locale: string, videoId: string) => `${locale}:${videoId}`;

/** For a view that shows a talk without its texts: asks now, and again after failures until the view calls it off. */
export function keepAskingFor(videoId: string, locale: string): () => void {
  const key = keyOf(locale, videoId);
  const count = (change: number) => shown.set(key, (shown.get(key) ?? 0) + change);
  count(1);
  if (!resting.has(key)) enqueueVideoTranslation(videoId, locale);
  return () => {
    if (count(-1).get(key) === 0) shown.delete(key);
    if (!hasNetwork()) stopResting(key);
  };
}

export function enqueueVideoTranslation(videoId: string, locale: string): void {
  if (!videoId || !isForeign(locale)) return;
  const key = keyOf(locale, videoId);
  if (done.has(key) || inFlight.has(key) || !hasNetwork()) return;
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
  for (const timer of resting.values()) clearTimeout(timer);
  for (const memory of [pending, inFlight, done, attempts, shown, resting]) memory.clear();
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
  let tag = FETCH_TAG;
  try {
    const { translations, missingIds } = await fetchTranslations(videoIds, locale);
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
    for (const id of videoIds) {
      if (missingIds.has(id)) noteFailure(id, locale);
      else settle(keyOf(locale, id));
    }
    if (missingIds.size > 0) {
      ErrorTracker.logError(FETCH_TAG, 'texts missing in the answer', { locale, videoCount: missingIds.size });
    }
  } catch (failure) {
    for (const id of videoIds) noteFailure(id, locale);
    ErrorTracker.logError(tag, failure, { locale, videoCount: videoIds.length });
  }
}

function noteFailure(videoId: string, locale: string): void {
  // The network's failure is none of the service: the views ask again as soon as there is one.
  if (!hasNetwork()) return;
  const key = keyOf(locale, videoId);
  const failures = (attempts.get(key) ?? 0) + 1;
  const retryAfterMs = RETRY_AFTER_MS[failures - 1];
  if (retryAfterMs === undefined) {
    settle(key);
    return;
  }
  attempts.set(key, failures);
  stopResting(key);
  const retry = () => {
    resting.delete(key);
    if (shown.has(key)) enqueueVideoTranslation(videoId, locale);
  };
  resting.set(key, setTimeout(retry, retryAfterMs));
}

function settle(key: string): void {
  done.add(key);
  attempts.delete(key);
  stopResting(key);
}

function stopResting(key: string): void {
  clearTimeout(resting.get(key));
  resting.delete(key);
}

export async function fetchVideoTranslations(videoIds: readonly string[], locale: string): Promise<TalkTranslation[]> {
  return (await fetchTranslations(videoIds, locale)).translations;
}

/** `missingIds` are the talks in whose place the service gave an error. */
async function fetchTranslations(videoIds: readonly string[], locale: string) {
  if (videoIds.length === 0) return { translations: [], missingIds: new Set<string>() };
  const { data, hasErrors } = await queryPartly(VideoTranslationsDocument, {
    ids: videoIds.map(Number),
    language: locale,
  });
  const translations: TalkTranslation[] = (data?.videos?.nodes ?? []).flatMap((node) =>
    node
      ? {
          videoId: String(node.id),
          title: possibleText('title', node.title ?? null),
          description: possibleText('description', node.description ?? null),
          speakerName: possibleText('speakerName', node.presenterDisplayName ?? null),
        }
      : [],
  );
  const missingIds = new Set(hasErrors ? videoIds : []);
  for (const { videoId, title } of translations) if (title) missingIds.delete(videoId);
  return { translations, missingIds };
}
