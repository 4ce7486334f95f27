import { FETCHED, fetchedTalkKey, isNotFetchedTalk } from '../database/fetchedTalks';
import { type LiveStoreDatabase, ModelTableName, videosFromSync } from '../database/schema';
import { setStorageValue } from '../database/storage';
import { fetchTalks } from '../queries/fetchTalks';
import { findVideosByIds } from '../queries/videos';
import { deleteIds } from './apply';
import { listedIds, type SyncPayload } from './changeSet';
import { logSyncError } from './syncLog';

const KINDS: readonly string[] = [
  ModelTableName.Ribbon,
  ModelTableName.RibbonVideo,
  ModelTableName.Podcast,
  ModelTableName.PodcastEpisode,
  ModelTableName.Playlist,
  ModelTableName.Topic,
];
const LINKS_OF_TALKS: readonly string[] = [
  ModelTableName.VideoSpeakerFromSync,
  ModelTableName.VideoTopicTagFromSync,
  ModelTableName.RelatedVideoFromSync,
  ModelTableName.VideoLanguage,
];
/** What a full file can take away besides talks. */
export const REMOVABLE_KINDS = [...KINDS, ...LINKS_OF_TALKS, ModelTableName.TopicTag];

/** Rows that are read at once: few enough for the interface to have its turn. */
const PAGE_SIZE = 5000;

/** Whoever pulls for news waits as long; what is left then is asked for by the lists that show it. */
const ASKING_MS = 10_000;

let readOwnTalkIds: () => Promise<readonly string[]> = async () => [];

/** The talks that somebody has saved, begun or downloaded: their cards would be missed. */
export function setOwnTalks(read: typeof readOwnTalkIds): void {
  readOwnTalkIds = read;
}

/**
 * What a full file no longer lists has left the catalogue while nobody kept a diff for this app. A kind of which the
 * file lists nothing stays, and so do talks that came another way, with all that belongs to them. `mayGo` leaves out rows
 * that the file may lack by mistake.
 */
export async function removeUnlisted(
  database: LiveStoreDatabase,
  { changes }: SyncPayload,
  mayGo: (table: string, id: string) => boolean = () => true,
): Promise<void> {
  const remove = (name: string, ids: readonly string[]) =>
    deleteIds(database, name, ids, (error) => logSyncError(`Remove what ${name} no longer has`, error));

  async function* unlisted(name: string, column?: string) {
    for await (const rows of unlistedRows(database, name, await listedIds(changes, name), column)) {
      yield rows.filter(([id]) => mayGo(name, id));
    }
  }

  const talks = await listedIds(changes, ModelTableName.VideoFromSync);
  const stored = await database
    .select({ id: videosFromSync.id })
    .from(videosFromSync)
    .where(isNotFetchedTalk(videosFromSync.id));
  const isMissing = (id: string) => talks.size > 0 && !talks.has(id) && mayGo(ModelTableName.VideoFromSync, id);
  const missing = stored.flatMap(({ id }) => (isMissing(id) ? id : []));
  const gone = await withoutOwnTalks(database, missing);
  await remove(ModelTableName.VideoFromSync, [...gone]);

  for (const name of KINDS) {
    for await (const rows of unlisted(name)) {
      await remove(
        name,
        rows.map(([id]) => id),
      );
    }
  }
  for (const name of LINKS_OF_TALKS) {
    for await (const rows of unlisted(name, 'video_id')) {
      // Asked after the links were read: a talk that is fetched in the meantime comes together with its own.
      const others = new Set(rows.flatMap(([, talkId]) => (talks.has(talkId) || gone.has(talkId) ? [] : talkId)));
      const kept = new Set((await findVideosByIds(database, [...others])).map(({ id }) => id));
      await remove(
        name,
        rows.flatMap(([id, talkId]) => (kept.has(talkId) ? [] : id)),
      );
    }
  }
  for await (const rows of unlisted(ModelTableName.TopicTag)) {
    const used = new Set((await database.connection.all(USED_TAGS)).flat());
    await remove(
      ModelTableName.TopicTag,
      rows.flatMap(([id]) => (used.has(id) ? [] : id)),
    );
  }
}

/** Tags that a talk still has. */
const USED_TAGS = [ModelTableName.VideoTopicTagFromSync, ModelTableName.VideoTopicTagFromCache]
  .map((links) => `SELECT topic_tag_id FROM ${links}`)
  .join(' UNION ');

/**
 * An earlier release kept no note of the talks that it fetched by itself, so one of somebody's own is asked for anew. It
 * goes only where the service says that there is none.
 */
async function withoutOwnTalks(database: LiveStoreDatabase, unlisted: readonly string[]): Promise<ReadonlySet<string>> {
  const gone = new Set(unlisted);
  if (gone.size === 0) return gone;
  const own = [...new Set(await readOwnTalkIds())].filter((id) => gone.has(id));
  const answers = await fetchTalks(database, own, { forMs: ASKING_MS });
  for (const id of own) {
    if (answers.get(id) === null) continue;
    gone.delete(id);
    // Whoever wants one without an answer asks again.
    if (!answers.has(id)) await setStorageValue(database, fetchedTalkKey(id), FETCHED.partly);
  }
  return gone;
}

/** The rows of a kind that a full file could take away. */
export async function countStored(database: LiveStoreDatabase, name: string): Promise<number> {
  const ofCatalogue = LINKS_OF_TALKS.includes(name) ? ` WHERE video_id IN (SELECT id FROM videos_from_sync)` : '';
  const [row] = await database.connection.all(`SELECT count(*) FROM "${name}"${ofCatalogue}`);
  return Number(row?.[0]);
}

/** The stored rows of a kind that the file lacks, page by page: their ids, and a second column if wanted. */
export async function* unlistedRows(
  database: LiveStoreDatabase,
  name: string,
  listed: ReadonlySet<string>,
  column = 'id',
): AsyncGenerator<readonly [id: string, value: string][]> {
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
