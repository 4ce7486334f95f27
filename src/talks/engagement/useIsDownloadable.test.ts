import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import * as front from '@/data/database/front';
import type { LiveStoreDatabase } from '@/data/database/schema';
import { getStorageValue, setStorageValue } from '@/data/database/storage';
import { openTestDatabase } from '@/data/database/testDatabase';
import { devicesApi } from '@/data/services/devicesApi';
import { DAY } from '@/ui/metrics';
import { loadDownloads, normalizeDownloads } from './useIsDownloadable';

vi.mock('@/data/database/front', { spy: true });

const KEY = 'downloadDetails_7';
const getVideoById = vi.spyOn(devicesApi, 'getVideoById');
const answer = (data: object | null, ok = data !== null) => getVideoById.mockResolvedValue({ ok, data } as never);
const files = (count: number) => ({ audio: [], video: Array(count).fill({}) });
let database: LiveStoreDatabase;

/** How many files are shown, in turn. */
async function load(isCurrent = () => true): Promise<readonly number[]> {
  const shown: number[] = [];
  await loadDownloads('7', isCurrent, ({ video }) => shown.push(video.length));
  return shown;
}

const store = (downloads: unknown, ageMs: number) =>
  setStorageValue(database, KEY, JSON.stringify({ downloads, updatedAt: Date.now() - ageMs }));

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  getVideoById.mockReset();
  database = await openTestDatabase();
  vi.mocked(front.getLiveStoreDatabase).mockResolvedValue(database);
});
afterEach(() => void vi.useRealTimers());

it('asks the service once a day, and shows what it knew before', async () => {
  answer({ downloads: files(2) });
  expect(await load()).toEqual([2]);
  vi.setSystemTime(Date.now() + DAY);
  expect(await load()).toEqual([2]);
  expect(getVideoById).toHaveBeenCalledOnce();
  vi.setSystemTime(Date.now() + 1);
  answer({ downloads: files(0) });
  expect(await load()).toEqual([2, 0]);
});

it('keeps an old answer while the service has none, and one without downloads for a day', async () => {
  await store(files(1), 2 * DAY);
  answer(null);
  expect(await load()).toEqual([1]);
  expect(await load()).toEqual([1]);
  expect(getVideoById).toHaveBeenCalledTimes(2);

  answer({});
  expect(await load()).toEqual([1, 0]);
  expect(await load()).toEqual([]);
  expect(getVideoById).toHaveBeenCalledTimes(3);
});

it('reads a damaged record as none; a load that nobody waits for any more stores nothing', async () => {
  await setStorageValue(database, KEY, '{"downloads":');
  let isCurrent = true;
  getVideoById.mockImplementation(() => {
    isCurrent = false;
    return Promise.resolve({ ok: true, data: { downloads: files(1) } } as never);
  });
  expect(await load(() => isCurrent)).toEqual([]);
  expect(await getStorageValue(database, KEY)).toBe('{"downloads":');
  answer({ downloads: files(1) });
  expect(await load()).toEqual([1]);
  expect(normalizeDownloads({ video: 'many' })).toEqual({ audio: [], video: [] });
});
