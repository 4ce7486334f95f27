/*
 * Feeds made-up GraphQL answers to `fetchAndPersistVideoFromApi` and looks at what ends up in a
 * fresh test database. Answers are queued with `answer` and used up in order, one for each query,
 * so their number has to match the queries that a call makes.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { LiveStoreDatabase } from '../database/schema';
import { openTestDatabase } from '../database/testDatabase';
import { client } from '../services/graphql';
import { fetchAndPersistVideoFromApi } from './fetchAndPersistVideo';
import { findVideoById, getVideoSpeakers, getVideoTopics } from './videos';

/**
 * Awkward on purpose: a duration that is no number, a name far too long, an empty speaker node and
 * a speaker without an id. `publishedAt` is in seconds and is stored in milliseconds.
 */
const video = {
  id: 7,
  title: 'A talk',
  slug: 'a_talk',
  publishedAt: 1_600_000_000,
  duration: 'long',
  hlsUrl: 'https://a/manifest.m3u8',
  presenterDisplayName: 'x'.repeat(100_000),
  speakers: { nodes: [null, { firstname: 'No', lastname: 'Id' }, { id: 'b', firstname: 'Ada' }] },
  learningProductTopic: { id: 't', name: 'new name' },
};
const query = vi.spyOn(client, 'query');
const answer = (data: unknown, errors?: readonly string[]) =>
  query.mockResolvedValueOnce({ data: { video: data }, errors: errors?.map((message) => ({ message })) } as never);

let database: LiveStoreDatabase;
beforeEach(async () => {
  database = await openTestDatabase();
  query.mockReset();
});

test('a talk that is there in its own language only is stored with its speakers and topic', async () => {
  const { topicTags, videoSpeakersFromSync } = database.tables;
  // The tag exists already: its name is to change, while index and creation time stay.
  await database.insert(topicTags).values({ id: 't', index: 7, name: 'old', createdAt: 1, updatedAt: 1 });
  // No talk in English, so a second query without a language follows.
  answer(null);
  answer(video);
  const stored = await fetchAndPersistVideoFromApi(database, 'a_talk', 'slug');
  expect(query.mock.calls.map(([options]) => options.variables)).toEqual([
    { slug: 'a_talk', language: 'en' },
    { slug: 'a_talk' },
  ]);
  expect(stored).toMatchObject({ id: '7', videoId: '7', publishedTimestamp: 1_600_000_000_000, duration: 0 });
  expect(stored?.speakerName).toHaveLength(1000); // what nobody could draw is cut
  expect(await findVideoById(database, 7)).toEqual(stored);
  expect(await getVideoSpeakers(database, '7')).toEqual(['b']);
  // Ada is third in the answer but gets index 1: the empty node is dropped before counting, the
  // speaker without an id only after.
  expect(await database.select({ index: videoSpeakersFromSync.index }).from(videoSpeakersFromSync)).toEqual([
    { index: 1 },
  ]);
  expect(await getVideoTopics(database, '7')).toEqual(['t']);
  expect(await database.select().from(topicTags)).toMatchObject([{ index: 7, name: 'new name', createdAt: 1 }]);
});

test('what is stored of dubbed audio stays', async () => {
  answer(video);
  await fetchAndPersistVideoFromApi(database, 7);
  // The answer has none of these, so storing the talk again must not clear them, though it does
  // replace the title.
  const dubbed = { dubbedStreams: '{"fr":"a"}', hasDubbedStreams: true, subtitlesMetadataUrl: 'm' };
  await database.update(database.tables.videosFromSync).set({ ...dubbed, title: 'old' });
  answer(video);
  expect(await fetchAndPersistVideoFromApi(database, 7)).toMatchObject({ ...dubbed, title: 'A talk' });
});

test('errors count only where there is no whole talk', async () => {
  answer(null, ['one', 'two']);
  await expect(fetchAndPersistVideoFromApi(database, 7)).rejects.toThrow('VideoDeeplinkData returned errors: one; two');
  // Errors without a talk end the call at once, with no second query.
  expect(query).toHaveBeenCalledTimes(1);
  answer(null);
  answer(null);
  expect(await fetchAndPersistVideoFromApi(database, 7)).toBeNull();
  // Without a title or a stream address a talk isn't whole: the errors are thrown and nothing is
  // stored.
  for (const missing of [{ title: null }, { hlsUrl: null }]) {
    answer({ ...video, ...missing }, ['half of it']);
    await expect(fetchAndPersistVideoFromApi(database, 7)).rejects.toThrow('half of it');
    expect(await findVideoById(database, 7)).toBeNull();
  }
  // A whole talk is stored even though errors came with it.
  answer(video, ['no speakers']);
  expect(await fetchAndPersistVideoFromApi(database, 7)).toMatchObject({ id: '7' });
});
