/*
 * Runs search answers through the real parser and into a test database, then checks both the rows
 * that are shown and the rows that are stored. Most of it rests on one shared document that mixes
 * complete talks with damaged ones. The database getter is mocked, so a test can hand over a fresh
 * database, a broken one or none at all. Error logging is silenced but counted, which tells a
 * tolerated gap in the data from a failed write.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { getLiveStoreDatabase } from '../database/front';
import type { LiveStoreDatabase } from '../database/schema';
import { openTestDatabase, talk } from '../database/testDatabase';
import { sanitizeOrlemVideoResponseData } from './searchVideos';

// Without a factory the module is mocked automatically, so the getter gives nothing useful until
// the setup below supplies a database.
vi.mock('../database/front');
const logError = vi.spyOn(ErrorTracker, 'logError').mockReturnValue();
let database: LiveStoreDatabase;
beforeEach(async () => {
  database = await openTestDatabase();
  // Set again before each test, because the last test replaces it with null.
  vi.mocked(getLiveStoreDatabase).mockResolvedValue(database);
  // Clears the recorded calls but keeps the silent return value, so each test counts its own
  // errors from zero.
  logError.mockClear();
});

/**
 * Ids may be numbers or strings, since the parser turns both into text before it compares or
 * stores them.
 */
const to = (type: string, ...ids: (string | number)[]) => ({ data: ids.map((id) => ({ type, id })) });
/**
 * A single reference instead of a list, the other shape that a relationship can have.
 */
const hls = { data: { type: 'media', id: 'm' } };
const youtube = { data: { type: 'youtube-media', id: 'y' } };
/**
 * The address ends in the id, so an expected picture tells which size was chosen.
 */
const size = (id: string, width: number, height: number) => ({
  type: 'image-size',
  id,
  attributes: { width, height, url: `https://pictures.example/${id}` },
});

/**
 * Talk 7 is complete, with a numeric id. Talk 9 has no stream, 10 has only the YouTube one and 11
 * has no name. The null entry and the talk without an id are skipped. Talk 12 carries an overlong
 * title and dates too far off to keep.
 */
const DOCUMENT = {
  data: [
    {
      id: 7,
      attributes: {
        title: 'Tides',
        'speaker-name': 'Ada Lund',
        'published-at': '2020-02-03T04:05:06.789Z',
        'recorded-on': '2019-03-05',
      },
      relationships: {
        media: hls,
        'youtube-media': youtube,
        images: to('image', 'i'),
        speakers: to('speaker', 's'),
        'related-videos': to('video', 8, 9),
      },
    },
    {
      id: '8',
      attributes: { title: 'Reefs', 'speaker-name': null, 'published-at': null },
      relationships: { media: hls },
    },
    { id: '9', attributes: null, relationships: { 'topic-tags': to('topic-tag', 't'), media: { data: null } } },
    { id: '10', attributes: { title: 'Dunes' }, relationships: { 'youtube-media': youtube, images: { data: null } } },
    { id: '11', attributes: { title: null }, relationships: { media: hls } },
    null,
    { attributes: { title: 'Nobody knows which' }, relationships: { media: hls } },
    {
      id: '12',
      attributes: { title: 'x'.repeat(100_000), 'published-at': '+099999-01-01', 'recorded-on': '+099999-01-01' },
      relationships: { media: hls },
    },
  ],
  included: [
    { type: 'media', id: 'm', attributes: { duration: 61, identifier: 'tides', hls: { url: 'https://hls.example' } } },
    { type: 'youtube-media', id: 'y', attributes: { duration: null, identifier: 'abc', url: null } },
    { type: 'image', id: 'i', relationships: { 'image-sizes': to('image-size', 'small', 'gone', 'wide', 'high') } },
    size('small', 10, 10),
    size('wide', 100, 50),
    size('high', 50, 100),
    { type: 'speaker', id: 's', attributes: { firstname: 'Ada', lastname: null } },
    { type: 'unheard-of' },
  ],
};
/**
 * The cast lets malformed bodies through the type check; status and outcome stay good, so only the
 * body varies.
 */
const answer = (data: unknown) => sanitizeOrlemVideoResponseData({ ok: true, status: 200, data: data as object });

