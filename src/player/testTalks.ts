/** For tests: talks in a content database of their own. */
import { openTestDatabase } from '@/data/database/testDatabase';
import type { VideoRecord } from '@/data/queries/videos';

export function testTalk(id: string, fields: Partial<VideoRecord> = {}): VideoRecord {
  return {
    id,
    videoId: id,
    slug: `talk_${id}`,
    title: `Talk ${id}`,
    description: '',
    context: '',
    speakerName: 'Ines Marrow',
    duration: 600,
    filmedTimestamp: 0,
    publishedTimestamp: 0,
    imageUrl: '',
    url: `https://media.vyk.example/${id}/manifest.m3u8`,
    mediaType: 'hls',
    mediaSlug: '',
    startTime: 0,
    youtubeIdentifier: '',
    dubbedStreams: null,
    hasDubbedStreams: false,
    subtitlesMetadataUrl: null,
    createdAt: 1,
    updatedAt: 1,
    ...fields,
  };
}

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
