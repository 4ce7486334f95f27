/**
 * One run of the content sync: fetch what is new since the cursor, write it, move the cursor. Nothing here throws; a run
 * ends in one word, and its text goes to a callback.
 */
import { count } from 'drizzle-orm';
import { datasyncUpdateInterval } from '@/core/constants';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { isFresh } from '@/core/isFresh';
import { invalidateVocariSeed } from '@/data/dubbing/seed';
import { handOverFetchedTalks } from '../database/fetchedTalks';
import { type LiveStoreDatabase, ModelTableName, videosFromCache, videosFromSync } from '../database/schema';
import { applySyncChanges } from './apply';
import { hasAnySyncChanges, listedIds, type SyncPayload, withoutDeletions } from './changeSet';
import {
  getEffectiveTalksLastPulledAt,
  getIntLocal,
  isCatalogueTalk,
  nextCursor,
  noteFilling,
  setSyncTimestamps,
  setTalksSyncTimestamps,
  TALKS_KEYS,
  translationKeys,
} from './cursors';
import { type FetchedChanges, getTranslationChanges, getVideoChanges, parseTimestamp } from './fetchChanges';
import { compareWithStored, forgetBrokenFiles, forgetGaps, isFullFileDue, noteFullFile } from './gaps';
import { backfillNewestVideos } from './newestBackfill';
import { removeUnlisted } from './removeUnlisted';

export { getIntLocal };

/**
 * - `synced`: rows changed
 * - `unchanged`: the services answered, and there was nothing new
 * - `skipped`: nothing was due
 * - `error`: the error callback has the text
 */
export type SyncResult = 'synced' | 'unchanged' | 'skipped' | 'error';

export type SyncMessage = (message: string) => void;

/** A catalogue that was last brought up to date before that counts as none. */
const STALE_AFTER_MS = 90 * 24 * 3_600_000;

const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error));

/** Fills a catalogue that is empty, without a cursor or very old; any other one only when `force` is set. */
export async function initializeDatabase(
  database: LiveStoreDatabase,
  _locale: string,
  onError?: SyncMessage,
  onSuccess?: SyncMessage,
  force = false,
): Promise<SyncResult> {
  if (!force && !(await isDatabaseEmpty(database))) {
    onSuccess?.('[DatabaseInit] Database has content, no initial sync needed');
    return 'skipped';
  }
  try {
    const { hasChanged, source } = await runTalksSync(database);
    onSuccess?.(
      `[DatabaseInit] Initial database sync completed ${hasChanged ? 'successfully' : 'with no changes'} from ${source}`,
    );
    return hasChanged ? 'synced' : 'unchanged';
  } catch (error) {
    onError?.(`[DatabaseInit] Sync error: ${messageOf(error)}`);
    return 'error';
  }
}

/** Brings the talks up to date, once an hour unless `forceCheck` is set; in between it makes up for what failed alone. */
export async function syncTalks(
  database: LiveStoreDatabase,
  _locale: string,
  onError?: SyncMessage,
  onSuccess?: SyncMessage,
  { forceCheck = false }: { readonly forceCheck?: boolean } = {},
): Promise<SyncResult> {
  const tag = '[DataSync Talks Live Update]';
  try {
    if (!forceCheck && !(await checkIsTimeToPullVideos(database))[0]) {
      if (!(await backfillNewestVideos(database, { ifMissed: true }))) return 'skipped';
      onSuccess?.(`${tag} Synced the newest talks`);
      return 'synced';
    }
    const { hasChanged, source } = await runTalksSync(database);
    onSuccess?.(`${tag} ${hasChanged ? 'Synced talks' : 'No changes found'} from ${source}`);
    return hasChanged ? 'synced' : 'unchanged';
  } catch (error) {
    onError?.(`${tag} Error: ${messageOf(error)}`);
    return 'error';
  }
}

let talksRun: ReturnType<typeof fetchAndApplyTalks> | undefined;

/** One at a time: the older of two whole files would take away again what only the newer one lists. */
function runTalksSync(database: LiveStoreDatabase): ReturnType<typeof fetchAndApplyTalks> {
  talksRun ??= fetchAndApplyTalks(database).finally(() => {
    talksRun = undefined;
  });
  return talksRun;
}

/** The full file in place of a diff that has come, where one is due and has the talks. */
async function fetchFullFile(database: LiveStoreDatabase, cursor: number) {
  await forgetBrokenFiles(database);
  if (!(await isFullFileDue(database))) return undefined;
  // Noted first: on a slow line, or in short visits, each start would ask for it.
  await noteFullFile(database);
  const file = await getVideoChanges(0).catch(() => undefined);
  const comparison = file && (await compareWithStored(database, file.data, { cursor, hasDiffs: true }));
  return comparison && comparison.lack !== 'talks' ? { file, comparison } : undefined;
}

