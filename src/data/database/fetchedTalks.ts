/**
 * The app puts a talk that somebody was sent to, but that the catalogue lacks, among the synced ones. A note keeps apart
 * what the content network never brought.
 */
import { inArray, type SQL, type SQLWrapper, sql } from 'drizzle-orm';
import { type LiveStoreDatabase, storage } from './schema';

const PREFIX = 'fetched_talk_';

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
