/**
 * Tells a whole catalogue from a file that is only a part of one, as a broken export leaves it. What such a file lacks may
 * have gone all the same: then another one lacks it a day later, too.
 */
import { inArray } from 'drizzle-orm';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { isFresh } from '@/core/isFresh';
import { type LiveStoreDatabase, ModelTableName, storage, videosFromSync } from '../database/schema';
import { getIntStorageValue, getStorageValue, setStorageValue } from '../database/storage';
import { listedIds, type SyncPayload } from './changeSet';
import { isCatalogueTalk } from './cursors';
import { parseTimestamp } from './fetchChanges';
import { countStored, REMOVABLE_KINDS, unlistedRows } from './removeUnlisted';

const GAPS_KEY = 'datasync_missing_talks';
const ASKED_KEY = 'datasync_full_file_asked_at';
/** The share of what is stored that may leave the catalogue at once. */
const MOST_MISSING = 0.2;
/** Of fewer rows a larger share may well go. */
const FEWEST_ROWS = 20;
const BELIEVED_AFTER_MS = 24 * 3_600_000;

/** What one file lacked first, and each file after it. */
interface Gap {
  readonly seenAt: number;
  /** Of that file. */
  readonly timestamp: number;
  readonly lack?: Comparison['lack'];
  /** By table. */
  readonly ids: Record<string, string[]>;
}

export interface Comparison {
  /**
   * What the file lacks more of than can have gone: a broken one lacks `talks`, and new ones with them. One that has
   * them, but few `rows` of another kind, may be as the catalogue is now.
   */
  readonly lack?: 'talks' | 'rows';
  /** Whether a file lacked that row a day ago already. */
  readonly isGone: (table: string, id: string) => boolean;
}

const readGaps = async (database: LiveStoreDatabase): Promise<readonly Partial<Gap>[]> =>
  JSON.parse((await getStorageValue(database, GAPS_KEY)) ?? '[]');

/**
 * Compares a full file with what is stored, and remembers what it lacks if that is too much. The same file again says
 * nothing new, unless there are diffs: then a newer one may not come for long.
 */
export async function compareWithStored(
  database: LiveStoreDatabase,
  { changes, timestamp }: SyncPayload,
  { cursor, hasDiffs }: { readonly cursor: number; readonly hasDiffs: boolean },
): Promise<Comparison> {
  const latest: Gap = { seenAt: Date.now(), timestamp: parseTimestamp(timestamp), ids: {} };
  const stored = await readGaps(database);
  // An earlier release noted other things. What was seen in the future was seen by a wrong clock.
  const known = stored.filter((gap): gap is Gap => gap.ids !== undefined && Number(gap.seenAt) <= latest.seenAt);
  const gaps = [...known.map((gap): Gap => ({ ...gap, ids: {} })), latest];
  const isConfirmed = (gap: Gap) => hasDiffs || gap.timestamp < latest.timestamp;
  const believed = gaps.filter((gap) => gap.seenAt + BELIEVED_AFTER_MS <= latest.seenAt && isConfirmed(gap));
  const gone = new Map<string, ReadonlySet<string>>();
  /** Returns how many of the missing rows have gone. */
  const note = (table: string, missing: readonly string[]): number => {
    const places = new Map(known.flatMap(({ ids }, place) => (ids[table] ?? []).map((id) => [id, gaps[place]])));
    for (const id of missing) {
      const { ids } = places.get(id) ?? latest;
      ids[table] ??= [];
      ids[table].push(id);
    }
    const rows = new Set(believed.flatMap(({ ids }) => ids[table] ?? []));
    gone.set(table, rows);
    return rows.size;
  };
  const canHaveGone = (count: number, of: number) => count <= of * MOST_MISSING;

  // Talks are known by their ids; the other kinds are counted, because ribbons exchange all they have.
  const listedTalks = await listedIds(changes, ModelTableName.VideoFromSync);
  const talks = await database
    .select({ id: videosFromSync.id })
    .from(videosFromSync)
    .where(isCatalogueTalk(videosFromSync));
  const missingTalks = talks.flatMap(({ id }) => (listedTalks.has(id) ? [] : id));
  const newlyMissing = missingTalks.length - note(ModelTableName.VideoFromSync, missingTalks);
  let lack: Comparison['lack'] = canHaveGone(newlyMissing, talks.length) ? undefined : 'talks';
  for (const table of REMOVABLE_KINDS) {
    const listed = await listedIds(changes, table);
    // A file without any says nothing of them: what was noted before holds.
    const unlisted = listed.size > 0 ? [] : known.flatMap(({ ids }) => ids[table] ?? []);
    for await (const rows of unlistedRows(database, table, listed)) unlisted.push(...rows.map(([id]) => id));
    const count = await countStored(database, table);
    const expected = count - note(table, unlisted);
    if (listed.size > 0 && count >= FEWEST_ROWS && !canHaveGone(expected - listed.size, expected)) lack ??= 'rows';
  }
  if (lack) {
    ErrorTracker.logError(new Error(`[DataSync] The full file lacks many ${lack}, which stay for now`), {
      context: { cursor, timestamp },
    });
  }
  // Beside diffs a broken file says nothing.
  if (lack === 'rows' || (lack && !hasDiffs)) {
    const filled = [...gaps.slice(0, -1), { ...latest, lack }].filter(({ ids }) => Object.keys(ids).length > 0);
    await setStorageValue(database, GAPS_KEY, JSON.stringify(filled));
  }
  return { lack, isGone: (table, id) => gone.get(table)?.has(id) ?? false };
}

/**
 * Whether a full file has to tell what has gone: the cursor is past one that lacked rows, and the diffs since then know
 * nothing of those.
 */
export async function isFullFileDue(database: LiveStoreDatabase): Promise<boolean> {
  const askedAt = await getIntStorageValue(database, ASKED_KEY);
  return askedAt > 0 && !isFresh(askedAt, BELIEVED_AFTER_MS);
}

/** The next one is due in a day. */
export const noteFullFile = (database: LiveStoreDatabase): Promise<void> =>
  setStorageValue(database, ASKED_KEY, String(Date.now()));

/** The catalogue and this app agree again. */
export async function forgetGaps(database: LiveStoreDatabase): Promise<void> {
  await database.delete(storage).where(inArray(storage.id, [GAPS_KEY, ASKED_KEY]));
}

/** A diff has come, which tells what talks have gone: files that lacked many others were broken. */
export async function forgetBrokenFiles(database: LiveStoreDatabase): Promise<void> {
  const gaps = await readGaps(database);
  const sound = gaps.filter(({ lack }) => lack === 'rows');
  if (sound.length < gaps.length) await setStorageValue(database, GAPS_KEY, JSON.stringify(sound));
}
