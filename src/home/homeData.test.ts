/*
 * Tests the two readers behind home: the resolver against a real test database, with a spy on its
 * connection to count queries, and the overlays against a query cache and the download store. The
 * steps of the first test build on each other, since the resolver remembers its last answer.
 */
import { QueryClient } from '@tanstack/react-query';
import { expect, it, vi } from 'vitest';
import { useDownloadStore } from '@/account/stores/downloads';
import { openTestDatabase } from '@/data/database/testDatabase';
import { applySyncChanges } from '@/data/sync/apply';
import { collectHomeOverlays, createHomeDataResolver } from './homeData';

const rows = (count: number, row: (place: number) => Readonly<Record<string, unknown>>) =>
  Array.from({ length: count }, (_, place) => row(place));

it('reads ribbons, newest talks and recommendations again only after a write', async () => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
  const database = await openTestDatabase();
  const retitle = (title: string) =>
    applySyncChanges(database, { changes: { videos: { updated: [{ id: '1', title }] } } });
  await applySyncChanges(database, {
    changes: {
      videos: { created: rows(25, (place) => ({ id: `${place}`, title: `Talk ${place}` })) },
      ribbons: {
        created: [
          { id: 'newest', index: 0 },
          { id: '60', index: 1 },
        ],
      },
      ribbon_videos: {
        created: ['newest', '60'].flatMap((ribbon_id) =>
          rows(25, (place) => ({ id: `${ribbon_id}-${place}`, index: 25 - place, ribbon_id, video_id: `${place}` })),
        ),
      },
    },
  });
  const read = database.connection.all.bind(database.connection);
  const all = vi.spyOn(database.connection, 'all');
  const resolve = createHomeDataResolver(database);
  const data = await resolve(['3', 'unknown', '1']);
  expect(data.ribbons.map(({ id }) => id)).toEqual(['newest', '60']);
  expect(data.userRecommendedVideos.map(({ id }) => id)).toEqual(['3', '1']);
  expect(data.videosFromNewest).toHaveLength(20);
  // The index falls as the place rises: talk 24 has index 1 and talk 23 index 2, so they come
  // first.
  expect(data.ribbonContents['60']?.slice(0, 2).map(({ id }) => id)).toEqual(['24', '23']);

  all.mockClear();
  expect(await resolve(['3', 'unknown', '1'])).toBe(data);
  // The one query is the count of changes; the same object comes back without the content being
  // read.
  expect(all).toHaveBeenCalledTimes(1);
  expect((await resolve(['1'])).userRecommendedVideos).toHaveLength(1);
  await retitle('Told anew');
  expect((await resolve(['1'])).userRecommendedVideos[0]?.title).toBe('Told anew');

  // What is written just after a talk was read is in what comes of it all the same.
  let isWritten = false;
  // Writes once, right after the first query that asks for talk 2. The count of changes then
  // differs from the one before the read, so the resolver reads again and finds the new title.
  all.mockImplementation(async (sql, parameters) => {
    const answer = await read(sql, parameters);
    if (!isWritten && parameters?.includes('2')) {
      // Set before the write, so that no later query starts another one and the second read finds
      // the count unchanged.
      isWritten = true;
      await retitle('Told again');
    }
    return answer;
  });
  expect((await resolve(['1', '2'])).userRecommendedVideos[0]?.title).toBe('Told again');
});

// Left out are the Arabic title, the null translation, a talk's own record, a key that doesn't
// begin with video, and download 7, which has no local picture.
it('knows the titles of the present language and the pictures on the device', () => {
  const cache = new QueryClient();
  cache.setQueryData(['video', '1', 'translation', 'fr'], { title: 'Un' });
  cache.setQueryData(['video', '2', 'translation', 'ar'], { title: 'اثنان' });
  cache.setQueryData(['video', '3', 'translation', 'fr'], null);
  cache.setQueryData(['video', '4'], { title: 'Four' });
  cache.setQueryData(['videos', 'newest'], [{ title: 'Five' }]);
  useDownloadStore.setState({ downloads: { 6: { id: '6', imageUrlLocal: 'file:///6.jpg' }, 7: { id: '7' } } });
  expect(collectHomeOverlays(cache, 'fr')).toEqual({
    translatedTitles: { 1: 'Un' },
    downloadedImages: { 6: 'file:///6.jpg' },
  });
});
