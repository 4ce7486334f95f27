import { and, notInArray } from 'drizzle-orm';
import { isNotFetchedTalk } from '../database/fetchedTalks';
import { type LiveStoreDatabase, ModelTableName, ribbons, ribbonVideos, videosFromSync } from '../database/schema';
import { deleteIds, SEEDED_DUBBED_TALK_IDS } from './apply';
import { readChanges, type SyncPayload, tableNameOf } from './changeSet';
import { logSyncError } from './syncLog';

/**
 * What a whole file no longer lists has left the catalogue while nobody kept a diff for this app. A kind of which the
 * file lists nothing stays.
 */
export async function removeUnlisted(database: LiveStoreDatabase, { changes }: SyncPayload): Promise<void> {
  const kinds = [
    { table: ribbons, name: ModelTableName.Ribbon },
    { table: ribbonVideos, name: ModelTableName.RibbonVideo },
    {
      table: videosFromSync,
      name: ModelTableName.VideoFromSync,
      isRemovable: and(notInArray(videosFromSync.id, [...SEEDED_DUBBED_TALK_IDS]), isNotFetchedTalk(videosFromSync.id)),
    },
  ];
  for (const { table, name, isRemovable } of kinds) {
    const ofKind = Object.entries(changes).filter(([alias]) => tableNameOf(alias) === name);
    const listed = new Set(
      readChanges(Object.fromEntries(ofKind))
        .get(name)
        ?.rows.map(({ id }) => String(id)),
    );
    if (listed.size === 0) continue;
    const stored = await database.select({ id: table.id }).from(table).where(isRemovable);
    const gone = stored.flatMap(({ id }) => (listed.has(id) ? [] : id));
    await deleteIds(database, name, gone, (error) => logSyncError(`Remove what ${name} no longer has`, error));
  }
}
