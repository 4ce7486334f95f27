import { type LiveStoreDatabase, ModelTableName, videosFromSync } from '../database/schema';
import { findVideosByIds } from '../queries/videos';
import { deleteIds } from './apply';
import { listedIds, type SyncPayload } from './changeSet';
import { isCatalogueTalk } from './cursors';
import { logSyncError } from './syncLog';

const KINDS = [
  ModelTableName.Ribbon,
  ModelTableName.RibbonVideo,
  ModelTableName.Podcast,
  ModelTableName.PodcastEpisode,
  ModelTableName.Playlist,
];
const LINKS_OF_TALKS = [
  ModelTableName.VideoSpeakerFromSync,
  ModelTableName.VideoTopicTagFromSync,
  ModelTableName.RelatedVideoFromSync,
  ModelTableName.VideoLanguage,
];
/** Rows that are read at once: few enough for the interface to have its turn. */
const PAGE_SIZE = 5000;

/**
 * What a full file no longer lists has left the catalogue while nobody kept a diff for this app. A kind of which the
 * file lists nothing stays, and so do talks that came another way, with all that belongs to them.
 */
export async function removeUnlisted(database: LiveStoreDatabase, { changes }: SyncPayload): Promise<void> {
  const remove = (name: string, ids: readonly string[]) =>
    deleteIds(database, name, ids, (error) => logSyncError(`Remove what ${name} no longer has`, error));

  const talks = await listedIds(changes, ModelTableName.VideoFromSync);
  const stored = await database
    .select({ id: videosFromSync.id })
    .from(videosFromSync)
    .where(isCatalogueTalk(videosFromSync));
  const gone = new Set(talks.size > 0 ? stored.flatMap(({ id }) => (talks.has(id) ? [] : id)) : []);
  await remove(ModelTableName.VideoFromSync, [...gone]);

  for (const name of KINDS) {
    for await (const rows of unlistedRows(database, name, changes)) {
      await remove(
        name,
        rows.map(([id]) => id),
      );
    }
  }
  for (const name of LINKS_OF_TALKS) {
    for await (const rows of unlistedRows(database, name, changes, 'video_id')) {
      // Asked after the links were read: a talk that is fetched in the meantime comes together with its own.
      const others = new Set(rows.flatMap(([, talkId]) => (talks.has(talkId) || gone.has(talkId) ? [] : talkId)));
      const kept = new Set((await findVideosByIds(database, [...others])).map(({ id }) => id));
      await remove(
        name,
        rows.flatMap(([id, talkId]) => (kept.has(talkId) ? [] : id)),
      );
    }
  }
}

/** The stored rows of a kind that the file lacks, page by page: their ids, and a second column if wanted. */
async function* unlistedRows(
  database: LiveStoreDatabase,
  name: string,
  changes: SyncPayload['changes'],
  column = 'id',
): AsyncGenerator<readonly [id: string, value: string][]> {
  const listed = await listedIds(changes, name);
  if (listed.size === 0) return;
  const sql = `SELECT "id", "${column}" FROM "${name}" WHERE "id" > ? ORDER BY "id" LIMIT ${PAGE_SIZE}`;
  let last = '';
  for (;;) {
    const page = (await database.connection.all(sql, [last])) as [string, string][];
    const unlisted = page.filter(([id]) => !listed.has(id));
    if (unlisted.length > 0) yield unlisted;
    if (page.length < PAGE_SIZE) return;
    last = page.at(-1)?.[0] ?? '';
  }
}
