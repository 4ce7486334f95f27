/*
 * Runs `mirrorDownloads` twice against a test database: first with a talk the catalogue knows and
 * one it lacks, then with the second alone. The second run must remove the absent talk and rewrite
 * the other without touching its creation time.
 */
import { expect, it, vi } from 'vitest';
import type { DownloadItem } from '@/account/stores/downloads';
import { openTestDatabase, talk } from '@/data/database/testDatabase';
import { mirrorDownloads } from './useSyncDownloadsToDb';

it('the table holds the talks that are on the device, and no others', async () => {
  const database = await openTestDatabase();
  const { videosFromSync, downloadedTalks } = database.tables;
  await database.insert(videosFromSync).values(talk('7'));
  const rows = () => database.select().from(downloadedTalks);
  const items: readonly DownloadItem[] = [
    { id: '7', createdAt: 5, absolutePath: '/d/7', availableSubtitles: ['en'], downloadType: 'MP4' },
    { id: '8' },
  ];
  await mirrorDownloads(database, items, () => true);
  expect(await rows()).toMatchObject([
    { id: '7', title: 'Talk "7"', createdAt: 5, subtitleUris: '{"en":"/d/7/subtitles/en.vtt"}' },
    { id: '8', title: 'Unknown', speakerName: 'Unknown', availableSubtitles: '[]', subtitleUris: '{}' },
  ]);

  const [, before] = await rows();
  // Only `Date` is faked, so the database's own waiting goes on. The extra second makes
  // `updatedAt` strictly greater even when both runs fall into the same millisecond.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 1_000 });
  await mirrorDownloads(database, items.slice(1), () => true);
  vi.useRealTimers();
  const [after, ...others] = await rows();
  expect(others).toEqual([]);
  expect(after).toMatchObject({ id: '8', createdAt: before?.createdAt });
  expect(after?.updatedAt).toBeGreaterThan(before?.updatedAt ?? 0);
});
