/*
 * These tests follow the query cache from one start to the next: what was read for the first
 * screen is written beside the stored home after ten quiet seconds, and put back into the cache
 * when the identity is ensured.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { databaseQueryOptions } from '@/data/queries/useDatabaseQuery';
import { keyValue } from '@/platform/keyValue';
import { homeSnapshot } from './testHome';
import { pass, startHome } from './testStart';

const KEY = '@home_snapshot_v3:anonymous:ar';
const TITLE = ['video', '1', 'translation', 'ar'];
const DUBBED = ['vocariVideos', 20];

beforeEach(async () => {
  vi.useFakeTimers({ now: 10_000_000_000, toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  await keyValue.remove(...(await keyValue.keys()));
  // Without a displayed home nothing would be kept, since its talks decide which queries belong to
  // the first screen.
  await keyValue.set(KEY, JSON.stringify(homeSnapshot({ locale: 'ar' })));
});
afterEach(() => void vi.useRealTimers());

async function start() {
  const home = startHome();
  const { queryClient } = home;
  // Only queries made with `databaseQueryOptions` are kept, so a plain query would not do here.
  const read = (queryKey: readonly unknown[], value: unknown) =>
    queryClient.prefetchQuery(databaseQueryOptions({} as never, queryKey, async () => value));
  await home.ensureHomeIdentity('anonymous', { locale: 'ar' });
  return { home, queryClient, read };
}

it('a start has what the first screen showed last, and reads it anew; only what was drawn at random stays', async () => {
  const first = await start();
  await first.read(TITLE, { title: 'عنوان' });
  await first.read(DUBBED, [{ id: '9' }]);
  // Talk 77 is in none of the lists of the displayed home.
  await first.read(['video', '77', 'topics'], ['of a card far below']);
  await pass(10_000);

  const { queryClient, read } = await start();
  expect(queryClient.getQueryData(TITLE)).toEqual({ title: 'عنوان' });
  expect(queryClient.getQueryData(['video', '77', 'topics'])).toBeUndefined();
  await read(TITLE, { title: 'عنوان جديد' });
  // Recalled queries are marked invalidated and therefore read again, except the dubbed talks:
  // this read finds a valid value and leaves it.
  await read(DUBBED, [{ id: '10' }]);
  expect(queryClient.getQueryData(TITLE)).toEqual({ title: 'عنوان جديد' });
  expect(queryClient.getQueryData(DUBBED)).toEqual([{ id: '9' }]);
});

it('dubbed talks that a sync has withdrawn are not there at the next start', async () => {
  const { home, queryClient, read } = await start();
  await read(DUBBED, [{ id: '9' }]);
  await pass(10_000);
  queryClient.setQueryData(DUBBED, [{ id: '10' }]);
  // The displayed home need not change by a sync, so the sync itself has to start the ten seconds
  // again; otherwise talk 9 would stay stored.
  void home.refreshHomeEnrichmentAfterSync();
  await pass(10_000);
  expect((await start()).queryClient.getQueryData(DUBBED)).toEqual([{ id: '10' }]);
});

it('nothing of it outlives the home that it belongs to', async () => {
  const { home, read } = await start();
  await read(TITLE, { title: 'عنوان' });
  await pass(10_000);
  expect(await keyValue.keys()).toContain(`${KEY}:screen`);
  // Without `preserveSnapshot` both entries go, the home and its screen.
  await home.clearHomePreparation();
  expect(await keyValue.keys()).toEqual([]);
});
