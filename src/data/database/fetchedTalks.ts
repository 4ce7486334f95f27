/**
 * The app puts a talk that somebody was sent to, but that the catalogue lacks, among the synced ones. A note for each
 * keeps apart what the content network never brought, and tells what the service had to say.
 */
import { inArray, type SQL, type SQLWrapper, sql } from 'drizzle-orm';
import { isFresh } from '@/core/isFresh';
import { type LiveStoreDatabase, storage } from './schema';

/** The note's value: the whole talk; a talk that has to be asked for again; or that there is no such talk. */
export const FETCHED = { whole: '', partly: 'partly', nothing: 'nothing' } as const;

const PREFIX = 'fetched_talk_';
/** A talk may appear after all. Until then a list that names it costs no request at each start. */
const ABSENT_FOR_MS = 24 * 3_600_000;

export const fetchedTalkKey = (talkId: string): string => PREFIX + talkId;

const isNote = sql`${storage.id} GLOB ${`${PREFIX}*`}`;

export const isNotFetchedTalk = (talkId: SQLWrapper): SQL =>
  sql`${talkId} NOT IN (SELECT substr(${storage.id}, ${PREFIX.length + 1}) FROM ${storage} WHERE ${isNote})`;

/** Talks that the content network has brought, too, are its own from then on, and go when it no longer lists them. */
export async function handOverFetchedTalks(
  database: LiveStoreDatabase,
  broughtIds: ReadonlySet<string>,
): Promise<void> {
  const notes = await database.select({ id: storage.id }).from(storage).where(isNote);
  const outdated = notes.flatMap(({ id }) => (broughtIds.has(id.slice(PREFIX.length)) ? id : []));
  if (outdated.length > 0) await database.delete(storage).where(inArray(storage.id, outdated));
}

/** Those of the talks of which only a part came, and those that the service didn't know within the last day. */
export async function readFetchedNotes(
  database: LiveStoreDatabase,
  talkIds: readonly string[],
): Promise<{ readonly partly: ReadonlySet<string>; readonly absent: ReadonlySet<string> }> {
  const notes = await database
    .select()
    .from(storage)
    .where(inArray(storage.id, talkIds.map(fetchedTalkKey)));
  const idsOf = (value: string, isValid: (note: (typeof notes)[number]) => boolean = () => true) =>
    new Set(notes.flatMap((note) => (note.value === value && isValid(note) ? note.id.slice(PREFIX.length) : [])));
  return {
    partly: idsOf(FETCHED.partly),
    absent: idsOf(FETCHED.nothing, ({ updatedAt }) => isFresh(updatedAt, ABSENT_FOR_MS)),
  };
}

/** The service knows no such talk: what the app had fetched of it goes; what the content network brought stays. */
export async function noteAbsentTalk(database: LiveStoreDatabase, talkId: string): Promise<void> {
  const key = fetchedTalkKey(talkId);
  const now = Date.now();
  await database.connection.transaction([
    {
      sql: 'DELETE FROM videos_from_sync WHERE id = ? AND EXISTS (SELECT 1 FROM storage WHERE id = ?)',
      parameters: [talkId, key],
    },
    {
      sql: `INSERT INTO storage (id, value, created_at, updated_at) SELECT ?, ?, ?, ?
        WHERE NOT EXISTS (SELECT 1 FROM videos_from_sync WHERE id = ?)
        ON CONFLICT(id) DO UPDATE SET value = excluded.value, updated_at = excluded.updated_at`,
      parameters: [key, FETCHED.nothing, now, now, talkId],
    },
  ]);
}
