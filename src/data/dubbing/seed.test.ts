/*
 * Runs the seeding of dubbed talks against a test database and checks what ends up in it.
 * `beforeEach` opens a database and clears the shared `console.log` spy, so call counts start at
 * zero in each test. The log line with its counters shows which branch the seed took, and the
 * query functions show the stored result. Three tests walk through first, repeated, invalidated
 * and fruitless seeding; the last one pins the version string.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { LiveStoreDatabase } from '@/data/database/schema';
import { getStorageValue } from '@/data/database/storage';
import { openTestDatabase } from '@/data/database/testDatabase';
import { findAllVideos, findVideoVocariData, findVocariVideos } from '@/data/queries/videos';
import { MAIN_LANGUAGE_ORDER } from './languages';
import { deriveSubtitlesMetadataUrl } from './playerData';
import { invalidateVocariSeed, seedVersion, seedVocariTestData } from './seed';
import { VOCARI_SEED_TALKS, type VocariSeedTalk } from './seedTalks';

let database: LiveStoreDatabase;
const log = vi.spyOn(console, 'log').mockImplementation(() => {});

beforeEach(async () => {
  database = await openTestDatabase();
  log.mockClear();
});

test('an empty catalogue gets all shipped talks, each in the twelve main languages, and only once', async () => {
  await seedVocariTestData(database);
  expect(log).toHaveBeenCalledWith('[vocariSeed] created=29 updated_sync=0 updated_cache=0 total=29');
  expect(await findVocariVideos(database, 50)).toHaveLength(29);
  for (const { id, url, subtitlesMetadataUrl } of await findAllVideos(database)) {
    const { dubbedStreams } = await findVideoVocariData(database, id);
    // Both sides are sorted, the constant as a copy because `sort` works in place and other code
    // shares that array.
    expect(Object.keys(dubbedStreams ?? {}).sort()).toEqual([...MAIN_LANGUAGE_ORDER].sort());
    expect(subtitlesMetadataUrl).toBe(deriveSubtitlesMetadataUrl(url));
  }
  // The stored version now matches, so this call returns before it logs and the count stays at
  // one.
  await seedVocariTestData(database);
  expect(log).toHaveBeenCalledTimes(1);
});

test('the first seed overwrites, a later one fills only what is missing', async () => {
  const { videosFromSync, videosFromCache } = database.tables;
  await seedVocariTestData(database);
  const [first, second] = await findAllVideos(database);
  if (!first || !second) throw new Error('no talks');
  await database.update(videosFromCache).set({ dubbedStreams: null, hasDubbedStreams: false });
  await database.insert(videosFromSync).values([
    { ...first, dubbedStreams: '{"fr":"https://newer"}', subtitlesMetadataUrl: null },
    { ...second, id: 'other' },
  ]);
  await invalidateVocariSeed(database);
  await seedVocariTestData(database);
  // One talk has a synced row and the other 28 are found in the cache: 1 + 28 = 29. The row
  // `other` is no talk of the list and counts nowhere.
  expect(log).toHaveBeenLastCalledWith('[vocariSeed] created=0 updated_sync=1 updated_cache=28 total=29');
  expect(await findVideoVocariData(database, first.id)).toMatchObject({
    dubbedStreams: { fr: 'https://newer' },
    subtitlesMetadataUrl: first.subtitlesMetadataUrl,
  });
  // Without the version row the seed counts as a first one again and overwrites the single `fr`
  // stream.
  await database.delete(database.tables.storage);
  await seedVocariTestData(database);
  expect((await findVideoVocariData(database, first.id)).dubbedStreams).toHaveProperty('tr');
});

test('a list without a usable stream is tried again at every start', async () => {
  const [talk] = VOCARI_SEED_TALKS;
  const useless = [{ ...talk, playerData: { mediaProjectVersionIdentifier: '' } }] as VocariSeedTalk[];
  await seedVocariTestData(database, useless);
  // With nothing usable the seed returns before it writes its version.
  expect(await getStorageValue(database, 'vocari_seed_version')).toBeNull();
});

test('the version is the FNV-1a hash of ids and player data', () => {
  // The JSON text is [["a",{}]], 10 units long.
  expect(seedVersion([{ id: 'a', playerData: {} }] as unknown as VocariSeedTalk[])).toBe('1:10:49ca5642');
});
