import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { type LiveStoreDatabase, ModelTableName } from '../database/schema';
import { openTestDatabase, talk } from '../database/testDatabase';
import { fetchVideosByIdsWithFallback } from '../queries/fetchVideosByIdsWithFallback';
import { client } from '../services/graphql';
import { type ChangeRow, SYNC_TABLES } from './changeSet';
import { REMOVABLE_KINDS, setOwnTalks } from './removeUnlisted';

const cdn = vi.hoisted(() => ({ current: undefined as unknown }));
vi.mock('./api', () => {
  const missing = async () => ({ ok: false, status: 404 });
  const getCurrent = async () => (cdn.current ? { ok: true, status: 200, data: cdn.current } : missing());
  return { dataSyncApi: { getDiff: missing, getBase: missing, getCurrent } };
});
vi.mock('./newestBackfill', () => ({ backfillNewestVideos: async () => false }));
vi.mock('../database/front', () => ({ getLiveStoreDatabase: async () => database }));

import { syncTalks } from './runs';

const DAY = 24 * 3_600_000;
const NOW = Date.now();
const KINDS = [ModelTableName.VideoFromSync, ...REMOVABLE_KINDS];
const ids = (count: number) => Array.from({ length: count }, (_, index) => `${index}`);
const rows = (count: number): readonly ChangeRow[] => ids(count).map((id) => ({ id, video_id: '0' }));

let database: LiveStoreDatabase;
/** Takes in a full file of so many days later. */
async function sync(changes: Readonly<Record<string, readonly ChangeRow[]>>, days: number) {
  vi.spyOn(Date, 'now').mockReturnValue(NOW + days * DAY);
  const tables = Object.entries(changes).map(([kind, created]) => [kind, { created }]);
  cdn.current = { changes: Object.fromEntries(tables), timestamp: NOW + days * DAY };
  await syncTalks(database, 'en', undefined, undefined, { forceCheck: true });
}
const stored = async (kind: string) => (await database.connection.all(`SELECT id FROM ${kind}`)).length;

beforeEach(async () => {
  database = await openTestDatabase();
  for (const method of ['log', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {});
  vi.spyOn(ErrorTracker, 'logError').mockReturnValue();
});
afterEach(() => {
  vi.restoreAllMocks();
  setOwnTalks(async () => []);
});

test.each(KINDS)('a full file in which %s break off, or hold a row that nobody can store', async (kind) => {
  const all = Object.fromEntries(KINDS.map((each) => [each, rows(30)]));
  const [text = ''] = SYNC_TABLES.get(kind)?.defaults.find(([, value]) => value === '') ?? [];
  const spoil = (list: readonly ChangeRow[]) => list.map((row, index) => (index === 0 ? { ...row, [text]: {} } : row));
  await sync(all, 0);

  // One that breaks off takes nothing away; the next sound one takes what has gone.
  await sync({ ...all, [kind]: rows(2) }, 1);
  expect(await stored(kind)).toBe(30);
  await sync({ ...all, [kind]: rows(29) }, 2);
  expect(await stored(kind)).toBe(29);

  // A row that can't be stored is given up at the third run, which takes what has gone.
  const seen: number[] = [];
  for (const days of [3, 3.1, 3.2]) {
    await sync({ ...all, [kind]: spoil(rows(28)) }, days);
    seen.push(await stored(kind));
  }
  expect(seen).toEqual([29, 29, 28]);

  // Both together; what newer files lack for a day has gone.
  for (const days of [4, 4.5, 4.9]) {
    await sync({ ...all, [kind]: spoil(rows(5)) }, days);
    expect(await stored(kind)).toBe(28);
  }
  await sync({ ...all, [kind]: spoil(rows(5)) }, 5.1);
  expect(await stored(kind)).toBe(5);
  for (const other of KINDS)
    if (other !== kind && kind !== ModelTableName.VideoFromSync) expect(await stored(other)).toBe(30);
});

test("somebody's own talk that an earlier release fetched stays, unless the service says that there is none", async () => {
  const own = ['saved', 'withdrawn', 'unanswered'];
  setOwnTalks(async () => own);
  await sync({ videos: rows(30) }, 0);
  await database.insert(database.tables.videosFromSync).values([...own, 'nobodys'].map((id) => talk(id)));
  let isOffline = false;
  vi.spyOn(client, 'query').mockImplementation((async ({
    variables: { videoId },
  }: {
    variables: { videoId: string };
  }) => {
    if (isOffline || videoId === 'unanswered') throw new Error('no network');
    return { data: { video: videoId === 'saved' ? { id: videoId, title: 'Saved', hlsUrl: 'a' } : null } };
  }) as never);
  const cards = async () =>
    (await fetchVideosByIdsWithFallback([...own, 'nobodys'], 'Test')).videos.map(({ id }) => id);

  await sync({ videos: rows(30) }, 1);
  isOffline = true;
  cdn.current = undefined;
  await syncTalks(database, 'en', undefined, undefined, { forceCheck: true });
  expect(await cards()).toEqual(['saved', 'unanswered']);
  await sync({ videos: rows(30) }, 2);
  expect(await cards()).toEqual(['saved', 'unanswered']);
});

test("a slow service holds up no sync: somebody's own talks that it hadn't time for stay, and their list asks for them", async () => {
  const own = ids(100).map((id) => `own${id}`);
  setOwnTalks(async () => own);
  await sync({ videos: rows(600) }, 0);
  await database.insert(database.tables.videosFromSync).values(own.map((id) => talk(id)));
  let clock = 0;
  vi.spyOn(performance, 'now').mockImplementation(() => clock);
  const ask = vi.spyOn(client, 'query').mockImplementation((async () => {
    clock += 500;
    return { data: { video: null } };
  }) as never);
  await sync({ videos: rows(600) }, 1);
  expect(ask).toHaveBeenCalled();
  expect(await stored('videos_from_sync')).toBeGreaterThan(650);
  expect((await fetchVideosByIdsWithFallback(own, 'Test')).videos).toEqual([]);
  expect(await stored('videos_from_sync')).toBe(600);
});
