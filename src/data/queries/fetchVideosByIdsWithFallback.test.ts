import { expect, test, vi } from 'vitest';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { getLiveStoreDatabase } from '@/data/database/front';
import { openTestDatabase, talk } from '@/data/database/testDatabase';
import { fetchAndPersistVideoFromApi } from '@/data/queries/fetchAndPersistVideo';
import { fetchVideosByIdsWithFallback } from './fetchVideosByIdsWithFallback';

vi.mock('@/data/database/front');
vi.mock('@/data/queries/fetchAndPersistVideo');

test('talks come in the order asked for, fetched where they are missing; what nobody knows is reported once', async () => {
  const database = await openTestDatabase();
  const store = (id: string) => database.insert(database.tables.videosFromSync).values(talk(id));
  await store('2');
  await store('3');
  vi.mocked(getLiveStoreDatabase).mockResolvedValue(database);
  vi.mocked(fetchAndPersistVideoFromApi).mockImplementation(async (_database, id) => {
    if (id === '4') throw new Error('no network');
    if (id === '1') await store('1');
    return null;
  });
  const report = vi.spyOn(ErrorTracker, 'logError').mockReturnValue();
  const unresolved = () => report.mock.calls.filter(([tag]) => String(tag).endsWith('.unresolved'));

  const read = async (...ids: (string | number)[]) =>
    (await fetchVideosByIdsWithFallback(ids, 'Test')).map(({ id }) => id);
  expect(await read(3, '1', 2)).toEqual(['3', '1', '2']);
  expect(unresolved()).toHaveLength(0);
  expect(await read(3, 4, 404, 2)).toEqual(['3', '2']);
  expect(await read(404)).toEqual([]);
  expect(unresolved().map(([, error]) => String(error))).toEqual(['Error: 2 of 4 unresolved from Test: 4, 404']);
});
