import { beforeEach, expect, test } from 'vitest';
import type { LiveStoreDatabase } from '../database/schema';
import { openTestDatabase, talk } from '../database/testDatabase';
import {
  createOrUpdateVideoViewCount,
  findAllVideos,
  findMissingTranslationVideoIds,
  findVideoById,
  findVideoIdsWithFilters,
  findVideosByIds,
  findVideosBySlugs,
  findVideosWithFilters,
  findVideoVocariData,
  findVocariVideos,
  getRelatedVideos,
  getVideoTopics,
  getVideoTranslation,
  getVideoViewCount,
  surpriseMeVideo,
  toPublishedMs,
  upsertVideoTranslations,
  type VideoRecord,
} from './videos';

let database: LiveStoreDatabase;

const synced = (...talks: VideoRecord[]) => database.insert(database.tables.videosFromSync).values(talks);
const cached = (...talks: VideoRecord[]) => database.insert(database.tables.videosFromCache).values(talks);
const idsOf = (talks: readonly { id: string }[]) => talks.map(({ id }) => id);
const link = (videoId: string, otherId: string, index = 0) => ({
  id: `${videoId}_${otherId}`,
  videoId,
  index,
  createdAt: 1,
  updatedAt: 1,
});

beforeEach(async () => {
  database = await openTestDatabase();
});

test('a talk stored twice is read as the sync delivered it, by every road', async () => {
  const full = talk('7', { title: 'synced', dubbedStreams: '{}', hasDubbedStreams: true, subtitlesMetadataUrl: 'x' });
  await synced(full, talk('9'));
  await cached(talk('8'), talk('7', { title: 'cached' }));
  expect(await findVideoById(database, 7)).toEqual(full);
  expect(await findVideoById(database, '8')).toEqual(talk('8'));
  expect(await findVideoById(database, '404')).toBeNull();
  expect(await findVideosByIds(database, [7, '404', '8', '7'])).toEqual([full, talk('8'), full]);
  expect(await findVideosBySlugs(database, ['slug_8', 'none', 'slug_7'])).toEqual([talk('8'), full]);
  expect(await findAllVideos(database)).toEqual([talk('8'), full, talk('9')]);
  expect(await surpriseMeVideo(database)).not.toBeNull();
});

test('an empty database answers with empty lists and nulls', async () => {
  expect(await findVideosByIds(database, [])).toEqual([]);
  expect(await findVideosWithFilters(database, { topicTags: ['1'], durationFilters: ['1-2'] })).toEqual([]);
  expect(await surpriseMeVideo(database)).toBeNull();
  expect(await findVocariVideos(database)).toEqual([]);
  expect(await getVideoViewCount(database, '1')).toBeNull();
});

test('the archive is filtered by topic, subtitles and length, and sorted', async () => {
  const { videoTopicTagsFromSync, videoTopicTagsFromCache, videoLanguages } = database.tables;
  await synced(
    talk('1', { duration: 180, publishedTimestamp: 10 }),
    talk('2', { duration: 360, publishedTimestamp: 30 }),
    talk('3', { duration: 1081, publishedTimestamp: 20 }),
  );
  await cached(talk('4', { duration: 100, publishedTimestamp: 20 }));
  await database
    .insert(videoTopicTagsFromSync)
    .values([1, 3].map((id) => ({ ...link(`${id}`, 'a'), topicTagId: 'a' })));
  await database.insert(videoTopicTagsFromCache).values([{ ...link('4', 'b'), topicTagId: 'b' }]);
  await database.insert(videoLanguages).values([{ ...link('3', 'fr'), languageId: 'fr' }]);
  const cases = [
    [{}, ['2', '4', '3', '1']],
    [{ sortOrder: 'oldest' }, ['1', '4', '3', '2']],
    [{ topicTags: ['a', 'b'] }, ['4', '3', '1']],
    [{ topicTags: ['a', 'b'], languageId: 'fr' }, ['3']],
    [{ topicTags: ['b'], languageId: 'fr' }, ['2', '4', '3', '1']], // no talk has both: the whole catalogue
    [{ topicTags: ['nobody'], durationFilters: ['180-360'] }, ['2', '1']],
    [{ durationFilters: ['0-100', '1081'] }, ['4', '3']],
    [{ durationFilters: ['long'] }, []],
  ] as const;
  for (const [filters, expected] of cases) {
    expect(idsOf(await findVideosWithFilters(database, filters)), JSON.stringify(filters)).toEqual(expected);
    expect(await findVideoIdsWithFilters(database, filters)).toEqual(expected);
  }
});

