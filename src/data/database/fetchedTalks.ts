/**
 * The app puts a talk that somebody was sent to, but that the catalogue lacks, among the synced ones. A note keeps apart
 * what the content network never brought.
 */
import { type SQL, type SQLWrapper, sql } from 'drizzle-orm';
import { storage } from './schema';

const PREFIX = 'fetched_talk_';

export const fetchedTalkKey = (talkId: string): string => PREFIX + talkId;

export const isNotFetchedTalk = (talkId: SQLWrapper): SQL =>
  sql`${talkId} NOT IN (SELECT substr(${storage.id}, ${PREFIX.length + 1}) FROM ${storage} WHERE ${storage.id} GLOB ${`${PREFIX}*`})`;