async function fetchAndApplyTalks(database: LiveStoreDatabase) {
  const cursor = await getEffectiveTalksLastPulledAt(database);
  const latest = await getVideoChanges(cursor);
  const full = latest.source === 'WATERMELON_DIFF' ? await fetchFullFile(database, cursor) : undefined;
  const fetched = full?.file ?? latest;
  const { data, source } = fetched;
  const talkIds = await listedIds(data.changes, ModelTableName.VideoFromSync);
  // A base may be as old as the cursor: then it lacks what came later, and the next diff tells what has gone.
  const isNewerBase = source === 'WATERMELON_BASE' && parseTimestamp(data.timestamp) > cursor && talkIds.size > 0;
  const isWhole = source === 'WATERMELON_CURRENT' || isNewerBase;
  const { lack, isGone } =
    full?.comparison ?? (isWhole ? await compareWithStored(database, data, { cursor, hasDiffs: false }) : {});
  if (cursor === 0) await noteFilling(database, true);
  const { hasChanges, failedRecords } = await applyChanges(database, lack ? withoutDeletions(data) : data);
  await handOverFetchedTalks(database, talkIds);
  // A whole file can bring talks without their dubs; the next start gives them back what ships with the app.
  if (hasChanges && source !== 'WATERMELON_DIFF') await invalidateVocariSeed(database);
  // Behind the time of a file without many talks the new ones would be passed over.
  if (lack === 'talks') await setTalksSyncTimestamps(database, cursor);
  else {
    // An old file from a slow corner of the network lacks what is new. A cursor from the future says nothing.
    const isCurrent = parseTimestamp(data.timestamp) >= Math.min(cursor, Date.now());
    const next = await nextCursor(database, TALKS_KEYS, cursor, describeRun('talks', fetched, failedRecords));
    // A row that can't be stored may be one that seems to be missing.
    const tellsAll = !lack && isCurrent && next.isDone;
    if (isWhole) await removeUnlisted(database, data, tellsAll ? undefined : isGone);
    if (lack) await noteFullFile(database);
    else if (full || (isWhole && next.isDone)) await forgetGaps(database);
    await setTalksSyncTimestamps(database, next.cursor);
    if (cursor === 0 && next.isDone) await noteFilling(database, false);
  }
  const hasNewest = await backfillNewestVideos(database).catch((error) => {
    ErrorTracker.logError('backfillNewestVideos', error);
    return false;
  });
  return { hasChanged: hasChanges || hasNewest, source };
}

const describeRun = (phase: 'talks' | 'translations', fetched: FetchedChanges, failedRecords: number) => ({
  phase,
  source: fetched.source,
  timestamp: fetched.data.timestamp,
  requestedTimestamp: fetched.requestedTimestamp,
  failedRecords,
});

async function applyChanges(database: LiveStoreDatabase, payload: SyncPayload) {
  const hasChanges = hasAnySyncChanges(payload);
  const { failedRecords } = hasChanges ? await applySyncChanges(database, payload) : { failedRecords: 0 };
  return { hasChanges, failedRecords };
}

interface TranslationRun {
  readonly result: SyncResult;
  readonly message: string;
}

/** The run in flight of each language, which later calls join. */
const translationRuns = new Map<string, Promise<TranslationRun>>();

/** Brings the talks' texts in one language up to date. The catalogue itself is in English. */
export async function syncTranslations(
  database: LiveStoreDatabase,
  language: string,
  onError?: SyncMessage,
  onSuccess?: SyncMessage,
): Promise<SyncResult> {
  const code = language.toLowerCase();
  if (code === 'en') return 'skipped';
  let run = translationRuns.get(code);
  if (!run) {
    run = runTranslationSync(database, code).finally(() => translationRuns.delete(code));
    translationRuns.set(code, run);
  }
  const { result, message } = await run;
  (result === 'error' ? onError : onSuccess)?.(message);
  return result;
}

async function runTranslationSync(database: LiveStoreDatabase, language: string): Promise<TranslationRun> {
  const keys = translationKeys(language);
  try {
    const cursor = await getIntLocal(database, keys.cursor);
    const fetched = await getTranslationChanges(language, cursor);
    const { hasChanges, failedRecords } = await applyChanges(database, fetched.data);
    const next = await nextCursor(database, keys, cursor, describeRun('translations', fetched, failedRecords));
    await setSyncTimestamps(database, keys, next.cursor);
    return hasChanges
      ? { result: 'synced', message: `[DataSync] Translations synced successfully from ${fetched.source}` }
      : { result: 'unchanged', message: `[DataSync] No translation changes from ${fetched.source}` };
  } catch (error) {
    return { result: 'error', message: `[DataSync Translations] Error: ${messageOf(error)}` };
  }
}

/** Whether the catalogue needs filling: it holds nothing but what the app itself ships, or is too old to go on from. */
export async function isDatabaseEmpty(database: LiveStoreDatabase): Promise<boolean> {
  try {
    const counts = await Promise.all(
      [videosFromSync, videosFromCache].map((table) =>
        database.select({ count: count() }).from(table).where(isCatalogueTalk(table)),
      ),
    );
    const cursor = await getEffectiveTalksLastPulledAt(database);
    const pulledAt = await getIntLocal(database, TALKS_KEYS.pulledAt);
    const isStale = pulledAt > 0 && pulledAt < Date.now() - STALE_AFTER_MS;
    return counts.flat().every((row) => row.count === 0) || !(cursor > 0 || pulledAt > 0) || isStale;
  } catch {
    return true;
  }
}

export const shouldSyncDatabaseOnStartup = isDatabaseEmpty;

/** Whether an hour has passed since the last pull, and when that was. */
export async function checkIsTimeToPullVideos(
  database: LiveStoreDatabase,
): Promise<readonly [isDue: boolean, pulledAt: number]> {
  const pulledAt = await getIntLocal(database, TALKS_KEYS.pulledAt);
  return [!isFresh(pulledAt, datasyncUpdateInterval), pulledAt];
}

/** The talks' changes that the next run would apply. */
export async function buildInitialSyncObject(database: LiveStoreDatabase): Promise<FetchedChanges> {
  return getVideoChanges(await getEffectiveTalksLastPulledAt(database));
}
