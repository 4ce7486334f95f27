/*
 * Tests the reading helpers around talks: the lookup of speakers across two tables, the age at
 * which a view count goes stale, the gathering of single questions into one read, and the search
 * for a recommendation. The speaker lookups run against a test database, while gather gets a
 * reader that records which ids reach it.
 */
import { expect, test } from 'vitest';
import { openTestDatabase } from '@/data/database/testDatabase';
import { gather } from '@/data/queries/gather';
import { findRecommendation } from '@/discover/talk/useVideoState';
import { findSpeakerById, findSpeakersByIds } from './queries';
import { isViewCountFresh } from './viewCount';

test('speakers come in the order asked for, from wherever they are stored', async () => {
  const database = await openTestDatabase();
  const { speakersFromSync, speakersFromCache } = database.tables;
  const speaker = (id: string, name: string) => ({
    id,
    name,
    bio: '',
    description: '',
    imageUrl: '',
    createdAt: 1,
    updatedAt: 1,
  });
  // Speaker b is in both tables with different names. The synced one wins, because the cache is
  // asked only for ids that the first table didn't have.
  await database.insert(speakersFromSync).values(speaker('b', 'synced'));
  await database.insert(speakersFromCache).values([speaker('b', 'cached'), speaker('a', 'cached')]);
  // An unknown id leaves no gap, and an id asked for twice comes back twice.
  const found = await findSpeakersByIds(database, ['b', 'none', 'a', 'b']);
  expect(found.map(({ id, name }) => `${id} ${name}`)).toEqual(['b synced', 'a cached', 'b synced']);
  expect(await findSpeakersByIds(database, [])).toEqual([]);
  expect(await findSpeakerById(database, 'none')).toBeNull();
});

test('a count above 0 serves for six hours', () => {
  const sixHours = 21_600_000;
  // The limit itself still counts as fresh: 21,600,000 ms passes and one more doesn't. A count of
  // 0 is stale after a single millisecond.
  const cases: [viewCount: number, ageMs: number, isFresh: boolean][] = [
    [5, sixHours, true],
    [5, sixHours + 1, false],
    [0, 1, false],
  ];
  for (const [viewCount, ageMs, isFresh] of cases) {
    expect(isViewCountFresh({ viewCount, updatedAt: 1000 }, 1000 + ageMs)).toBe(isFresh);
  }
  expect(isViewCountFresh(null, 0)).toBe(false);
});

test('questions of one moment are read together, later ones anew, and a failure reaches all who asked', async () => {
  const database = await openTestDatabase();
  const reads: (readonly string[])[] = [];
  // Leaving an id out of the map answers it with undefined; it doesn't reject.
  const read = gather(async (_database, ids) => {
    reads.push(ids);
    if (ids.includes('bad')) throw new Error('unreadable');
    return new Map(ids.filter((id) => id !== 'none').map((id) => [id, `talk ${id}`]));
  });
  // Starts all reads in the same turn, which lets gather join them, and allSettled keeps the
  // rejected ones for inspection.
  const ask = (...ids: string[]) => Promise.allSettled(ids.map((id) => read(database, id)));
  const answers = await ask('1', '2', '1', 'none');
  expect(answers.map((answer) => answer.status === 'fulfilled' && answer.value)).toEqual([
    'talk 1',
    'talk 2',
    'talk 1',
    undefined,
  ]);
  // Talk 1 fails only because it shares a read with the bad id.
  expect((await ask('1', 'bad')).map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  await ask('1');
  // Three reads for three rounds: the repeated 1 is passed on once, and the last round reads it
  // again, so neither the earlier answer nor the failure is kept.
  expect(reads).toEqual([['1', '2', 'none'], ['1', 'bad'], ['1']]);
});

test('a recommendation is found whether its id is a number or a text', () => {
  // Two talks match '123', one by number and one by text. The first in the list is taken, and only
  // that one has a token.
  const talks = [{ id: 123, recommendationToken: 'first' }, { id: '123' }, { id: 4 }];
  expect(findRecommendation(talks, '123')?.recommendationToken).toBe('first');
  expect(findRecommendation(talks, undefined)).toBeUndefined();
});
