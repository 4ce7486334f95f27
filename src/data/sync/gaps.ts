/** Tells a whole catalogue from a file that is only a part of one, as a broken export leaves it. */
import { eq } from 'drizzle-orm';
import { type LiveStoreDatabase, ModelTableName, storage, videosFromSync } from '../database/schema';
import { getStorageValue, setStorageValue } from '../database/storage';
import { listedIds, type SyncPayload } from './changeSet';
import { isCatalogueTalk } from './cursors';
import { parseTimestamp } from './fetchChanges';

const KEY = 'datasync_missing_talks';
/** The share of the stored talks that may leave the catalogue at once. */
const MOST_MISSING = 0.2;
const BELIEVED_AFTER_MS = 24 * 3_600_000;

/** Talks that one file lacked first, and each file after it. */
interface Gap {
  readonly seenAt: number;
  /** Of that file. */
  readonly timestamp: number;
  readonly talkIds: readonly string[];
}

/**
 * Whether a full file lacks more of the stored talks than can have gone. Talks that a later file lacks too, a day after
 * the first, have gone.
 */
export async function isPartOfCatalogue(database: LiveStoreDatabase, payload: SyncPayload): Promise<boolean> {
  const listed = await listedIds(payload.changes, ModelTableName.VideoFromSync);
  const talks = await database
    .select({ id: videosFromSync.id })
    .from(videosFromSync)
    .where(isCatalogueTalk(videosFromSync));
  const missing = talks.flatMap(({ id }) => (listed.has(id) ? [] : id));
  const canHaveGone = (count: number) => count <= talks.length * MOST_MISSING;
  if (canHaveGone(missing.length)) return false;

  const file = { seenAt: Date.now(), timestamp: parseTimestamp(payload.timestamp) };
  const stored = JSON.parse((await getStorageValue(database, KEY)) ?? '[]') as readonly Gap[];
  const gaps = stored.map((gap) => ({ ...gap, talkIds: gap.talkIds.filter((id) => !listed.has(id)) }));
  const believed = gaps.filter(
    ({ seenAt, timestamp }) => seenAt + BELIEVED_AFTER_MS <= file.seenAt && timestamp < file.timestamp,
  );
  const without = (known: readonly Gap[]) => {
    const ids = new Set(known.flatMap(({ talkIds }) => talkIds));
    return missing.filter((id) => !ids.has(id));
  };
  if (canHaveGone(without(believed).length)) return false;
  await setStorageValue(database, KEY, JSON.stringify([...gaps, { ...file, talkIds: without(gaps) }]));
  return true;
}

/** The catalogue and this app agree again. */
export async function forgetGaps(database: LiveStoreDatabase): Promise<void> {
  await database.delete(storage).where(eq(storage.id, KEY));
}
