import { beforeEach, expect, test, vi } from 'vitest';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { SqliteError } from '@/platform/sqlite/error';
import type { LiveStoreDatabase } from '../database/schema';
import { getStorageValue, setStorageValue } from '../database/storage';
import { openTestDatabase } from '../database/testDatabase';
import { fetchAndPersistVideoFromApi } from '../queries/fetchAndPersistVideo';
import { client } from '../services/graphql';
import type { ApiResponse } from '../services/http';
import { SEEDED_DUBBED_TALK_IDS } from './apply';
import type { SyncPayload } from './changeSet';

type Answer = ApiResponse<SyncPayload>;
const cdn = vi.hoisted(() => ({ asked: [] as string[], answers: {} as Record<string, unknown> }));
vi.mock('./api', () => {
  const ask =
    (file: string) =>
    async (...values: readonly unknown[]) => {
      cdn.asked.push(file === 'getCurrent' ? file : [file, ...values].join(' '));
      return cdn.answers[file] ?? { ok: false, status: 404, problem: 'CLIENT_ERROR' };
    };
  const files = [
    'getCurrent',
    'getDiff',
    'getBase',
    'getTranslationCurrent',
    'getTranslationDiff',
    'getTranslationBase',
  ];
  return { dataSyncApi: Object.fromEntries(files.map((file) => [file, ask(file)])) };
});
vi.mock('./newestBackfill', () => ({ backfillNewestVideos: async () => false }));

import { checkIsTimeToPullVideos, initializeDatabase, isDatabaseEmpty, syncTalks, syncTranslations } from './runs';

const DAY = 24 * 3_600_000;
const now = Date.now();
const answer = (changes: SyncPayload['changes'], timestamp: number | string = now): Answer => ({
  ok: true,
  status: 200,
  data: { changes, timestamp },
});
const talks = (...created: Readonly<Record<string, unknown>>[]) => ({ videos: { created } });

let database: LiveStoreDatabase;
const cursor = () => getStorageValue(database, 'datasync_last_pulled_at');
/** What a forced run ends in, with its text. */
async function run(work: typeof syncTalks = syncTalks) {
  const texts: string[] = [];
  const tell = (text: string) => texts.push(text);
  const result = await work(database, 'en', tell, tell, { forceCheck: true });
  return [result, ...texts];
}

