/*
 * Sends small change sets through applySyncChanges and reads the tables back with plain SQL, so
 * mapping, batching and error handling are tested together. The database is opened anew before
 * each test, and both helpers use whichever one is current. Most tests apply twice: the first call
 * lays down rows, the second shows what an update changes or keeps. The last test leaves the
 * database aside and checks batch sizes and pauses directly.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { toSqliteError } from '@/platform/sqlite/engine';
import type { LiveStoreDatabase } from '../database/schema';
import { getStorageValue } from '../database/storage';
import { openTestDatabase } from '../database/testDatabase';
import { findVideoById } from '../queries/videos';
import { applySyncChanges, SEEDED_DUBBED_TALK_IDS } from './apply';
import { getSafeBatchSize, processInBatches } from './batches';
import type { SyncPayload } from './changeSet';

let database: LiveStoreDatabase;
const apply = async (changes: SyncPayload['changes']) => (await applySyncChanges(database, { changes })).failedRecords;
const all = (sql: string) => database.connection.all(sql);

beforeEach(async () => {
  database = await openTestDatabase();
  // Several tests provoke failures that applying logs, so the console is kept quiet.
  for (const method of ['log', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {});
});
afterEach(() => vi.useRealTimers());

test('rows come under short and long names, deletions last; unknown tables are left alone', async () => {
  const failed = await apply({
    videos: { created: [{ id: '1', title: 'old' }, { id: '2' }], deleted: ['2'] },
    videos_from_sync: { updated: [{ id: '1', title: 'new' }, { id: '2' }] },
    videos_from_cache: { created: [{ id: '2', title: 'cached' }] },
    related_videos_from_cache: { created: [{ id: '1' }] },
    'storage" (id) VALUES (1); --': { created: [{ id: '1' }] },
    storage: { created: [{ id: 'a', value: '1' }, { id: 'b' }], updated: [{ id: 'a', value: '2' }] },
  });
  expect(failed).toBe(1); // the key without a value
  // Both video names lead to this table, and created rows of either come before updated ones, so
  // "new" wins. Row 2 is written by both lists, then deleted.
  expect(await all('SELECT id, title FROM videos_from_sync')).toEqual([['1', 'new']]);
  expect((await findVideoById(database, '2'))?.title).toBe('cached');
  // The key without a value fails the batch of three, which is split into two and one. The first
  // half is written first, so 2 still lands after 1.
  expect(await getStorageValue(database, 'a')).toBe('2');
  // This table is left out of SYNC_TABLES, so its rows are skipped and don't count as failed.
  expect(await all('SELECT count(*) FROM related_videos_from_cache')).toEqual([[0]]);
});

test('a row that cannot be stored is counted and holds up no other', async () => {
  const created = Array.from({ length: 120 }, (_, index) => ({ id: `${index}`, title: `${index}`, updated_at: 5 }));
  await apply({ videos: { created } });
  const updated = created.map((row) => ({ ...row, title: 'new' }));
  const failed = await apply({
    videos: {
      updated: [...updated.slice(0, 60), { id: null }, { id: '7', title: { no: 'text' } }, ...updated.slice(60)],
    },
  });
  // The null id is sifted out by isRow before any write; the object as title fails in the batch
  // and is halved down until it stands alone.
  expect(failed).toBe(2);
  expect(await all("SELECT count(*) FROM videos_from_sync WHERE title = 'new'")).toEqual([[120]]);
  // Rows of the batch that failed were written in parts, and count as written now.
  const [[young]] = (await all('SELECT count(*) FROM videos_from_sync WHERE updated_at > 5')) as [[number]];
  // All 121 remaining rows shared the first, failed batch, so each good one was written by a
  // halved write, which replaces its 5 with the time of applying.
  expect(young).toBe(120);
});

test('one bad row in a thousand costs a few transactions, not a thousand', async () => {
  const transaction = vi.spyOn(database.connection, 'transaction');
  const created = Array.from({ length: 3000 }, (_, index) => ({
    id: `${index}`,
    name: index % 1000 === 500 ? {} : 'a',
  }));
  expect(await apply({ topics: { created } })).toBe(3);
  expect(await all('SELECT count(*) FROM topics')).toEqual([[2997]]);
  // Halving 1000 rows down to one takes ten steps of two writes each: at most 21 transactions a
  // batch, 63 for the three.
  expect(transaction.mock.calls.length).toBeLessThan(100);
});

// In a browser a full disk shows as a failure to write.
test.each([
  ['full', 13],
  ['not writable', 10],
])('a disk that is %s is no fault of the rows', async (_, resultCode) => {
  // Both codes must give a reason other than 'failed'. Otherwise the row would be counted and
  // apply would resolve with 1 instead of rejecting.
  const failure = toSqliteError({ resultCode, message: 'no room' });
  vi.spyOn(database.connection, 'transaction').mockRejectedValue(failure);
  await expect(apply({ videos: { created: [{ id: '1' }] } })).rejects.toThrow('no room');
});

test('dubbed streams change only with rows that bring some, and shipped dubs stay', async () => {
  const [seeded = ''] = SEEDED_DUBBED_TALK_IDS;
  const dubbed = { has_dubbed_streams: true, dubbed_streams: { fr: 'a' }, subtitles_metadata_url: 'm' };
  const ids = ['1', '2', '3', seeded];
  await apply({ videos: { created: ids.map((id) => ({ id, ...dubbed })) } });
  await apply({
    videos: {
      updated: [
        { id: '1', title: 'silent' },
        { id: '2', has_dubbed_streams: false },
        { id: '3', dubbed_streams: { es: 'b' } },
        { id: '3', title: 'twice' },
        { id: seeded, has_dubbed_streams: false, dubbed_streams: { de: 'c' } },
      ],
    },
  });
  const rows = await all('SELECT id, has_dubbed_streams, dubbed_streams, title FROM videos_from_sync ORDER BY rowid');
  // Row 2 takes the false flag but keeps its streams. Row 3 comes twice, and its second, silent
  // row must not undo the first. The seeded talk takes new streams yet keeps its flag.
  expect(rows).toEqual([
    ['1', 1, '{"fr":"a"}', 'silent'],
    ['2', 0, '{"fr":"a"}', ''],
    ['3', 1, '{"es":"b"}', 'twice'],
    [seeded, 1, '{"de":"c"}', ''],
  ]);
});

test('a translation keeps the texts that its update leaves out, whatever the rows beside it bring', async () => {
  const texts = { title: 'Un', description: 'Deux', speaker_name: 'Ada' };
  await apply({ translations: { created: ['1', '2', '3'].map((id) => ({ id, ...texts })) } });
  // The three rows bring different fields but share one batch, so none may blank a neighbour's
  // text. An explicit null, here under a camel-case name, does clear the field.
  await apply({
    translations: {
      updated: [
        { id: '1', title: 'Uno' },
        { id: '2', ...texts, description: 'Dos' },
        { id: '3', speakerName: null },
      ],
    },
  });
  expect(await all('SELECT title, description, speaker_name FROM video_translations ORDER BY id')).toEqual([
    ['Uno', 'Deux', 'Ada'],
    ['Un', 'Dos', 'Ada'],
    ['Un', 'Deux', null],
  ]);
});

test('what was taken back goes, what the app itself filled in stays', async () => {
  const text = { id: '1', video_id: '7', language_id: 'fr', title: 'Un', description: 'Deux' };
  await apply({ translations: { created: [text] }, podcasts: { created: [{ id: '1', title: 'a' }] } });
  // The created row brings no picture, so what is found here was put in while applying.
  const [[picture]] = (await all('SELECT image_url_16x9 FROM podcasts')) as [[string]];
  expect(picture).toContain('16x9');
  await apply({
    translations: { updated: [{ ...text, description: null }] },
    podcasts: { updated: [{ id: '1', title: 'b', image_url_16x9: 'other' }] },
  });
  expect(await all('SELECT title, description FROM video_translations')).toEqual([['Un', null]]);
  expect(await all('SELECT title, image_url_16x9 FROM podcasts')).toEqual([['b', picture]]);
});

test('the interface has its turn between batches', async () => {
  // The limit is 900 bound values: 21 fields give 42 rows, rounded down. Zero fields count as one,
  // and 2000 fields still give one row.
  expect([18, 21, 9, 4, 1, 0, 2000].map((fields) => getSafeBatchSize(1000, fields))).toEqual([
    50, 42, 100, 225, 900, 900, 1,
  ]);
  const pauses = vi.spyOn(globalThis, 'setTimeout');
  // Clearing the spy in each batch leaves only the waits just before it. With 31 items,
  // visitWithBreaks stays below the 100 at which it would take a break of its own.
  const batches = await processInBatches(Array(31).fill(0), 1, (batch, start) => {
    const waited = pauses.mock.calls.map(([, ms]) => ms);
    pauses.mockClear();
    return batch.length === 1 && waited.length > 0 ? `${start + 1}: ${waited}` : '';
  });
  // Batch 30 is a multiple of 3 as well, but the long pause is checked first and replaces the
  // short one.
  expect(batches.filter(Boolean)).toEqual([
    ...[3, 6, 9, 12, 15, 18, 21, 24, 27].map((batch) => `${batch}: 0`),
    '30: 1',
  ]);
});
