/** Tells a whole catalogue from a file that is only a part of one, as a broken export leaves it. */
import { eq } from 'drizzle-orm';
import { type LiveStoreDatabase, ModelTableName, storage, videosFromSync } from '../database/schema';
import { getStorageValue, setStorageValue } from '../database/storage';
import { listedIds, type SyncPayload } from './changeSet';
import { isCatalogueTalk } from './cursors';
import { parseTimestamp } from './fetchChanges';
import { countStored, REMOVABLE_KINDS } from './removeUnlisted';

const KEY = 'datasync_missing_talks';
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
  readonly talkIds: readonly string[];
  /** Rows of the other kinds; those of which it had none are left out. */
  readonly counts?: Counts;
}

type Counts = Readonly<Record<string, number>>;

/**
 * Whether a full file lacks more of what is stored than can have gone. What a later file lacks too, a day after the
 * first, has gone. Talks are known by their ids; the other kinds are counted, because ribbons exchange all they have.
 */
export async function isPartOfCatalogue(database: LiveStoreDatabase, payload: SyncPayload): Promise<boolean> {
  const listed = await listedIds(payload.changes, ModelTableName.VideoFromSync);
  const talks = await database
    .select({ id: videosFromSync.id })
    .from(videosFromSync)
    .where(isCatalogueTalk(videosFromSync));
  const missing = talks.flatMap(({ id }) => (listed.has(id) ? [] : id));
  const canHaveGone = (count: number, of: number) => count <= of * MOST_MISSING;

  const stored = await countAll(REMOVABLE_KINDS, (kind) => countStored(database, kind));
  const countListed = async (kind: string) => (await listedIds(payload.changes, kind)).size;
  const isLarge = (kind: string) => (stored[kind] ?? 0) >= FEWEST_ROWS;
  const listedRows = await countAll(REMOVABLE_KINDS.filter(isLarge), countListed);
  const hasEnough = (expected: Counts) =>
    Object.entries(listedRows).every(([kind, count]) => {
      const rows = expected[kind] ?? 0;
      return canHaveGone(rows - count, rows);
    });
  if (canHaveGone(missing.length, talks.length) && hasEnough(stored)) return false;

  const file = { seenAt: Date.now(), timestamp: parseTimestamp(payload.timestamp) };
  // Also those that need no look yet: with this file's rows they may be large by the next one.
  const counts = {
    ...listedRows,
    ...(await countAll(
      REMOVABLE_KINDS.filter((kind) => !isLarge(kind)),
      countListed,
    )),
  };
  const known = JSON.parse((await getStorageValue(database, KEY)) ?? '[]') as readonly Gap[];
  const gaps = known.map((gap) => ({
    ...gap,
    talkIds: gap.talkIds.filter((id) => !listed.has(id)),
    counts: combine(Math.max, gap.counts, counts),
  }));
  const believed = gaps.filter(
    ({ seenAt, timestamp }) => seenAt + BELIEVED_AFTER_MS <= file.seenAt && timestamp < file.timestamp,
  );
  const without = (older: readonly Gap[]) => {
    const ids = new Set(older.flatMap(({ talkIds }) => talkIds));
    return missing.filter((id) => !ids.has(id));
  };
  const expected = believed.reduce<Counts>((least, gap) => combine(Math.min, least, gap.counts), stored);
  if (canHaveGone(without(believed).length, talks.length) && hasEnough(expected)) return false;
  await setStorageValue(database, KEY, JSON.stringify([...gaps, { ...file, talkIds: without(gaps), counts }]));
  return true;
}

/** Kinds without any are left out: a file that has none of a kind says nothing about it. */
async function countAll(kinds: readonly string[], count: (kind: string) => Promise<number>): Promise<Counts> {
  const counts: Record<string, number> = {};
  for (const kind of kinds) {
    const rows = await count(kind);
    if (rows > 0) counts[kind] = rows;
  }
  return counts;
}

/** The counts of `first`, each with the one that `second` has of the same kind. */
const combine = (choose: typeof Math.max, first: Counts = {}, second: Counts = {}): Counts =>
  Object.fromEntries(Object.entries(first).map(([kind, count]) => [kind, choose(count, second[kind] ?? count)]));

/** The catalogue and this app agree again. */
export async function forgetGaps(database: LiveStoreDatabase): Promise<void> {
  await database.delete(storage).where(eq(storage.id, KEY));
}
