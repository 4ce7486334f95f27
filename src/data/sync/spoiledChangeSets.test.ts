import { expect, test, vi } from 'vitest';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { createHomeDataResolver } from '@/home/homeData';
import { formatDate, formatTimeAgo } from '@/i18n/format/formatDate';
import { cardLabel } from '@/talks/cards/card';
import { type Chance, chanceOf } from '../../../services/catalogue/chance';
import { openTestDatabase } from '../database/testDatabase';

const cdn = vi.hoisted(() => ({
  diff: undefined as unknown,
  current: undefined as unknown,
  base: undefined as unknown,
}));
const file = (data: unknown) => (data === undefined ? { ok: false, status: 404 } : { ok: true, status: 200, data });
vi.mock('./api', () => ({
  dataSyncApi: {
    getDiff: async () => file(cdn.diff),
    getCurrent: async () => file(cdn.current),
    getBase: async () => file(cdn.base),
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
function spoil(file: Record<string, unknown>, chance: Chance): void {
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
});

const DAY = 24 * 3_600_000;
/** Each kind of row with the kinds that it refers to. */
const REFERENCES = {
  videos: [],
  ribbons: [],
  ribbon_videos: ['ribbon_id', 'video_id'],
  podcasts: [],
  podcast_episodes: ['podcast_id'],
  video_speakers: ['video_id', 'speaker_id'],
  video_topic_tags: ['video_id', 'topic_tag_id'],
  related_videos: ['video_id', 'related_video_id'],
  video_languages: ['video_id', 'language_id'],
} as const;
type Kind = keyof typeof REFERENCES;
const ALL_KINDS = Object.keys(REFERENCES) as Kind[];
type Version = Readonly<Record<Kind, ReadonlyMap<string, Row>>>;

/** A catalogue some time after another: rows have come, gone and changed. */
function nextVersion(before: Version | undefined, chance: Chance): Version {
  const rowsOf = (kind: Kind) => {
    const rows = new Map(before?.[kind]);
    for (const id of rows.keys()) if (chance.next() < 0.15) rows.delete(id);
    for (let left = 8; left > 0; left--) {
      const references = REFERENCES[kind].map((column) => [column, `${chance.whole(1, 12)}`] as const);
      const id = references.map(([, value]) => value).join('_') || `${chance.whole(1, 12)}`;
      const text = `${chance.whole(1, 1e6)}`;
      rows.set(id, { id, title: text, index: chance.whole(0, 9), ...Object.fromEntries(references) });
    }
    return rows;
  };
  return Object.fromEntries(ALL_KINDS.map((kind) => [kind, rowsOf(kind)])) as unknown as Version;
}

function changesBetween(before: Version | undefined, after: Version) {
  const ofKind = (kind: Kind) => ({
    created: [...after[kind].values()].filter(({ id, title }) => before?.[kind].get(`${id}`)?.title !== title),
    deleted: [...(before?.[kind].keys() ?? [])].filter((id) => !after[kind].has(id)),
  });
  return Object.fromEntries(ALL_KINDS.map((kind) => [kind, ofKind(kind)]));
}

/** Loses tables or the ends of them, brings rows twice, or holds something odd. */
function damage(file: { changes: ReturnType<typeof changesBetween>; timestamp: number }, chance: Chance) {
  for (const kind of ALL_KINDS) {
    const { created = [], deleted = [] } = file.changes[kind] ?? {};
    const fate = chance.next();
    if (fate < 0.1) delete file.changes[kind];
    else if (fate < 0.3) file.changes[kind] = { created: created.slice(0, chance.whole(0, created.length)), deleted };
    else if (fate < 0.4) file.changes[kind] = { created: [...created, ...created], deleted };
  }
  if (chance.next() < 0.5) spoil(file, chance);
  return file;
}

test('whatever came before, one sound full file that comes twice leaves what a new app would have', async () => {
  for (const method of ['log', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {});
  vi.spyOn(ErrorTracker, 'logError').mockReturnValue();
  const clock = vi.spyOn(Date, 'now');
  const chance = chanceOf('full files');
  const [database, fresh] = [await openTestDatabase(), await openTestDatabase()];
  const tables = new Map<string, string>();
  for (const kind of ALL_KINDS) {
    const [[table]] = (await database.connection.all(
      "SELECT name FROM sqlite_master WHERE type = 'table' AND name IN (?1, ?1 || '_from_sync')",
      [kind],
    )) as [[string]];
    const columns = (await database.connection.all(`SELECT name FROM pragma_table_info('${table}')`)).flat();
    const compared = columns.filter((name) => !/_at$|dubbed|subtitles_metadata|16x9/.test(String(name)));
    tables.set(table, compared.map((name) => `"${name}"`).join());
  }
  const contentOf = async (each: typeof database) =>
    Promise.all(
      [...tables].map(([table, columns]) => each.connection.all(`SELECT ${columns} FROM ${table} ORDER BY id`)),
    );

  for (let round = 0; round < 500; round++) {
    for (const each of [database, fresh]) {
      for (const table of [...tables.keys(), 'storage']) await each.connection.run(`DELETE FROM ${table}`);
    }
    let now = NOW;
    const sync = (each = database) => {
      clock.mockReturnValue(now);
      return syncTalks(each, 'en', undefined, undefined, { forceCheck: true });
    };
    const versions = [nextVersion(undefined, chance)];
    for (let left = 3; left > 0; left--) versions.push(nextVersion(versions.at(-1), chance));
    const [last] = versions.slice(-1) as [Version];
    const fileOf = (place: number, since?: number) => ({
      changes: changesBetween(since === undefined ? undefined : versions[since], versions[place] ?? last),
      timestamp: NOW - DAY + place,
    });
    for (let left = chance.whole(1, 5); left > 0; left--) {
      now += chance.whole(0, DAY);
      const place = chance.whole(0, 3);
      Object.assign(cdn, { diff: undefined, current: undefined, base: undefined });
      const source = chance.pick(['diff', 'current', 'current', 'base'] as const);
      const since = source === 'diff' ? chance.whole(0, place) : undefined;
      cdn[source] = damage(structuredClone(fileOf(place, since)), chance);
      await sync();
    }
    const sound = fileOf(3);
    Object.assign(cdn, { diff: undefined, current: sound, base: undefined });
    await sync();
    now += DAY;
    cdn.current = { ...sound, timestamp: NOW };
    await sync();
    await sync(fresh);
    expect(await contentOf(database), `round ${round}`).toEqual(await contentOf(fresh));
  }
  clock.mockRestore();
});
