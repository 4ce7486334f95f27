/*
 * Runs fetchDownloadDetails against a test database and a mocked service, and compares what it
 * returns with what is then stored. An answer with details replaces the stored record, while a
 * missing talk or a failure leaves it untouched. The last test takes the table away to show that a
 * failed write doesn't cost the caller the answer.
 */
import { expect, it, vi } from 'vitest';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { getStorageValue, setStorageValue } from '@/data/database/storage';
import { openTestDatabase } from '@/data/database/testDatabase';
import { devicesApi } from '@/data/services/devicesApi';
import { fetchDownloadDetails, hasFiles, readDownloadDetails } from './useIsDownloadable';

/**
 * Has to match the key that useIsDownloadable.ts builds for talk 7, or the checks of the stored
 * text would look at another record.
 */
const KEY = 'downloadDetails_7';
/**
 * An empty object will do, because hasFiles looks at the length of the list and not at its
 * entries.
 */
const file = {};

it("takes the service's own words alone for an answer", async () => {
  const database = await openTestDatabase();
  const getVideoById = vi.spyOn(devicesApi, 'getVideoById');
  const old = JSON.stringify({ downloads: { video: [file] }, updatedAt: 1 });
  // Null stands for a talk the service doesn't know, undefined for a rejected call. A 404 gives
  // null only with an object as its body; with a page of HTML it rejects.
  const cases: [answer: object, isDownloadable: boolean | null | undefined][] = [
    [{ ok: true, status: 200, data: { downloads: { video: [file] } } }, true],
    [{ ok: true, status: 200, data: { downloads: { video: [] } } }, false],
    [{ ok: true, status: 200, data: { downloads: { video: 'many' } } }, false],
    [{ ok: true, status: 200, data: {} }, false],
    [{ ok: false, status: 404, data: { error: 'not found' } }, null],
    [{ ok: false, status: 404, data: '<html>' }, undefined],
    [{ ok: true, status: 200, data: '<!doctype html>' }, undefined],
    [{ ok: true, status: 200, data: null }, undefined],
    [{ ok: false, status: 503, data: { error: 'busy' } }, undefined],
    [{ ok: false }, undefined],
  ];
  for (const [answer, isDownloadable] of cases) {
    // Put back for each case, since a successful answer overwrites it.
    await setStorageValue(database, KEY, old);
    getVideoById.mockResolvedValue(answer as never);
    const details = await fetchDownloadDetails(database, '7').catch(() => undefined);
    expect(details && hasFiles(details), JSON.stringify(answer)).toBe(isDownloadable);
    // The answer without downloads passes too: JSON drops the undefined field, and toEqual treats
    // a missing field and an undefined one alike.
    if (details) expect(await readDownloadDetails(database, '7')).toEqual(details);
    else expect(await getStorageValue(database, KEY)).toBe(old);
  }
  // Text that breaks off makes JSON.parse throw, which the reader turns into null.
  await setStorageValue(database, KEY, '{"downloads":');
  expect(await readDownloadDetails(database, '7')).toBeNull();
});

it('an answer counts also where the device has no room for it', async () => {
  const database = await openTestDatabase();
  // Without its table the write rejects; the error is logged and the details are still returned.
  await database.run('DROP TABLE storage');
  const logError = vi.spyOn(ErrorTracker, 'logError').mockReturnValue();
  const downloads = { video: [file] };
  vi.spyOn(devicesApi, 'getVideoById').mockResolvedValue({ ok: true, status: 200, data: { downloads } } as never);
  expect(await fetchDownloadDetails(database, '7')).toMatchObject({ downloads });
  expect(logError).toHaveBeenCalledWith('useIsDownloadable.load', expect.any(Error), { id: '7' });
});
