/** For tests: talks in a content database of their own. */
import { openTestDatabase, talk } from '@/data/database/testDatabase';
import type { VideoRecord } from '@/data/queries/videos';

export const testTalk = (id: string, fields: Partial<VideoRecord> = {}): VideoRecord =>
  talk(id, { slug: `talk_${id}`, title: `Talk ${id}`, ...fields });

/** The talks, each followed by those after it. */
export async function openTalks(...talks: readonly VideoRecord[]) {
  const database = await openTestDatabase();
  const { videosFromSync, relatedVideosFromSync } = database.tables;
  await database.insert(videosFromSync).values([...talks]);
  const links = talks.flatMap(({ id }, first) =>
    talks.slice(first + 1).map((next, index) => ({
      id: `${id}_${next.id}`,
      videoId: id,
      relatedVideoId: next.id,
      index,
      createdAt: 1,
      updatedAt: 1,
    })),
  );
  if (links.length > 0) await database.insert(relatedVideosFromSync).values(links);
  return database;
}
