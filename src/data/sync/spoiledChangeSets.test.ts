import { expect, test, vi } from 'vitest';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { createHomeDataResolver } from '@/home/homeData';
import { formatDate, formatTimeAgo } from '@/i18n/format/formatDate';
import { cardLabel } from '@/talks/cards/card';
import { type Chance, chanceOf } from '../../../services/catalogue/chance';
import { openTestDatabase } from '../database/testDatabase';

const cdn = vi.hoisted(() => ({ diff: undefined as unknown, current: undefined as unknown }));
const file = (data: unknown) => (data === undefined ? { ok: false, status: 404 } : { ok: true, status: 200, data });
vi.mock('./api', () => ({
  dataSyncApi: {
    getDiff: async () => file(cdn.diff),
    getCurrent: async () => file(cdn.current),
    getBase: async () => file(undefined),
  },
}));
vi.mock('./newestBackfill', () => ({ backfillNewestVideos: async () => false }));

import { syncTalks } from './runs';

type Row = Readonly<Record<string, unknown>>;

/** The table of each kind of row, and a column to know a row by. */
const KINDS = {
  videos: ['videos_from_sync', 'title'],
  speakers: ['speakers_from_sync', 'name'],
  ribbons: ['ribbons', 'title'],
  ribbon_videos: ['ribbon_videos', 'video_id'],
  podcasts: ['podcasts', 'title'],
} as const;
const NOW = Date.now();
const ODD = [
  null,
  'soon',
  '',
  0,
  -1,
  0.5,
  1.7e18,
  true,
  false,
  [],
  {},
  [null],
  { id: null },
  [{ id: 7 }],
  'x'.repeat(9999),
];

const list = (count: number, row: (index: number) => Row) => ({
  created: Array.from({ length: count }, (_, index) => row(index + 10)),
  updated: [],
  deleted: ['gone'],
});

const wholeFile = () => ({
  changes: {
    videos: list(8, (n) => ({
      id: `${n}`,
      title: `Talk ${n}`,
      slug: `talk_${n}`,
      speaker_name: 'Ada',
      duration: 600 + n,
      published_timestamp: NOW - n * 1e9,
      filmed_timestamp: NOW - n * 2e9,
      dubbed_streams: { fr: 'https://media.vyk.example/fr.m3u8' },
      has_dubbed_streams: true,
    })),
    speakers: list(2, (n) => ({ id: `${n}`, name: `Speaker ${n}`, bio: '' })),
    ribbons: list(2, (n) => ({ id: n === 10 ? 'newest' : `${n}`, index: n, title: `Ribbon ${n}`, type: 'playlist' })),
    ribbon_videos: list(8, (n) => ({ id: `${n}`, index: n, ribbon_id: n % 2 ? 'newest' : '11', video_id: `${n}` })),
    podcasts: list(2, (n) => ({ id: `${n}`, index: n, title: `Show ${n}`, last_published: NOW })),
  },
  timestamp: NOW,
});

type Place = readonly [owner: Record<string, unknown>, key: string, depth: number];

const placesIn = (owner: Record<string, unknown>, depth = 0): Place[] =>
  Object.entries(owner).flatMap(([key, value]): Place[] => [
    [owner, key, depth],
    ...(typeof value === 'object' && value !== null ? placesIn(value as typeof owner, depth + 1) : []),
  ]);

/** Puts something odd at a few places: half of them within rows, half in what holds them. */
function spoil(file: ReturnType<typeof wholeFile>, chance: Chance): void {
  for (let left = chance.whole(1, 6); left > 0; left--) {
    const isInRow = chance.next() < 0.5;
    const places = placesIn(file).filter(([, , depth]) => depth > 3 === isInRow);
    if (places.length === 0) continue;
    const [owner, key] = chance.pick(places);
    owner[key] = structuredClone(chance.pick(ODD));
  }
}

test('whatever a change set brings, the app starts, what was sound arrives, and a sound file brings the rest', async () => {
  for (const method of ['log', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {});
  vi.spyOn(ErrorTracker, 'logError').mockReturnValue();
  const chance = chanceOf('odd change sets');
  const database = await openTestDatabase();
  const resolveHome = createHomeDataResolver(database);
  const sync = () => syncTalks(database, 'en', undefined, undefined, { forceCheck: true });

  /** The rows that the database lacks, or has otherwise. */
  async function lost(isSent: (kind: keyof typeof KINDS, row: Row) => boolean) {
    const changes = wholeFile().changes;
    const missing: Row[] = [];
    for (const kind of Object.keys(KINDS) as (keyof typeof KINDS)[]) {
      const [table, column] = KINDS[kind];
      const stored = new Map(
        (await database.connection.all(`SELECT id, ${column} FROM ${table}`)) as [string, string][],
      );
      missing.push(
        ...changes[kind].created.filter((row) => isSent(kind, row) && stored.get(`${row.id}`) !== row[column]),
      );
    }
    return missing;
  }

  for (let round = 0; round < 400; round++) {
    for (const [table] of Object.values(KINDS)) await database.connection.run(`DELETE FROM ${table}`);
    await database.connection.run("INSERT OR REPLACE INTO storage VALUES ('datasync_last_pulled_at', '5', 1, 1)");
    const spoiled = wholeFile();
    spoil(spoiled, chance);
    cdn.diff = spoiled;
    cdn.current = undefined;
    await sync();
    const sent = spoiled.changes as Partial<typeof spoiled.changes> | null;
    const isSound = (kind: keyof typeof KINDS, row: Row) => {
      const rows: unknown = sent?.[kind]?.created;
      return Array.isArray(rows) && rows.some((each) => JSON.stringify(each) === JSON.stringify(row));
    };
    expect(await lost(isSound), JSON.stringify(spoiled)).toEqual([]);

    const home = await resolveHome(['10', '11']);
    const talks = [
      ...home.videosFromNewest,
      ...Object.values(home.ribbonContents).flat(),
      ...home.userRecommendedVideos,
    ];
    for (const talk of talks) {
      expect(talk.duration, JSON.stringify(talk)).toBeTypeOf('number');
      cardLabel({ ...talk, video: talk });
      formatTimeAgo(talk.publishedTimestamp);
      formatDate(talk.filmedTimestamp);
    }

    cdn.diff = undefined;
    cdn.current = { ...wholeFile(), timestamp: NOW + 1 };
    expect(await sync()).toBe('synced');
    expect(await lost(() => true), JSON.stringify(spoiled)).toEqual([]);
  }
}, 120_000);
