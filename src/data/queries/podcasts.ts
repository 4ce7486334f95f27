/*
 * Looks up shows and episodes by id, by show or by title. Lookups of a single row give null when
 * nothing fits, lists come back empty. Searches by title load just ids and titles, compare them in
 * JavaScript after evening out their spelling, and then read the full row of the match by its id.
 */
import { desc, eq, inArray } from 'drizzle-orm';
import { type LiveStoreDatabase, podcastEpisodes, podcasts } from '../database/schema';

export type PodcastRecord = typeof podcasts.$inferSelect;
export type PodcastEpisode = typeof podcastEpisodes.$inferSelect;

export function findAllPodcastsByLastPublished(database: LiveStoreDatabase): Promise<PodcastRecord[]> {
  return database.select().from(podcasts).orderBy(desc(podcasts.lastPublished));
}

export async function findPodcastById(database: LiveStoreDatabase, podcastId: string): Promise<PodcastRecord | null> {
  const rows = await database.select().from(podcasts).where(eq(podcasts.id, podcastId)).limit(1);
  return rows[0] ?? null;
}

/** A show's episodes, the latest first. */
export function findPodcastEpisodes(database: LiveStoreDatabase, podcastId: string): Promise<PodcastEpisode[]> {
  // Latest means the highest `index` here, while the search by title goes by `published`.
  return database
    .select()
    .from(podcastEpisodes)
    .where(eq(podcastEpisodes.podcastId, podcastId))
    .orderBy(desc(podcastEpisodes.index));
}

export async function findPodcastEpisodeById(
  database: LiveStoreDatabase,
  episodeId: string,
): Promise<PodcastEpisode | null> {
  const rows = await database.select().from(podcastEpisodes).where(eq(podcastEpisodes.id, episodeId)).limit(1);
  return rows[0] ?? null;
}

/** In the order of the ids; a missing episode is left out. */
export async function findPodcastEpisodesByIds(
  database: LiveStoreDatabase,
  episodeIds: readonly (string | number)[],
): Promise<PodcastEpisode[]> {
  // Ids may come as numbers but are compared as text: 42 becomes '42', both in the query and in
  // the map below.
  const ids = episodeIds.map(String);
  if (ids.length === 0) return [];
  const rows = await database.select().from(podcastEpisodes).where(inArray(podcastEpisodes.id, ids));
  // The database doesn't return rows in the order of the list, so they are put back in order
  // through this map. An id given twice yields its episode twice: for 7, 9, 7 with 9 missing, the
  // result is 7, 7.
  const episodes = new Map(rows.map((episode) => [episode.id, episode]));
  return ids.flatMap((id) => episodes.get(id) ?? []);
}

export async function getPodcastForEpisode(
  database: LiveStoreDatabase,
  episodeId: string,
): Promise<PodcastRecord | null> {
  const episode = await findPodcastEpisodeById(database, episodeId);
  // Null when the episode is missing, and also when its show is.
  return episode && findPodcastById(database, episode.podcastId);
}

/** Titles in links come through other people's hands: accents composed or not, blanks doubled or unbreakable. */
const normalizeTitle = (title: string) => title.normalize('NFC').replace(/\s+/g, ' ').trim();

/** The one show of that title; null when there is none or the title is ambiguous. */
export async function findPodcastByTitle(database: LiveStoreDatabase, title: string): Promise<PodcastRecord | null> {
  const wanted = normalizeTitle(title);
  // A title of nothing but blanks would otherwise match a show whose own title is blank.
  if (!wanted) return null;
  const shows = await database.select({ id: podcasts.id, title: podcasts.title }).from(podcasts);
  // Two shows that differ merely in blanks or composed accents count as the same title, so
  // `others` isn't empty and the answer is null. Upper and lower case still matter.
  const [match, ...others] = shows.filter((show) => normalizeTitle(show.title) === wanted);
  return match && others.length === 0 ? findPodcastById(database, match.id) : null;
}

export async function findLatestPodcastEpisodeByTitle(
  database: LiveStoreDatabase,
  podcastId: string,
  title: string,
): Promise<PodcastEpisode | null> {
  const wanted = normalizeTitle(title);
  if (!wanted) return null;
  const episodes = await database
    .select({ id: podcastEpisodes.id, title: podcastEpisodes.title })
    .from(podcastEpisodes)
    .where(eq(podcastEpisodes.podcastId, podcastId))
    .orderBy(desc(podcastEpisodes.published));
  // The rows come newest first, so the first match is the latest. Unlike with shows, a repeated
  // title is no obstacle: of two episodes published at 100 and 200, the one at 200 is returned.
  const match = episodes.find((episode) => normalizeTitle(episode.title) === wanted);
  return match ? findPodcastEpisodeById(database, match.id) : null;
}
