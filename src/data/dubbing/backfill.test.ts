/*
 * Runs the backfill against a real in-memory database, with a hand-made client in place of the
 * service. Each test puts talks into the synced and cached tables, lets the backfill ask and
 * write, then checks both the returned counts and the rows left behind. The database is opened
 * anew for each test, so ids can repeat between them.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { LiveStoreDatabase } from '@/data/database/schema';
import { openTestDatabase } from '@/data/database/testDatabase';
import { findVideoVocariData } from '@/data/queries/videos';
import { testTalk } from '@/player/testTalks';
import { runDubbedStreamsBackfill } from './backfill';

let database: LiveStoreDatabase;

beforeEach(async () => {
  database = await openTestDatabase();
});

/**
 * Without a `nativeLanguage`, the single address in `hls.stream` is kept as English beside the
 * French dub.
 */
const french = {
  dubbedVideoStreams: { fr: 'https://media/fr.m3u8' },
  resources: { hls: { stream: 'https://media/en' } },
};
/**
 * A string goes out unchanged, so that a test can send broken JSON such as `{`; other values are
 * serialised first.
 */
const answer = (id: number, playerData: unknown = french) => ({
  id: String(id),
  slug: '',
  hasDubbedStreams: true,
  orlemPlayerData: typeof playerData === 'string' ? playerData : JSON.stringify(playerData),
});

test('a request that fails costs its own talks only', async () => {
  const { videosFromSync } = database.tables;
  await database.insert(videosFromSync).values(Array.from({ length: 120 }, (_, index) => testTalk(String(index + 1))));
  const asked: (readonly number[])[] = [];
  const query = vi.fn(async ({ variables }) => {
    asked.push(variables.videosId);
    // The request is recorded before it throws, so the failed second one still shows among the
    // sizes 50, 50, 20.
    if (asked.length === 2) throw new Error('no answer');
    return { data: { videos: { nodes: variables.videosId.map((id: number) => answer(id)) } } };
  });
  const progress: number[] = [];
  const result = await runDubbedStreamsBackfill(database, { query } as never, ({ processedBatches }) =>
    progress.push(processedBatches),
  );
  expect(asked.map((ids) => ids.length)).toEqual([50, 50, 20]);
  expect(progress).toEqual([1, 2, 3]);
  // 120 talks less the 50 of the failed request leave 70. Batches are numbered from 1 in the error
  // text.
  expect(result).toMatchObject({ totalIds: 120, updated: 70, withDubbed: 70, errors: ['batch 2 failed: no answer'] });
  const hasDubs = async (id: number) => (await findVideoVocariData(database, String(id))).hasDubbedStreams;
  // Talk 51 was in the failed request and keeps its false; 1 and 101 were answered.
  expect(await Promise.all([1, 51, 101].map(hasDubs))).toEqual([true, false, true]);
});

test('streams that the service no longer has are cleared; a talk that cannot be read stays as it is', async () => {
  const { videosFromSync, videosFromCache } = database.tables;
  const dubbed = { hasDubbedStreams: true, dubbedStreams: '{"de":"https://media/de"}' };
  // Talk 1 is in both tables, 2 only synced and 3 only cached: four rows, but three ids.
  await database.insert(videosFromSync).values([1, 2].map((id) => ({ ...testTalk(String(id)), ...dubbed })));
  await database.insert(videosFromCache).values([1, 3].map((id) => ({ ...testTalk(String(id)), ...dubbed })));
  const insecure = { dubbedVideoStreams: { fr: 'http://media/fr.m3u8' } };
  // Talk 1 has only an http address and is cleared, 2 is broken JSON, null is skipped, 3 gets
  // French, and 4 is not on the device. So four are processed, 1 and 3 are updated, and 3 and 4
  // count as dubbed.
  const nodes = [answer(1, insecure), answer(2, '{'), null, answer(3), answer(4)];
  const query = async () => ({ data: { videos: { nodes } } });
  const result = await runDubbedStreamsBackfill(database, { query } as never);
  expect(result).toMatchObject({ totalIds: 3, processed: 4, updated: 2, withDubbed: 2 });
  expect(result.errors).toEqual(['parse failed for video 2']);
  const streamsIn = async (table: typeof videosFromSync | typeof videosFromCache) =>
    (await database.select({ streams: table.dubbedStreams }).from(table).orderBy(table.id)).map(
      ({ streams }) => streams,
    );
  expect(await streamsIn(videosFromSync)).toEqual([null, dubbed.dubbedStreams]);
  // A talk in both tables is written where it is read.
  expect(await streamsIn(videosFromCache)).toEqual([dubbed.dubbedStreams, expect.stringContaining('"fr"')]);
});
