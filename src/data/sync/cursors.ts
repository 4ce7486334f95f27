/** How far the catalogue and each language's translations have come, and when they were last brought up to date. */
import { and, max, notInArray } from 'drizzle-orm';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { isNotFetchedTalk } from '../database/fetchedTalks';
import { type LiveStoreDatabase, videosFromCache, videosFromSync } from '../database/schema';
import { getIntStorageValue, setStorageValue } from '../database/storage';
import { SEEDED_DUBBED_TALK_IDS } from './apply';
import { type ChangeSource, isoTime, parseTimestamp } from './fetchChanges';

export interface CursorKeys {
  readonly cursor: string;
  readonly pulledAt: string;
}

export const TALKS_KEYS: CursorKeys = {
  cursor: 'datasync_last_pulled_at',
  pulledAt: 'datasync_last_pull_timestamp',
};

/** `language` in lower case. */
export const translationKeys = (language: string): CursorKeys => ({
  cursor: `translation_${language}_last_pulled_at`,
  pulledAt: `translation_${language}_last_pull_timestamp`,
});

/** Set while an empty catalogue takes in its first file: until that is done, its rows don't tell how far it has come. */
const FILLING_KEY = 'datasync_is_filling';

export const noteFilling = (database: LiveStoreDatabase, isFilling: boolean): Promise<void> =>
  setStorageValue(database, FILLING_KEY, isFilling ? '1' : '0');

/** Rows written a little before the newest one may have come in an earlier change set, or not at all. */
const INFERENCE_MARGIN_MS = 7 * 24 * 3_600_000;
/** After so many runs in a row a record that fails is given up, so that it doesn't hold up all that comes later. */
const MAX_FAILED_RUNS = 3;

/** A key-value row as a whole number; 0 when there is none. */
export const getIntLocal = getIntStorageValue;

export async function setSyncTimestamps(
  database: LiveStoreDatabase,
  keys: CursorKeys,
  cursor: number,
  pulledAt = Date.now(),
): Promise<void> {
  await Promise.all([
    setStorageValue(database, keys.cursor, String(Math.max(0, Math.trunc(cursor)))),
    setStorageValue(database, keys.pulledAt, String(pulledAt)),
  ]);
}

export async function setTalksSyncTimestamps(
  database: LiveStoreDatabase,
  cursor: number,
  pulledAt = Date.now(),
): Promise<void> {
  console.log(
    `[DataSync] Storing timestamps - lastPulledAt: ${cursor} (${isoTime(cursor)}), lastPullTimestamp: ${pulledAt}`,
  );
  await setSyncTimestamps(database, TALKS_KEYS, cursor, pulledAt);
}

/**
 * The cursor for the next talks run. A catalogue that came without one, as the shipped file does, gets it from its
 * newest row; that one is stored, so reading can write.
 */
export async function getEffectiveTalksLastPulledAt(database: LiveStoreDatabase): Promise<number> {
  const stored = await getIntLocal(database, TALKS_KEYS.cursor);
  console.log(`[DataSync] Retrieved stored lastPulledAt: ${stored}`);
  if (stored > 0) return stored;
  if ((await getIntLocal(database, FILLING_KEY)) > 0) return 0;
  console.log('[DataSync] No stored timestamp, inferring from videos table');
  const inferred = await inferLastPulledAtFromVideos(database);
  if (inferred === 0) {
    console.log('[DataSync] Could not infer timestamp - database empty');
    return 0;
  }
  console.log(`[DataSync] Inferred lastPulledAt: ${inferred} (${isoTime(inferred)})`);
  const pulledAt = await getIntLocal(database, TALKS_KEYS.pulledAt);
  await setTalksSyncTimestamps(database, inferred, pulledAt > 0 ? pulledAt : inferred);
  return inferred;
}

/** Neither one that ships with the app's own list of dubs nor one that it fetched by itself. */
export const isCatalogueTalk = (table: typeof videosFromSync | typeof videosFromCache) =>
  and(notInArray(table.id, [...SEEDED_DUBBED_TALK_IDS]), isNotFetchedTalk(table.id));

async function inferLastPulledAtFromVideos(database: LiveStoreDatabase): Promise<number> {
  const newest = await Promise.all(
    [videosFromSync, videosFromCache].map(async (table) => {
      const [row] = await database
        .select({ updatedAt: max(table.updatedAt) })
        .from(table)
        .where(isCatalogueTalk(table));
      return parseTimestamp(row?.updatedAt);
    }),
  );
  const updatedAt = Math.max(...newest);
  return updatedAt > 0 ? Math.max(1, updatedAt - INFERENCE_MARGIN_MS) : 0;
}

export interface AppliedRun {
  readonly phase: 'talks' | 'translations';
  readonly source: ChangeSource;
  /** Of the change set, as it came. */
  readonly timestamp: unknown;
  readonly requestedTimestamp: number;
  readonly failedRecords: number;
}

export interface NextCursor {
  readonly cursor: number;
  /** Every record is stored, or given up. */
  readonly isDone: boolean;
}

/** Where the next run goes on: behind this change set, or once more at its beginning while some of it can't be stored. */
export async function nextCursor(
  database: LiveStoreDatabase,
  keys: CursorKeys,
  currentCursor: number,
  { phase, source, timestamp, requestedTimestamp, failedRecords }: AppliedRun,
): Promise<NextCursor> {
  const candidate = parseTimestamp(timestamp) || parseTimestamp(currentCursor) || parseTimestamp(requestedTimestamp);
  const failedRunsKey = `${keys.cursor}_failed_runs`;
  if (failedRecords === 0) {
    await setStorageValue(database, failedRunsKey, '0');
    return { cursor: candidate, isDone: true };
  }
  const failedRuns = (await getIntLocal(database, failedRunsKey)) + 1;
  const context = { phase, source, failedRecords, failedRuns };
  if (failedRuns < MAX_FAILED_RUNS) {
    await setStorageValue(database, failedRunsKey, String(failedRuns));
    ErrorTracker.logError(
      new Error(`[DataSync] ${failedRecords} record(s) failed to apply; the cursor was not advanced`),
      { context },
    );
    return { cursor: currentCursor, isDone: false };
  }
  await setStorageValue(database, failedRunsKey, '0');
  ErrorTracker.logError(
    new Error(
      `[DataSync] ${failedRecords} record(s) failed to apply on ${failedRuns} consecutive runs; skipping them as unrecoverable and advancing the cursor`,
    ),
    { context: { ...context, unrecoverable: true } },
  );
  return { cursor: candidate, isDone: true };
}
