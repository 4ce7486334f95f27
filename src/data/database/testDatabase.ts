import { sqlite } from '@/platform/sqlite';
import { bindDatabase } from './bind';
import { schemaScript } from './ddl';
import type { LiveStoreDatabase, videosFromSync } from './schema';

type Talk = typeof videosFromSync.$inferSelect;

let opened = 0;

/** For tests: an empty content database of its own on the real engine, in memory. */
export async function openTestDatabase(): Promise<LiveStoreDatabase> {
  opened++;
  const connection = await sqlite.open(`test-${opened}.db`);
  await connection.exec(schemaScript());
  return bindDatabase(connection);
}

/** A whole row of a talk, the same for each id. */
export function talk(id: string, fields: Partial<Talk> = {}): Talk {
  return {
    id,
    videoId: id,
    slug: `slug_${id}`,
    title: `Talk "${id}"`,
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
    updatedAt: 2,
    ...fields,
  };
}
