import { expect, test, vi } from 'vitest';
import { getLiveStoreDatabase } from '@/data/database/front';
import { openTestDatabase } from '@/data/database/testDatabase';
import { getVideoViewCount } from '@/data/queries/videos';
import { devicesApi } from '@/data/services/devicesApi';
import { updateVideoViews } from './viewCount';

vi.mock('@/data/database/front');

test('the counts of a page of cards leave room for other requests, and all of them come', async () => {
  const database = await openTestDatabase();
  vi.mocked(getLiveStoreDatabase).mockResolvedValue(database);
  let open = 0;
  let most = 0;
  vi.spyOn(devicesApi, 'getViewsById').mockImplementation(async (id) => {
    open += 1;
    most = Math.max(most, open);
    await new Promise((resolve) => setTimeout(resolve, 1));
    open -= 1;
    if (id === '7') throw new Error('one of them fails');
    return { ok: true, status: 200, data: { value: Number(id) } } as never;
  });
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const ids = Array.from({ length: 30 }, (_, index) => index + 1);
  await Promise.all(ids.map(updateVideoViews));
  expect(most).toBe(3);
  const counts = await Promise.all(ids.map((id) => getVideoViewCount(database, String(id))));
  expect(counts).toEqual(ids.map((id) => (id === 7 ? null : id)));
});
