/*
 * Drives updateVideoViews with thirty talks against a test database that is opened anew for each
 * test, with the service's getViewsById replaced by a spy. The calls return no promise to wait
 * for, so the tests poll the stored counts until they match. The queue, the failure count and the
 * rest live in the module under test and outlast a single test, so each test has to leave nothing
 * wanted behind.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { getLiveStoreDatabase } from '@/data/database/front';
import type { LiveStoreDatabase } from '@/data/database/schema';
import { openTestDatabase } from '@/data/database/testDatabase';
import { getVideoViewCount } from '@/data/queries/videos';
import { devicesApi } from '@/data/services/devicesApi';
import { updateVideoViews } from './viewCount';

// The automatic mock has no database to give until beforeEach hands it the new one.
vi.mock('@/data/database/front');
const getViewsById = vi.spyOn(devicesApi, 'getViewsById');
const ids = Array.from({ length: 30 }, (_, index) => String(index + 1));
let database: LiveStoreDatabase;
const counts = () => Promise.all(ids.map((id) => getVideoViewCount(database, id)));

beforeEach(async () => {
  database = await openTestDatabase();
  vi.mocked(getLiveStoreDatabase).mockResolvedValue(database);
  getViewsById.mockReset();
});

test('the counts of a page of cards leave room for other requests, and all of them come', async () => {
  let open = 0;
  let most = 0;
  getViewsById.mockImplementation(async (id) => {
    open += 1;
    most = Math.max(most, open);
    // Holds each request open for a moment, so that requests running side by side overlap and
    // `most` sees them.
    await new Promise((resolve) => setTimeout(resolve, 1));
    open -= 1;
    return { ok: true, status: 200, data: { value: Number(id) } } as never;
  });
  for (const id of ids) updateVideoViews(id);
  await expect.poll(counts, { timeout: 20_000 }).toEqual(ids.map(Number));
  // Exactly three: a higher peak would crowd out other requests, a lower one would mean that the
  // counts come more slowly than allowed.
  expect(most).toBe(3);
});

const wait = async (ms: number) => {
  await vi.advanceTimersByTimeAsync(ms);
  // Only setTimeout and clearTimeout are faked, so a real setImmediate still lets pending database
  // work go on after the clock has moved.
  await new Promise(setImmediate);
};

test('a service that stumbles is left alone for a while, then asked for what is still in sight', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  getViewsById.mockResolvedValue({ ok: false, status: 503, data: { error: 'busy' } } as never);
  // Talk 1 comes first, so `leave` withdraws the card of a talk that has already been asked for
  // and put back in the queue.
  const [leave] = ids.map(updateVideoViews);
  await vi.waitFor(() => expect(getViewsById).toHaveBeenCalled());
  // The rest after the first failure has to outlast this wait and end within the 200 ms below. Up
  // to three requests were under way when it began.
  await wait(2_900);
  expect(getViewsById.mock.calls.length).toBeLessThanOrEqual(3);

  leave?.();
  getViewsById.mockImplementation(async (id) => ({ ok: true, status: 200, data: { value: Number(id) } }) as never);
  await wait(200);
  vi.useRealTimers();
  // Talk 1 left the queue during the rest, so it alone has no stored count.
  await expect.poll(counts, { timeout: 20_000 }).toEqual(ids.map((id) => (id === '1' ? null : Number(id))));
});

test('talks whose count is refused keep no other from theirs', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // Four refusals are one more than the three requests at a time: 1, 2 and 3 fill the first round,
  // and 4 still fails in the second.
  const isRefused = (id: string | number) => Number(id) <= 4;
  getViewsById.mockImplementation(
    async (id) =>
      (isRefused(id) ? { ok: false, status: 403 } : { ok: true, status: 200, data: { value: Number(id) } }) as never,
  );
  const leave = ids.map(updateVideoViews);
  await vi.waitFor(() => expect(getViewsById).toHaveBeenCalledTimes(3));
  await wait(3_000);
  // The first wait covers the rest after talks 1 to 3, this one the rest after talk 4. Then the
  // others get their turn, as refused talks go to the end of the queue.
  await wait(4_500);
  vi.useRealTimers();
  await expect.poll(counts, { timeout: 20_000 }).toEqual(ids.map((id) => (isRefused(id) ? null : Number(id))));
  // Refused talks stay wanted until their cards go; otherwise the module would keep asking for
  // them.
  for (const go of leave) go();
});
