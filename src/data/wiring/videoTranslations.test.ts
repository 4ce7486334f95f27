/*
 * Tries the queue for missing translations on a test database, with the service's answers put in
 * line by hand. Talks go in through `want`, which flushes at once, or through `keepAskingFor`,
 * which leaves the delays to fake timers. What counts is which ids were asked for, which texts
 * were stored and what was reported.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import type { LiveStoreDatabase } from '../database/schema';
import { openTestDatabase } from '../database/testDatabase';
import { queryClient } from '../queries/client';
import { videoTranslationQueryKey } from '../queries/useDatabaseQuery';
import { client } from '../services/graphql';
import { applySyncChanges } from '../sync/apply';

let database: LiveStoreDatabase;
// Reads `database` only when called, so each test gets the one that `beforeEach` has opened.
vi.mock('../database/front', () => ({ getLiveStoreDatabase: async () => database }));

import {
  enqueueVideoTranslation,
  flushVideoTranslationQueue,
  keepAskingFor,
  resetVideoTranslationBackfill,
} from './videoTranslations';

const query = vi.spyOn(client, 'query');
const report = vi.spyOn(ErrorTracker, 'logError').mockReturnValue();
const answer = (...nodes: readonly unknown[]) => query.mockResolvedValueOnce({ data: { videos: { nodes } } } as never);
/**
 * The ids of each request, in the order of the requests.
 */
const asked = () => query.mock.calls.map(([{ variables }]) => variables?.ids);

async function want(locale: string, ...ids: readonly number[]) {
  for (const id of ids) enqueueVideoTranslation(String(id), locale);
  await flushVideoTranslationQueue();
}