test('related talks and topics of both sources are merged without repeats, synced ones first', async () => {
  const related = (from: number, to: number) =>
    Array.from({ length: to - from }, (_, place) => ({
      ...link('1', `${from + place}`, to - place),
      relatedVideoId: `${from + place}`,
    }));
  await database.insert(database.tables.relatedVideosFromSync).values(related(100, 125));
  await database.insert(database.tables.relatedVideosFromCache).values(related(120, 130));
  const ids = await getRelatedVideos(database, '1');
  expect(ids.slice(0, 2)).toEqual(['124', '123']);
  expect(ids.slice(25)).toEqual(['129', '128', '127', '126', '125']);
  expect(await getRelatedVideos(database, '1', 3)).toEqual(['124', '123', '122']);
  await database.insert(database.tables.videoTopicTagsFromCache).values({ ...link('1', 'x'), topicTagId: 'x' });
  expect(await getVideoTopics(database, '1')).toEqual(['x']);
});

test('translations and view counts keep their first time of writing', async () => {
  await upsertVideoTranslations(database, [{ videoId: '1', languageId: 'fr', title: 'Un' }]);
  const first = await getVideoTranslation(database, '1', 'fr');
  await database.update(database.tables.videoTranslations).set({ createdAt: 5 });
  await upsertVideoTranslations(database, [{ videoId: '1', languageId: 'fr', description: 'Deux' }]);
  expect(first).toMatchObject({ id: '1-fr', title: 'Un', description: null, speakerName: null });
  expect(await getVideoTranslation(database, '1', 'fr')).toMatchObject({
    title: null,
    description: 'Deux',
    createdAt: 5,
  });
  expect(await findMissingTranslationVideoIds(database, ['2', '1', '2'], 'fr')).toEqual(['2', '2']);

  await createOrUpdateVideoViewCount(database, '1', 10);
  expect(await createOrUpdateVideoViewCount(database, '1', 11)).toMatchObject({ id: '1', viewCount: 11 });
  expect(await getVideoViewCount(database, '1')).toBe(11);
});

test('dubbed talks are those with a stream besides English; the row that knows of dubs is asked', async () => {
  const dubbed = (streams: string) => ({ hasDubbedStreams: true, dubbedStreams: streams });
  await synced(
    talk('1', dubbed('{"pt-BR":"https://pt"}')),
    talk('2', dubbed('{"EN":"https://en"}')),
    talk('3', dubbed('no json')),
    talk('4', dubbed('["https://x"]')),
    talk('5'),
  );
  await cached(talk('2', dubbed('{"fr":"https://fr"}')), talk('5', dubbed('{"fr":"https://fr"}')), talk('6'));
  expect(idsOf(await findVocariVideos(database)).sort()).toEqual(['1', '5']);
  expect(await findVocariVideos(database, 1)).toHaveLength(1);
  expect(await findVideoVocariData(database, 1)).toEqual({
    dubbedStreams: { pt: 'https://pt', en: 'https://media.vyk.example/1/manifest.m3u8' },
    subtitlesMetadataUrl: null,
    hasDubbedStreams: true,
  });
  const facts = await Promise.all(['2', '3', '5', '6', '404'].map((id) => findVideoVocariData(database, id)));
  expect(facts.map((fact) => [fact.hasDubbedStreams, fact.dubbedStreams && Object.keys(fact.dubbedStreams)])).toEqual([
    [false, ['en']],
    [false, null],
    [true, ['fr', 'en']],
    [false, null],
    [false, null],
  ]);
});

test('times of publication arrive in three forms', () => {
  expect([1_700_000_000, 1_700_000_000_000, '2026-01-02T00:00:00Z', 'soon', null].map(toPublishedMs)).toEqual([
    1_700_000_000_000,
    1_700_000_000_000,
    Date.UTC(2026, 0, 2),
    0,
    0,
  ]);
});
