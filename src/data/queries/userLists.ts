import { asc, eq } from 'drizzle-orm';
import { type LiveStoreDatabase, userLists, userListVideos } from '../database/schema';
import { findVideosByIds, type VideoRecord } from './videos';

export type UserListRecord = typeof userLists.$inferSelect;

export const USER_RECOMMENDATIONS_LIST_ID = 'user_recommendation_videos';

/** The ids of a list's talks. */
export async function getUserListVideos(database: LiveStoreDatabase, listId: string): Promise<string[]> {
  const rows = await database
    .select({ videoId: userListVideos.videoId })
    .from(userListVideos)
    .where(eq(userListVideos.listId, listId))
    .orderBy(asc(userListVideos.index));
  return rows.map(({ videoId }) => videoId);
}

export async function getUserListVideosData(database: LiveStoreDatabase, listId: string): Promise<VideoRecord[]> {
  return findVideosByIds(database, await getUserListVideos(database, listId));
}

/** Puts these talks in the place of the list's old ones, all or nothing. */
export async function replaceUserList(
  database: LiveStoreDatabase,
  listId: string,
  title: string,
  type: string,
  videoIds: readonly string[],
): Promise<void> {
  const now = Date.now();
  const rows = [...new Set(videoIds)].map((videoId, index) => ({
    id: `${listId}_${videoId}`,
    listId,
    videoId,
    index,
    createdAt: now,
    updatedAt: now,
  }));
  const emptied = database.delete(userListVideos).where(eq(userListVideos.listId, listId));
  const named = database
    .insert(userLists)
    .values({ id: listId, title, type, createdAt: now, updatedAt: now })
    .onConflictDoUpdate({ target: userLists.id, set: { title, type, updatedAt: now } });
  await database.batch(
    rows.length > 0 ? [emptied, named, database.insert(userListVideos).values(rows)] : [emptied, named],
  );
}

export function updateUserRecommendations(database: LiveStoreDatabase, videoIds: readonly string[]): Promise<void> {
  return replaceUserList(database, USER_RECOMMENDATIONS_LIST_ID, 'User Recommendations', 'videos', videoIds);
}
