/*
 * Checks the generated catalogue and the database made from it. The first two tests read one
 * catalogue, loaded for a fixed moment, and look at its mix of talks, its order and its links. The
 * later tests load what they need for that same moment: they replay a diff on the shipped rows,
 * compare the committed database byte by byte, and build thousands of talks twice. Nothing depends
 * on the real clock, so exact counts can stand in the expectations.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { VOCARI_SEED_TALKS } from '@/data/dubbing/seedTalks';
import { loadCatalogue, loadShippedTables } from './index';
import { databaseOf } from './shippedDatabase';
import { DAY_MS } from './talk';

/**
 * Months count from 0, so this is 5 March 2027, 17:00 UTC. The catalogue itself works with the
 * midnight before it.
 */
const now = Date.UTC(2027, 2, 5, 17);
const catalogue = loadCatalogue({ now });
const { tables, facts } = catalogue;
/**
 * Talks that only GraphQL knows are in `tables.videos` too, but with `isInSync` false, so the
 * counts below start from this narrower list.
 */
const synced = tables.videos.filter((talk) => facts.get(talk.id)?.isInSync);
const ribbonTalks = (id: string) =>
  tables.ribbon_videos.filter((link) => link.ribbon_id === id).map((link) => link.video_id);

test('the catalogue holds every kind of talk that the app must cope with', () => {
  const count = (isCounted: (talk: (typeof synced)[number]) => boolean) => synced.filter(isCounted).length;
  // Measured from 17:00, while the catalogue's day starts at midnight: a talk published at that
  // midnight is 17/24, or about 0.71 days old, and counts as from today.
  const ageDays = (talk: (typeof synced)[number]) => (now - talk.published_timestamp) / DAY_MS;
  expect({
    talks: synced.length,
    asShortAsTheClip: count((talk) => talk.duration === 60),
    underSix: count((talk) => talk.duration >= 180 && talk.duration <= 360) > 4,
    underTwelve: count((talk) => talk.duration > 360 && talk.duration <= 720) > 4,
    underEighteen: count((talk) => talk.duration > 720 && talk.duration <= 1080) > 4,
    longer: count((talk) => talk.duration > 1080) > 4,
    fromToday: count((talk) => ageDays(talk) >= 0 && ageDays(talk) < 1),
    fromTheFuture: count((talk) => ageDays(talk) < 0),
    yearsOld: count((talk) => ageDays(talk) > 1500) > 4,
    onYouTube: count((talk) => talk.media_type === 'youtube' && talk.youtube_identifier !== '' && talk.url === ''),
    withoutPicture: count((talk) => talk.image_url === ''),
    withoutSpeaker: count((talk) => talk.speaker_name === ''),
    withEntity: count((talk) => /&\w+;/.test(talk.title)),
    withLongTitle: count((talk) => talk.title.length === 130),
    knownToGraphqlOnly: tables.videos.filter((talk) => !synced.includes(talk)).map((talk) => facts.get(talk.id)?.type),
    topics: tables.topics.length,
    podcasts: tables.podcasts.length,
    episodes: tables.podcast_episodes.length,
  }).toEqual({
    talks: 82,
    asShortAsTheClip: 3,
    underSix: true,
    underTwelve: true,
    underEighteen: true,
    longer: true,
    fromToday: 1,
    fromTheFuture: 0,
    yearsOld: true,
    onYouTube: 2,
    withoutPicture: 1,
    withoutSpeaker: 1,
    withEntity: 1,
    withLongTitle: 1,
    knownToGraphqlOnly: ['Quenda Original', 'VYK Talk'],
    topics: 7,
    podcasts: 6,
    episodes: 30,
  });
  const dubbed = new Map(tables.videos.map((talk) => [talk.id, talk.dubbed_streams]));
  for (const { id, playerData } of VOCARI_SEED_TALKS) expect(dubbed.get(id)).toEqual(playerData.dubbedVideoStreams);
});

