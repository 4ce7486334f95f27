import { expect, test } from 'vitest';
import { mapDubbedSyncFields, mapRecord } from './mapRecord';

test('a row gets a default for all that the app relies on', () => {
  expect(
    mapRecord({ id: '7', title: 'A', _status: 'created', _changed: '', duration: null }, 'videos_from_sync', 5),
  ).toEqual({
    id: '7',
    videoId: '7',
    title: 'A',
    duration: 0,
    startTime: 0,
    filmedTimestamp: 0,
    publishedTimestamp: 0,
    context: '',
    description: '',
    imageUrl: '',
    mediaSlug: '',
    mediaType: '',
    slug: '',
    speakerName: '',
    url: '',
    youtubeIdentifier: '',
    createdAt: 5,
    updatedAt: 5,
  });
  expect(mapRecord({ id: '1', name: 'French' }, 'languages', 5)).toMatchObject({
    endonym: 'French',
    code: '',
    index: 0,
  });
  expect(mapRecord({ id: '1' }, 'podcasts', 5)).toMatchObject({ imageUrl16x9: null });
  expect(mapRecord({ id: '1', image_url_16x9: 'a', videoId: '2' }, 'podcasts', 5)).toMatchObject({
    imageUrl16x9: 'a',
    videoId: '2',
  });
  expect(mapRecord({ id: '1', updated_at: 3 }, 'video_translations', 5)).toEqual({
    id: '1',
    videoId: '',
    languageId: '',
    createdAt: 5,
    updatedAt: 3,
  });
});

test('texts that no real talk has are cut, addresses are not', () => {
  const long = 'x'.repeat(100_000);
  const talk = mapRecord(
    { id: '1', title: `${'x'.repeat(999)}😀${long}`, description: long, url: long },
    'videos_from_sync',
    5,
  );
  expect([talk.title, String(talk.description).length, talk.url]).toEqual(['x'.repeat(999), 20_000, long]);
});

test.each([
  [1_700_000_000_000, 1_700_000_000_000],
  ['1700000000000', 1_700_000_000_000],
  [-1_600_000_000_000, -1_600_000_000_000], // an old film
  ['soon', 0],
  [1_700_000_000_000_000_000, 0],
  [true, 0],
  [{ ms: 5 }, 0],
])('a talk from %j', (time, kept) => {
  const row = { id: '1', published_timestamp: time, filmedTimestamp: time, duration: time, updated_at: time };
  expect(mapRecord(row, 'videos_from_sync', 5)).toMatchObject({
    publishedTimestamp: kept,
    filmedTimestamp: kept,
    updatedAt: kept || 5,
  });
});

test.each([
  [{}, {}],
  [{ has_dubbed_media: 1 }, { hasDubbedStreams: true }],
  [{ has_dubbed_streams: false, has_dubbed_media: true }, { hasDubbedStreams: false }],
  [
    { dubbed_streams: { 'pt-br': 'https://b' }, url: 'https://a', subtitlesMetadataUrl: 'm' },
    { dubbedStreams: '{"pt":"https://b","en":"https://a"}', subtitlesMetadataUrl: 'm' },
  ],
  [{ dubbed_video_streams: '{"EN":"https://b"}', url: 'https://a' }, { dubbedStreams: '{"en":"https://b"}' }],
  [{ dubbedStreams: { fr: 'b' }, url: 'http://a' }, { dubbedStreams: '{"fr":"b"}' }],
  [{ dubbed_streams: {}, url: 'https://a' }, { dubbedStreams: '{}' }],
  [{ dubbed_streams: 'none' }, { dubbedStreams: 'none' }],
])('dubbed audio in %j', (row, fields) => {
  expect(mapDubbedSyncFields(row)).toEqual(fields);
  const record = mapRecord({ id: '1', ...row }, 'videos_from_cache', 5);
  expect(record).toMatchObject(fields);
  expect(record).not.toHaveProperty('dubbedVideoStreams');
});