it('stores every talk that can be played and shows those with a name, whatever else is missing', async () => {
  // Talk 9 is absent because nothing in it can be played, and 11 because its label would be empty.
  expect(await answer(DOCUMENT)).toEqual([
    { id: '7', label: 'Ada Lund: Tides' },
    { id: '8', label: 'Reefs' },
    { id: '10', label: 'Dunes' },
    { id: '12', label: 'x'.repeat(1000) },
  ]);
  // For talk 7 the picture areas are 100, 5000 and 5000, and the missing size counts as 0. Only a
  // strictly larger area replaces the current one, so "wide" wins over "high". Its publishing time
  // loses the 789 milliseconds.
  const { videosFromCache, relatedVideosFromCache, speakersFromCache, videoTopicTagsFromCache } = database.tables;
  expect(await database.select().from(videosFromCache)).toMatchObject([
    {
      id: '7',
      url: 'https://hls.example',
      mediaSlug: 'tides',
      youtubeIdentifier: '',
      duration: 61,
      imageUrl: 'https://pictures.example/wide',
      publishedTimestamp: Date.UTC(2020, 1, 3, 4, 5, 6),
      filmedTimestamp: Date.UTC(2019, 2, 5),
    },
    { id: '8', speakerName: '', imageUrl: '', publishedTimestamp: 0, filmedTimestamp: 0 },
    { id: '10', url: '', youtubeIdentifier: 'abc', duration: 0 },
    { id: '11', title: '' },
    { id: '12', title: 'x'.repeat(1000), publishedTimestamp: 0, filmedTimestamp: 0 }, // what nobody could draw
  ]);
  const related = await database.select().from(relatedVideosFromCache);
  // The id joins talk and related talk, and the index keeps the order of the references.
  expect(related.map(({ id, index }) => `${id} ${index}`)).toEqual(['7_8 0', '7_9 1']);
  expect(await database.select().from(speakersFromCache)).toMatchObject([{ id: 's', name: 'Ada', bio: '' }]);
  // Talk 9 itself is not stored, yet its topic tag is, because links are collected before the
  // check for a stream.
  expect(await database.select().from(videoTopicTagsFromCache)).toMatchObject([{ id: '9_t', topicTagId: 't' }]);
  expect(logError).not.toHaveBeenCalled();
});

it('keeps what it knows of the dubs and the age of a talk that is found again', async () => {
  const { videosFromCache } = database.tables;
  // The same id as the first talk of the document, so storing the answer meets a conflict and
  // updates this row.
  await database.insert(videosFromCache).values(talk('7', { hasDubbedStreams: true, dubbedStreams: '{}' }));
  await answer(DOCUMENT);
  const [stored] = await database.select().from(videosFromCache);
  // The parsed talk has no dub fields and the update leaves out the creation time, so these values
  // survive while the title is replaced.
  expect(stored).toMatchObject({ title: 'Tides', hasDubbedStreams: true, dubbedStreams: '{}', createdAt: 1 });
  expect(stored?.updatedAt).toBeGreaterThan(2);
});

it('shows the talks of a device that cannot store them, and none for an answer that is none', async () => {
  // Speakers are written before talks, so the failure comes in the middle of storing; the rows to
  // show have been built by then.
  await database.connection.exec('DROP TABLE videos_from_cache');
  expect(await answer(DOCUMENT)).toHaveLength(4);
  // One catch surrounds all the writes, so the first failure ends them and is logged once.
  expect(logError).toHaveBeenCalledOnce();
  vi.mocked(getLiveStoreDatabase).mockResolvedValue(null);
  expect(await answer(DOCUMENT)).toHaveLength(4);
  // Text in place of a document has no data member and counts as an empty list. A lone 'x' is
  // wrapped in a list and then dropped for want of an id.
  for (const body of [undefined, 'busy', {}, { data: 'x', included: 5 }, { data: [null, 3], included: [null] }]) {
    expect(await answer(body)).toEqual([]);
  }
  // The document is a good one here, so it is the failed outcome alone that empties the result.
  expect(await sanitizeOrlemVideoResponseData({ ok: false, status: 500, data: DOCUMENT })).toEqual([]);
});
