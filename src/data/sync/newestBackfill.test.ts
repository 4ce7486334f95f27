import { beforeEach, expect, test, vi } from 'vitest';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import type { LiveStoreDatabase } from '../database/schema';
import { openTestDatabase } from '../database/testDatabase';
import { findVideoById } from '../queries/videos';
import { client } from '../services/graphql';
import { backfillNewestVideos } from './newestBackfill';

const talk = (id: number, fields: object = {}) => ({
  id: String(id),
  slug: `talk_${id}`,
  hlsUrl: `https://media/project_masters/${id}/manifest.m3u8`,
  publishedAt: '2026-05-01T00:00:00Z',
  type: { name: 'Quenda Original' },
  ...fields,
});
const query = vi.spyOn(client, 'query');
const page = (endCursor: string | null, ...nodes: unknown[]) =>
  query.mockResolvedValueOnce({
    data: { videos: { nodes, pageInfo: { hasNextPage: endCursor, endCursor } } },
  } as never);

let database: LiveStoreDatabase;
beforeEach(async () => {
  database = await openTestDatabase();
  query.mockReset();
  for (const method of ['log', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {});
  useRuntimeStore.setState({ isConnected: true });
});

test('talks of the series are stored with what belongs to them, and only a new one counts as news', async () => {
  const { languages, videoLanguages, videoSpeakersFromCache } = database.tables;
  const language = { index: 0, name: '', endonym: '', createdAt: 1, updatedAt: 1 };
  await database.insert(languages).values(['fr', 'de'].map((code) => ({ ...language, id: `id-${code}`, code })));
  const original = talk(12, {
    primaryImageSet: [
      { url: 'square', aspectRatioName: '1x1' },
      { url: 'wide', aspectRatioName: '16x9' },
    ],
    speakers: { nodes: [null, { firstname: 'No id' }, { id: 5, firstname: 'Ada', lastname: null }] },
    publishedSubtitleLanguages: {
      nodes: ['FR', 'xx', null, 'de'].map((internalLanguageCode) => ({ internalLanguageCode })),
    },
  });
  page('next', original, null, talk(13, { type: { name: 'VYK Talk' } }));
  page('more', original, talk(14, { hlsUrl: null }), talk(15, { hlsUrl: 'https://plain' }));
  expect(await backfillNewestVideos(database)).toBe(true);
  expect(query.mock.calls.map(([{ variables }]) => variables?.after)).toEqual([undefined, 'next']);

  expect(await findVideoById(database, 12)).toMatchObject({
    imageUrl: 'wide',
    mediaSlug: 'ostrel-pm12',
    mediaType: 'hls',
  });
  expect(await findVideoById(database, 15)).toMatchObject({
    mediaSlug: 'talk_15',
    publishedTimestamp: 1_777_593_600_000,
  });
  expect([await findVideoById(database, 13), await findVideoById(database, 14)]).toEqual([null, null]);
  expect(await database.select().from(videoSpeakersFromCache)).toMatchObject([{ id: '12_5', index: 1 }]);
  expect(await database.select().from(videoLanguages)).toMatchObject([
    { id: '12_id-fr', index: 0 },
    { id: '12_id-de', index: 1 },
  ]);

  page(null, original);
  expect(await backfillNewestVideos(database)).toBe(false);
});

test('without a connection nobody is asked, and a failure is no news', async () => {
  const report = vi.spyOn(ErrorTracker, 'logError').mockReturnValue();
  useRuntimeStore.setState({ isConnected: undefined });
  expect(await backfillNewestVideos(database)).toBe(false);
  expect(query).not.toHaveBeenCalled();
  useRuntimeStore.setState({ isConnected: true });
  query.mockResolvedValueOnce({ data: null, errors: [{ message: 'broken' }] } as never);
  expect(await backfillNewestVideos(database)).toBe(false);
  expect(report).toHaveBeenCalledWith('newestVideosBackfill', new Error('broken'));
});

test('a failure is made up for; an answer with errors brings what is sound in it, and is not asked for again', async () => {
  vi.spyOn(ErrorTracker, 'logError').mockReturnValue();
  const makeUp = () => backfillNewestVideos(database, { ifMissed: true });
  query.mockRejectedValueOnce(new Error('no network'));
  await backfillNewestVideos(database);
  const nodes = [talk(12, { title: 'Tides' }), talk(13, { title: null })];
  query.mockResolvedValueOnce({ data: { videos: { nodes } }, errors: [{ message: 'no title' }] } as never);
  expect(await makeUp()).toBe(true);
  expect([await findVideoById(database, 12), await findVideoById(database, 13)]).toMatchObject([
    { title: 'Tides' },
    null,
  ]);
  expect(await makeUp()).toBe(false);
  expect(query).toHaveBeenCalledTimes(2);
});
