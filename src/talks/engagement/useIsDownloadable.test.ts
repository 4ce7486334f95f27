import { expect, it, vi } from 'vitest';
import { getStorageValue, setStorageValue } from '@/data/database/storage';
import { openTestDatabase } from '@/data/database/testDatabase';
import { devicesApi } from '@/data/services/devicesApi';
import { fetchDownloadDetails, hasFiles, readDownloadDetails } from './useIsDownloadable';

const KEY = 'downloadDetails_7';
const file = {};

it("takes the service's own words alone for an answer", async () => {
  const database = await openTestDatabase();
  const getVideoById = vi.spyOn(devicesApi, 'getVideoById');
  const old = JSON.stringify({ downloads: { video: [file] }, updatedAt: 1 });
  const cases: [answer: object, isDownloadable: boolean | undefined][] = [
    [{ ok: true, status: 200, data: { downloads: { video: [file] } } }, true],
    [{ ok: true, status: 200, data: { downloads: { video: [] } } }, false],
    [{ ok: true, status: 200, data: { downloads: { video: 'many' } } }, false],
    [{ ok: true, status: 200, data: {} }, false],
    [{ ok: false, status: 404, data: { error: 'not found' } }, false],
    [{ ok: false, status: 404, data: '<html>' }, undefined],
    [{ ok: true, status: 200, data: '<!doctype html>' }, undefined],
    [{ ok: true, status: 200, data: null }, undefined],
    [{ ok: false, status: 503, data: { error: 'busy' } }, undefined],
    [{ ok: false }, undefined],
  ];
  for (const [answer, isDownloadable] of cases) {
    await setStorageValue(database, KEY, old);
    getVideoById.mockResolvedValue(answer as never);
    const details = await fetchDownloadDetails(database, '7').catch(() => undefined);
    expect(details && hasFiles(details), JSON.stringify(answer)).toBe(isDownloadable);
    if (details) expect(await readDownloadDetails(database, '7')).toEqual(details);
    else expect(await getStorageValue(database, KEY)).toBe(old);
  }
  await setStorageValue(database, KEY, '{"downloads":');
  expect(await readDownloadDetails(database, '7')).toBeNull();
});