test('ribbons come in their order, the newest talks first, and every link leads somewhere', () => {
  expect(tables.ribbons.map((ribbon) => ribbon.id)).toEqual(['newest', '60', '167', '303', '304', '318']);
  expect(tables.ribbons.some((ribbon) => ribbon.type === 'videos')).toBe(false);
  // The sort is stable, as is the one that fills the ribbon, so talks of the same moment keep
  // their table order in both. The 25 must equal `NEWEST_TALKS`.
  const newest = [...synced].sort((a, b) => b.published_timestamp - a.published_timestamp).slice(0, 25);
  expect(ribbonTalks('newest')).toEqual(newest.map((talk) => talk.id));
  for (const { id } of tables.ribbons) expect(ribbonTalks(id).length, id).toBeGreaterThan(5);

  for (const [table, rows] of Object.entries(tables)) {
    // The diff finds rows by id within a table, so a second row with the same id would hide the
    // first.
    expect(new Set(rows.map((row: { id: string }) => row.id)).size, `${table} has ids twice`).toBe(rows.length);
  }
  const ids = (rows: readonly { readonly id: string }[]) => new Set(rows.map((row) => row.id));
  // Should one of these sets be undefined, `!talks?.has(...)` is true for every link, and the test
  // fails instead of passing unnoticed.
  const [talks, speakers, tags, languages] = [tables.videos, tables.speakers, tables.topic_tags, tables.languages].map(
    ids,
  );
  // Gathers the broken rows themselves, so that a failure shows which links lead nowhere. A talk
  // related to itself counts as broken too.
  const lost = [
    ...tables.ribbon_videos.filter((link) => !talks?.has(link.video_id)),
    ...tables.related_videos.filter(
      (link) => !talks?.has(link.related_video_id) || link.related_video_id === link.video_id,
    ),
    ...tables.video_speakers.filter((link) => !speakers?.has(link.speaker_id)),
    ...tables.video_topic_tags.filter((link) => !tags?.has(link.topic_tag_id)),
    ...tables.video_languages.filter((link) => !languages?.has(link.language_id)),
    ...tables.translations.filter((text) => !talks?.has(text.video_id) || !languages?.has(text.language_id)),
  ];
  expect(lost).toEqual([]);
});

test.each([{ talks: undefined }, { talks: 300 }])(
  'the diff turns what shipped into what there is now: $talks',
  (size) => {
    const catalogue = loadCatalogue({ ...size, now });
    const { tables } = catalogue;
    // The versions are the first cursor, the export and today; the middle one is not needed here.
    const [firstCursor = 0, , current] = catalogue.versions;
    // Loaded without the size, because the app ships with the sample talks alone: with 300 talks,
    // the diff has to bring all the others.
    const shipped = loadShippedTables({ now });
    // A new app begins a week before its newest talk, the dubbed ones that it knows by itself left aside.
    const own = new Set(VOCARI_SEED_TALKS.map((talk) => talk.id));
    const newest = Math.max(...shipped.videos.filter((talk) => !own.has(talk.id)).map((talk) => talk.updated_at));
    expect(newest - 7 * DAY_MS).toBe(firstCursor);

    for (const [name, rows] of Object.entries(shipped)) {
      // Plays the app's part: begins with the shipped rows, drops the deleted ids, then lays every
      // row stamped after the cursor over them.
      const state = new Map<string, object>(rows.map((row: { id: string }) => [row.id, row]));
      for (const { table, id } of catalogue.deleted) if (table === name) state.delete(id);
      const now = tables[name as keyof typeof tables];
      // A row that did not change keeps its old stamp. If it differed and still had that stamp, it
      // would be skipped here and the comparison below would fail.
      for (const row of now) if (row.updated_at > firstCursor) state.set(row.id, row);
      // Equal numbers rule out leftover rows, and the next line finds each current row in the
      // state; only together do they prove both sides the same.
      expect([...state.values()].length, name).toBe(now.length);
      for (const row of now) expect(state.get(row.id)).toEqual(row);
    }
    expect(tables.videos.filter((talk) => talk.created_at === current).length).toBeGreaterThan(10);
    // This talk shipped and was withdrawn later, so the diff must name it as deleted.
    expect(catalogue.deleted).toContainEqual({ table: 'videos', id: '71060', at: current });
  },
);

test('the committed database is the one that the generator makes, whatever the day', async () => {
  const made = await databaseOf(loadShippedTables({ now }));
  const committed = readFileSync('assets/db/vyk_livestore.db');
  // `Buffer.compare` gives 0 only for equal bytes, and keeps a failure down to one number and the
  // hint.
  expect(Buffer.compare(made, committed), 'run `npm run catalogue` and commit the file').toBe(0);
});

test('thousands of talks take seconds, and come out the same each time', () => {
  const start = process.cpuUsage();
  const { tables: many } = loadCatalogue({ talks: 7000, now });
  // `cpuUsage` counts microseconds, so this allows 10,000 ms of the processor's time; time spent
  // waiting does not count.
  expect(process.cpuUsage(start).user / 1_000).toBeLessThan(10_000);
  const links = [many.video_speakers, many.video_topic_tags, many.video_languages, many.related_videos];
  expect(links.reduce((sum, rows) => sum + rows.length, 0)).toBeGreaterThan(180_000);
  const again = loadCatalogue({ talks: 7000, now }).tables;
  // Text also compares the order of rows and of their fields, which `toEqual` would not do for
  // fields.
  expect(JSON.stringify(again.related_videos)).toBe(JSON.stringify(many.related_videos));
  expect(JSON.stringify(again.videos)).toBe(JSON.stringify(many.videos));
});