beforeEach(async () => {
  database = await openTestDatabase();
  for (const method of ['log', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {});
  await applySyncChanges(database, {
    changes: {
      languages: { created: [{ id: '203', code: 'fr' }] },
      videos: { created: [1, 2, 3].map((id) => ({ id: String(id), title: `Talk ${id}` })) },
    },
  });
  // The queue's memory belongs to the module and outlives a test: a talk that one test has settled
  // would not be asked for in the next.
  resetVideoTranslationBackfill();
  query.mockReset();
  report.mockClear();
  useRuntimeStore.setState({ isConnected: true });
});

test('only real translations of stored talks are kept, and nothing is asked for twice', async () => {
  const invalidate = vi.spyOn(queryClient, 'invalidateQueries');
  const endless = 'x'.repeat(100_000);
  // Only talk 1 is kept. Talk 2 comes back with its own title, so it has no translation; 3 has no
  // entry, and 9 is not in the database. Without an error in the answer all four are settled.
  answer({ id: '1', title: 'Un', presenterDisplayName: endless }, { id: '2', title: 'Talk 2' }, null, {
    id: '9',
    title: 'Neuf',
  });
  await want('fr', 1, 2, 3, 9);
  await want('fr', 1, 2, 3, 9);
  await want('en-GB', 1);
  // A connection not yet known counts as none, so talk 4 isn't even queued.
  useRuntimeStore.setState({ isConnected: undefined });
  await want('fr', 4);
  expect(asked()).toEqual([[1, 2, 3, 9]]);
  const { videoTranslations } = database.tables;
  expect(await database.select().from(videoTranslations)).toMatchObject([
    { id: '1-203', title: 'Un', description: null, speakerName: endless.slice(0, 1000) },
  ]);
  expect(invalidate.mock.calls).toEqual([[{ queryKey: videoTranslationQueryKey('1', 'fr') }]]);
});

test('a talk that failed is asked for again after a minute and after ten more, for as long as it is shown', async () => {
  vi.useFakeTimers();
  // An answer with errors beside its data. Only then does a talk without a title count as failed,
  // not as untranslated.
  const half = (...nodes: readonly unknown[]) =>
    query.mockResolvedValueOnce({ data: { videos: { nodes } }, errors: [{ message: 'half' }] } as never);
  half({ id: '1', title: 'Un' }, null, null);
  half(null, null);
  answer({ id: '2', title: 'Deux' });
  const leave = ['1', '2', '3'].map((id) => keepAskingFor(id, 'fr'));
  await vi.advanceTimersByTimeAsync(50_000);
  // Talk 2 is resting, so the new view asks for nothing, and its leaving takes the count of views
  // from 2 back to 1.
  keepAskingFor('2', 'fr')(); // a card that is drawn anew costs no attempt
  await vi.advanceTimersByTimeAsync(9000);
  expect(asked()).toEqual([[1, 2, 3]]);
  // The first request goes out after 200 ms and the rest lasts 60 s, so with another 200 ms for
  // gathering the second is due at 60.4 s: not at 59 s, but by 61 s.
  await vi.advanceTimersByTimeAsync(2000);
  expect(asked().slice(1)).toEqual([[2, 3]]);
  // Talk 3 rests like talk 2, but no view shows it when its time is up, so it is not asked for.
  leave[2]?.();
  await vi.advanceTimersByTimeAsync(601_000);
  expect(asked().slice(2)).toEqual([[2]]);
  await vi.advanceTimersByTimeAsync(3_600_000);
  expect(asked()).toHaveLength(3);
  vi.useRealTimers();
  const { videoTranslations } = database.tables;
  expect(await database.select({ title: videoTranslations.title }).from(videoTranslations)).toEqual([
    { title: 'Un' },
    { title: 'Deux' },
  ]);
});

test('whoever comes back online is not kept waiting for what the network cut off', async () => {
  vi.useFakeTimers();
  const setOnline = (isConnected: boolean) => useRuntimeStore.setState({ isConnected });
  const cutOff = () => query.mockImplementationOnce(() => new Promise((_, fail) => setTimeout(fail, 1000, 'cut off')));
  // The request fails 1200 ms after the view appears. At 500 the loss is known before that, and
  // the failure isn't counted. At 2000 the talk is already resting, and leaving while offline ends
  // the rest.
  for (const noticedAfterMs of [500, 2000]) {
    cutOff();
    const leave = keepAskingFor('1', 'fr');
    await vi.advanceTimersByTimeAsync(noticedAfterMs);
    setOnline(false);
    leave();
    await vi.advanceTimersByTimeAsync(3000);
    setOnline(true);
  }
  answer({ id: '1', title: 'Un' });
  keepAskingFor('1', 'fr');
  // Far less than the minute of a rest, so the third request shows that none was left.
  await vi.advanceTimersByTimeAsync(1000);
  vi.useRealTimers();
  expect(asked()).toHaveLength(3);
});

test('after three failures a talk is left alone; a language that nobody knows is asked for again', async () => {
  // The three attempts fail in different ways: no answer, an answer without a list, and a good
  // answer that can't be stored, which is reported under a tag of its own.
  query.mockRejectedValueOnce(new Error('offline'));
  query.mockResolvedValueOnce({ data: { videos: null }, errors: [{ message: 'broken' }] } as never);
  answer({ id: '1', title: 'Un' });
  vi.spyOn(database.connection, 'run').mockRejectedValueOnce(new Error('disk full'));
  // `want` doesn't wait for a rest to end, so the first three rounds use up the attempts and the
  // last two ask for nothing.
  for (let time = 0; time < 5; time++) await want('fr', 1);
  expect(asked()).toEqual([[1], [1], [1]]);
  expect(report.mock.calls).toEqual([
    ['videoTranslationBackfill', new Error('offline'), { locale: 'fr', videoCount: 1 }],
    ['videoTranslationBackfill', new Error('broken'), { locale: 'fr', videoCount: 1 }],
    ['videoTranslationBackfillPersist', expect.any(Error), { locale: 'fr', videoCount: 1 }],
  ]);
  report.mockClear();
  // Without a row for the language the talk is let go, neither settled nor counted as failed, so
  // the second call gets as far as the first.
  await want('tlh', 1);
  await want('tlh', 1);
  expect(report.mock.calls).toEqual(
    Array(2).fill(['videoTranslationBackfill', 'language row not found', { locale: 'tlh' }]),
  );
});