beforeEach(async () => {
  database = await openTestDatabase();
  cdn.asked = [];
  cdn.answers = {};
  for (const method of ['log', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {});
});

test('an empty catalogue takes the whole file and nothing else', async () => {
  expect(await isDatabaseEmpty(database)).toBe(true);
  expect(await run()).toEqual([
    'error',
    '[DataSync Talks Live Update] Error: [DataSync Talks] Failed to fetch full dataset: status=404, problem=CLIENT_ERROR',
  ]);
  expect([await cursor(), await checkIsTimeToPullVideos(database)]).toEqual([null, [true, 0]]);
  cdn.answers.getCurrent = answer(talks({ id: '1' }), String(now));
  // A change of language starts over while the first run is still at it.
  expect(await Promise.all([initializeDatabase(database, 'en'), syncTalks(database, 'de')])).toEqual([
    'synced',
    'synced',
  ]);
  expect(cdn.asked).toEqual(['getCurrent', 'getCurrent']);
  expect(await cursor()).toBe(String(now));
  expect(await getStorageValue(database, 'vocari_seed_version')).toBe('');
  expect(await initializeDatabase(database, 'en')).toBe('skipped');
  expect(await syncTalks(database, 'en')).toBe('skipped');
  // Pulled while the phone's clock was a month ahead.
  await setStorageValue(database, 'datasync_last_pull_timestamp', String(Date.now() + 30 * DAY));
  expect(await syncTalks(database, 'en')).toBe('synced');
});

test('a shipped catalogue goes on a week before its newest row, and what helps first is taken', async () => {
  const newest = now - 10 * DAY;
  cdn.answers.getCurrent = answer(talks({ id: '1', updated_at: newest }), 'none');
  await run();
  expect(await cursor()).toBe('0');
  expect(await isDatabaseEmpty(database)).toBe(false);
  const inferred = newest - 7 * DAY;
  expect(await cursor()).toBe(String(inferred));

  cdn.asked = [];
  cdn.answers = { getDiff: { ok: true, status: 200, data: 'an error page' }, getBase: answer({}, now) };
  expect(await run()).toEqual(['unchanged', '[DataSync Talks Live Update] No changes found from WATERMELON_BASE']);
  expect(cdn.asked).toEqual([`getDiff ${inferred}`, 'getCurrent', `getBase ${inferred}`]);
  expect(await cursor()).toBe(String(now));

  cdn.answers = {};
  const [, text] = await run();
  expect(text).toBe(
    `[DataSync Talks Live Update] Error: [DataSync Talks] Failed to sync payload. WATERMELON_DIFF(${now}): status=404, problem=CLIENT_ERROR WATERMELON_CURRENT: status=404, problem=CLIENT_ERROR WATERMELON_BASE(${now}): status=404, problem=CLIENT_ERROR`,
  );
  expect(await cursor()).toBe(String(now));
});

test('a catalogue from long ago is filled anew', async () => {
  cdn.answers.getCurrent = answer(talks({ id: '1' }));
  await run();
  await setStorageValue(database, 'datasync_last_pull_timestamp', String(now - 91 * DAY));
  expect(await isDatabaseEmpty(database)).toBe(true);
});

test('rows that fail hold the cursor for two runs, then are given up', async () => {
  const report = vi.spyOn(ErrorTracker, 'logError').mockReturnValue();
  await setStorageValue(database, 'datasync_last_pulled_at', '5');
  cdn.answers.getDiff = answer(talks({ id: '1' }, { id: null }));
  const cursors: unknown[] = [];
  for (let time = 0; time < 3; time++) {
    expect((await run())[0]).toBe('synced');
    cursors.push(await cursor());
  }
  expect(cursors).toEqual(['5', '5', String(now)]);
  expect(await getStorageValue(database, 'datasync_last_pulled_at_failed_runs')).toBe('0');
  expect(report.mock.calls.map(([, properties]) => properties)).toMatchObject([
    { context: { phase: 'talks', source: 'WATERMELON_DIFF', failedRecords: 1, failedRuns: 1 } },
    { context: { failedRuns: 2 } },
    { context: { failedRuns: 3, unrecoverable: true } },
  ]);
});

test('a first fill that breaks off begins anew, whatever is there already', async () => {
  vi.spyOn(client, 'query').mockResolvedValue({ data: { video: { id: '9', title: 'By a link' } } } as never);
  await fetchAndPersistVideoFromApi(database, '9');
  cdn.answers.getCurrent = answer({ ...talks({ id: '1', updated_at: now }), speakers: { created: [{ id: 'a' }] } });
  const { transaction } = database.connection;
  const full = new SqliteError('full', 'no room');
  vi.spyOn(database.connection, 'transaction').mockImplementationOnce(transaction).mockRejectedValueOnce(full);
  expect(await run()).toEqual(['error', expect.stringContaining('no room')]);
  expect(await database.connection.all('SELECT id FROM videos_from_sync')).toEqual([['1'], ['9']]);
  expect(await isDatabaseEmpty(database)).toBe(true);
  expect((await run())[0]).toBe('synced');
  expect([cdn.asked, await cursor()]).toEqual([['getCurrent', 'getCurrent'], String(now)]);
});

/** All that is stored of some kinds, as "<table> <id>". */
const KINDS = [
  'videos_from_sync',
  'ribbons',
  'ribbon_videos',
  'podcasts',
  'video_speakers_from_sync',
  'topics',
  'topic_tags',
];
async function stored() {
  const ids = await database.connection.all(
    KINDS.map((kind) => `SELECT '${kind} ' || id FROM ${kind}`).join(' UNION ALL '),
  );
  return new Set(ids.flat());
}

test('what a whole file no longer lists goes, but for what never came from there', async () => {
  vi.spyOn(ErrorTracker, 'logError').mockReturnValue();
  const fetchTalk = (id: string) => {
    const video = { id, title: 'By a link', speakers: { nodes: [{ id: 's' }] }, learningProductTopic: { id: 'own' } };
    vi.spyOn(client, 'query').mockResolvedValue({ data: { video } } as never);
    return fetchAndPersistVideoFromApi(database, id);
  };
  const [seeded = ''] = SEEDED_DUBBED_TALK_IDS;
  const rows = (...ids: readonly string[]) => ({ created: ids.map((id) => ({ id })) });
  const speakers = (...ids: readonly string[]) => ({ created: ids.map((id) => ({ id, video_id: id.split('_')[0] })) });
  const before = {
    videos: rows('1', '2', '3', '4', '5', '6', seeded),
    ribbons: rows('a', 'b'),
    ribbon_videos: rows('a_1', 'a_2'),
    podcasts: rows('p', 'q'),
    video_speakers: speakers('1_s', '1_t', '2_s', `${seeded}_s`),
    topics: rows('x', 'y'),
    topic_tags: rows('x', 'y'),
  };
  await fetchTalk('6'); // before the catalogue had it
  cdn.answers.getCurrent = answer(before);
  await run();
  await fetchTalk('9');
  const all = await stored();
  expect(all.size).toBe(24);

  const file = {
    videos: rows('1', '3', '4', '5', '6'),
    ribbons: {},
    ribbon_videos: rows('a_1'),
    podcasts: rows('p'),
    video_speakers: speakers('1_t'),
    topics: rows('x'),
    topic_tags: rows('x'),
  };
  cdn.answers.getCurrent = answer(file, now - DAY);
  await run();
  expect(await stored()).toEqual(all);
  cdn.answers.getCurrent = answer({ ...file, speakers: { created: [{}] } }, now + 1);
  await run();
  expect(await stored()).toEqual(all);
  cdn.answers.getCurrent = answer(file, now + 1);
  await run();
  const gone = [
    'videos_from_sync 2',
    `videos_from_sync ${seeded}`, // its dubs came with the app, the talk itself with the catalogue
    'ribbon_videos a_2',
    'podcasts q',
    'topics y',
    'topic_tags y',
    ...['1_s', '2_s', `${seeded}_s`].map((id) => `video_speakers_from_sync ${id}`),
  ];
  expect([...all].filter((row) => !gone.includes(String(row)))).toEqual([...(await stored())]);
  cdn.answers.getCurrent = answer({ ...file, videos: rows('1', '3', '4', '5') }, now + 2);
  await run();
  expect(await stored()).not.toContain('videos_from_sync 6');

  // So does what a base lacks, unless it is as old as what this app has.
  cdn.answers.getCurrent = undefined;
  const base = { ...file, videos: rows('1', '3', '4', '5'), ribbons: rows('a') };
  cdn.answers.getBase = answer(base, now + 2);
  await run();
  expect(await stored()).toContain('ribbons b');
  cdn.answers.getBase = answer(base, now + 3);
  await run();
  expect(await stored()).not.toContain('ribbons b');
});

test('a file with a part of the talks takes nothing away, until another says so a day later', async () => {
  const report = vi.spyOn(ErrorTracker, 'logError').mockReset();
  const all = Array.from({ length: 10 }, (_, index) => ({ id: `${index}` }));
  const ribbons = { created: [{ id: 'a' }, { id: 'b' }] };
  cdn.answers.getCurrent = answer({ ...talks(...all), ribbons });
  await run();
  const counts = async () =>
    (
      await database.connection.all('SELECT (SELECT count(*) FROM videos_from_sync), (SELECT count(*) FROM ribbons)')
    )[0];
  const serve = async (kept: typeof all, timestamp: number, day: number) => {
    vi.spyOn(Date, 'now').mockReturnValue(now + day * DAY);
    cdn.answers.getCurrent = answer(
      { videos: { created: kept, deleted: ['9'] }, ribbons: { created: [{ id: 'a' }] } },
      timestamp,
    );
    await run();
    return [...((await counts()) ?? []), await cursor()];
  };
  const untouched = [10, 2, String(now)];
  expect(await serve(all.slice(0, 3), now, 0)).toEqual(untouched);
  expect(await serve(all.slice(0, 3), now + 2, 0.9)).toEqual(untouched); // too soon
  expect(await serve(all.slice(0, 3), now, 3)).toEqual(untouched); // the same file again
  expect(await serve(all.slice(6), now + 3, 3)).toEqual(untouched); // others are missing
  expect(report).toHaveBeenCalledTimes(4);
  expect(await serve(all.slice(6, 9), now + 4, 5)).toEqual([3, 1, String(now + 4)]);
  vi.mocked(Date.now).mockRestore();
});

const ALL_RIBBONS = 'abcdefgh';
/**
 * The ribbons that the full file of an hour has rows of; without most talks `broken`, and in some hours `alone`, without a
 * diff; or there is none.
 */
type FullFile = (hour: number) => string | undefined;
const isBrokenForDays: FullFile = (hour) => (hour > 0 && hour < 60 ? 'broken' : 'cdefgh');
const isAloneTwice: FullFile = (hour) => (hour === 10 || hour === 40 ? 'broken, alone' : isBrokenForDays(hour));
test.each<[string, FullFile, readonly number[], string, ageOf?: (hour: number) => number]>([
  ['has gone', () => 'cdefgh', [0, 25], 'cdefgh'],
  ['is back', (hour) => (hour < 9 ? 'cdefgh' : ALL_RIBBONS), [0, 25], ALL_RIBBONS],
  [
    'is back, while it lacks other rows',
    (hour) => (hour < 9 ? 'cdefgh' : hour < 49 ? 'abefgh' : ALL_RIBBONS),
    [0, 25, 50],
    ALL_RIBBONS,
  ],
  ['has gone, and more with it', (hour) => (hour < 9 ? 'cdefgh' : 'efgh'), [0, 25, 50], 'efgh'],
  ['has gone, once there is a file again', (hour) => (hour === 25 ? undefined : 'cdefgh'), [0, 25, 50], 'cdefgh'],
  ['has gone, though the diffs are hours ahead', () => 'cdefgh', [0, 25], 'cdefgh', () => 3],
  ['has gone, though no newer file came', () => 'cdefgh', [0, 25], 'cdefgh', (hour) => hour],
  ['has gone, after days of broken files', isBrokenForDays, [0, 25, 50, 75], 'cdefgh'],
  ['has gone, after days of the same broken file', isBrokenForDays, [0, 25, 50, 75], 'cdefgh', (hour) => hour % 60],
  ['has gone, after days in which two diffs failed, too', isAloneTwice, [0, 10, 25, 40, 50, 75], 'cdefgh'],
])(
  'a full file that has the talks but few rows of ribbons comes once, and again a day later: what it lacked %s',
  async (_, has, fullFiles, left, ageOf = () => 0) => {
    vi.spyOn(ErrorTracker, 'logError').mockReturnValue();
    const clock = vi.spyOn(Date, 'now');
    const timeOf = (hour: number) => now + (hour * DAY) / 24;
    const missing = { ok: false, status: 503 };
    /** One comes every hour. */
    const talksOf = (hour: number) => Array.from({ length: 200 + hour }, (_, index) => ({ id: `${index}` }));
    const fileOf = (ribbons: string, hour: number) => {
      const rows = [...ribbons].flatMap((ribbon) => Array.from({ length: 30 }, (_, index) => ({ id: ribbon + index })));
      return answer({ ...talks(...talksOf(hour)), ribbon_videos: { created: rows } }, timeOf(hour));
    };
    const ribbonsLeft = async () =>
      (await database.connection.all('SELECT DISTINCT substr(id, 1, 1) FROM ribbon_videos ORDER BY 1')).join('');
    cdn.answers.getCurrent = fileOf(ALL_RIBBONS, -9);
    await run();
    // As the last release has left it.
    const noted = [{ seenAt: now - 2 * DAY, timestamp: now - 2 * DAY, talkIds: ['1'], counts: { ribbon_videos: 60 } }];
    await setStorageValue(database, 'datasync_missing_talks', JSON.stringify(noted));

    const asked: number[] = [];
    for (let hour = 0; hour < 100; hour++) {
      clock.mockReturnValue(timeOf(hour));
      const ribbons = has(hour);
      const isBroken = ribbons?.startsWith('broken');
      const hasDiff = !ribbons?.endsWith('alone');
      const known = ((Number(await cursor()) - now) / DAY) * 24;
      cdn.asked = [];
      cdn.answers = {
        getDiff: known < -8 || !hasDiff ? missing : answer(talks(...talksOf(hour).slice(200 + known)), timeOf(hour)),
        getCurrent:
          ribbons &&
          (isBroken ? answer(talks({ id: '1' }), timeOf(hour - ageOf(hour))) : fileOf(ribbons, hour - ageOf(hour))),
      };
      await run();
      if (cdn.asked.includes('getCurrent')) asked.push(hour);
      // No talk is passed over: an old file only lets the newest wait for the next diff.
      const [[count] = []] = await database.connection.all('SELECT count(*) FROM videos_from_sync');
      const isWaiting = asked.includes(hour) && !(isBroken && hasDiff);
      expect(200 + hour - Number(count)).toBeLessThanOrEqual(isWaiting ? 3 : 0);
      // Nothing goes on the word of one file.
      if (hour < 25) expect(await ribbonsLeft()).toBe(ALL_RIBBONS);
      if (hour === 25 && left === 'efgh') expect(await ribbonsLeft()).toBe('cdefgh');
    }
    clock.mockRestore();
    expect([asked, await ribbonsLeft()]).toEqual([fullFiles, left]);
  },
);

const sound = Array.from({ length: 3000 }, (_, index) => ({ id: `${index}` }));
test.each([
  ['no table', { videos: null, speakers: { created: [{ id: 'a' }] } }, 'synced', 0, true],
  ['no row in front', { videos: { created: [null, ...sound] } }, 'synced', 3000, false],
  [
    'a row that is a text, a list or without an id',
    { videos: { created: ['1', [], {}, { id: '' }, ...sound] } },
    'synced',
    3000,
    false,
  ],
  ['a list for a table', { videos: [{ id: '1' }], topics: { created: [{ id: 'a' }] } }, 'synced', 0, false],
  ['a row for a list', { videos: { created: { id: '1' }, updated: sound } }, 'synced', 3000, false],
  ['a text for all tables', 'soon', 'error', 0, false],
  ['a list for all tables', [{ id: '1' }], 'error', 0, false],
])('of a change set with %s only what is broken is lost', async (_, changes, result, stored, isDone) => {
  vi.spyOn(ErrorTracker, 'logError').mockReturnValue();
  await setStorageValue(database, 'datasync_last_pulled_at', '5');
  cdn.answers.getDiff = answer(changes as never);
  expect((await run())[0]).toBe(result);
  expect(await database.connection.all('SELECT count(*) FROM videos_from_sync')).toEqual([[stored]]);
  expect(await cursor()).toBe(isDone ? String(now) : '5');
});

test('translations come once for all who ask, in any language but English', async () => {
  const texts: string[] = [];
  const sync = (language: string) => syncTranslations(database, language, undefined, (text) => texts.push(text));
  cdn.answers.getTranslationCurrent = answer({ translations: { created: [{ id: '1', title: 'Um' }] } });
  cdn.answers.getTranslationDiff = answer({ translations: { created: [], updated: [], deleted: [] } }, now + 1);
  expect(await Promise.all(['EN', 'pt-BR', 'pt-br'].map(sync))).toEqual(['skipped', 'synced', 'synced']);
  expect(await sync('pt-br')).toBe('unchanged');
  expect(cdn.asked).toEqual(['getTranslationCurrent pt-br', `getTranslationDiff pt-br ${now}`]);
  expect(texts).toHaveLength(3);
  expect(await getStorageValue(database, 'translation_pt-br_last_pulled_at')).toBe(String(now + 1));

  // Some file stores refuse what isn't there.
  for (const status of [404, 403]) {
    const missing = { ok: false, status, problem: 'CLIENT_ERROR' };
    cdn.answers = { getTranslationCurrent: missing, getTranslationDiff: missing, getTranslationBase: missing };
    expect([await sync('kk'), await sync('pt-br')]).toEqual(['unchanged', 'unchanged']);
  }
  cdn.answers.getTranslationBase = { ok: false, status: 500, problem: 'SERVER_ERROR' };
  expect(await sync('pt-br')).toBe('error');
});
