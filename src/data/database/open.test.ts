/*
 * Tests the opening of the content database from one app start to the next. `start` imports the
 * modules afresh while files and key-value pairs outlive it; `run` builds on it to open the
 * database, look at something and close it again. `fileOf` turns a script into the bytes of a
 * file, which a test hands over as the shipped copy or puts in place itself. State left by one run
 * is what the next one is checked against, so the order of steps inside a test matters, and
 * `beforeEach` clears that state between tests.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { schemaScript } from './ddl';
import type { LiveStoreDatabase } from './schema';
import { Errors, getDatabaseSetupErrorKey } from './setupError';

/**
 * Vitest lifts `vi.mock` above the imports, so what its factory uses has to be lifted too. The
 * object stays the same across `resetModules`; a test swaps `copy`, which is read at each call.
 */
const shipped = vi.hoisted(() => ({ copy: null as Uint8Array | null }));
vi.mock('./shippedCopy', () => ({
  shippedCopy() {
    if (!shipped.copy) throw new Error('not packaged');
    return shipped.copy;
  },
}));
const reports = vi.hoisted(() => vi.fn());
vi.mock('@/core/errorTracker/ErrorTracker', () => ({ ErrorTracker: { logError: reports } }));
for (const level of ['log', 'info', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});

const OLD_FILE = 'vyk_watermelon.db';

/** The app is started anew: files and key-value pairs stay, everything in memory is gone. */
async function start() {
  // Without this the second import would give the same `open.ts`, with `handle` still set, and no
  // file would be opened again.
  vi.resetModules();
  const { getDatabase } = await import('./open');
  const { sqlite } = await import('@/platform/sqlite');
  const { keyValue } = await import('@/platform/keyValue');
  return { getDatabase, sqlite, keyValue, front: await import('./front') };
}

/** One whole run of the app: opens, looks, ends. */
async function run<T>(look: (database: LiveStoreDatabase) => Promise<T>): Promise<T> {
  const database = await (await start()).getDatabase();
  // The opener answers with an error instead of rejecting; thrown here, it fails the test or meets
  // its `rejects`.
  if (database instanceof Error) throw database;
  const seen = await look(database);
  await database.connection.close();
  return seen;
}

/** What a script leaves in a file. */
async function fileOf(script: string): Promise<Uint8Array> {
  const { sqlite } = await start();
  const connection = await sqlite.open('scratch.db');
  await connection.exec(script);
  const bytes = await connection.export();
  await connection.close();
  // The name is used again by the next call, whose CREATE statements need an empty file.
  await sqlite.remove('scratch.db');
  return bytes;
}

/**
 * SQLite's own indexes for text primary keys are named `sqlite_autoindex_…`; the filter keeps them
 * out of the counts. "notnull" is quoted because it is also a keyword.
 */
const structureOf = ({ connection }: LiveStoreDatabase) =>
  connection.all(`SELECT type, name, (SELECT group_concat(name || type || "notnull") FROM pragma_table_info(s.name))
    FROM sqlite_schema s WHERE name NOT LIKE 'sqlite_%' ORDER BY type, name`);

beforeEach(async () => {
  const { sqlite, keyValue } = await start();
  await sqlite.remove('vyk_livestore.db');
  await sqlite.remove(OLD_FILE);
  await keyValue.remove(...(await keyValue.keys()));
  shipped.copy = null;
  reports.mockClear();
});

test('without the shipped catalogue the dubbed talks are there, and a second start changes nothing', async () => {
  const first = await run(async (database) => {
    const structure = await structureOf(database);
    expect(structure.filter(([type]) => type === 'table')).toHaveLength(28);
    // One for each `indexOn` in the schema. `runMigrations` makes the two on `has_dubbed_streams`
    // by hand as well; a differing name there would give 36.
    expect(structure.filter(([type]) => type === 'index')).toHaveLength(34);
    // With no shipped copy and no older file, these rows can come only from the seed.
    expect(await database.connection.all('SELECT count(*) FROM videos_from_cache')).toEqual([[29]]);
    return database.connection.export();
  });
  // Compares whole files byte for byte, so even a newly written `updated_at` would fail it.
  expect(Buffer.compare(await run(({ connection }) => connection.export()), first)).toBe(0);
});

test('the shipped file and one of an earlier version end with the same structure; rows stay', async () => {
  const expected = await run(structureOf);
  const older = schemaScript()
    .split('\n')
    .filter((line) => !/has_dubbed|subtitles_metadata|topic_tags|INDEX/.test(line))
    .join('\n');
  for (const script of [schemaScript(), older]) {
    await (await start()).sqlite.remove('vyk_livestore.db');
    shipped.copy = await fileOf(`${script} INSERT INTO topics VALUES ('1', 0, 'Tides', 1, 1)`);
    expect(await run(structureOf)).toEqual(expected);
    // With no copy left to fall back on, the row must come from the file that the run before left
    // behind.
    shipped.copy = null;
    expect(await run(({ connection }) => connection.all('SELECT name FROM topics'))).toEqual([['Tides']]);
  }
});

test('shows of a file without wide pictures get theirs', async () => {
  // Without the wide picture the table has eight columns, which the eight values of each row fill
  // in order.
  shipped.copy = await fileOf(`${schemaScript().replace('"image_url_16x9" TEXT, ', '')}
    INSERT INTO podcasts VALUES ('1', 0, 'Tides', '', '', 5, 1, 1), ('none', 1, 'Queues', '', '', 6, 1, 1);`);
  // Show '1' is in the table of thumbnails and gets a picture (0); 'none' is not and keeps NULL
  // (1).
  const shows = await run(({ connection }) => connection.all('SELECT id, image_url_16x9 IS NULL FROM podcasts'));
  expect(shows).toEqual([
    ['1', 0],
    ['none', 1],
  ]);
});

test('calls during an opening share it; a failed one is reported and forgotten', async () => {
  const { getDatabase, front, sqlite } = await start();
  // Rejects with a bare string, so the expectations below also cover its conversion to an Error.
  // Later calls reach the real `open`.
  const open = vi.spyOn(sqlite, 'open').mockRejectedValueOnce('database or disk is full');
  const [first, second] = await Promise.all([front.getDatabase(), getDatabase()]);
  expect(first).toBe(second);
  expect(first).toBeInstanceOf(Error);
  expect(getDatabaseSetupErrorKey(first)).toBe(Errors.SETUP_NO_ENOUGH_STORAGE);
  expect(reports).toHaveBeenCalledWith(first, {
    context: { message: 'database or disk is full', dbName: 'vyk_livestore' },
  });
  const database = await front.getLiveStoreDatabase();
  expect(database).not.toBeNull();
  expect(await getDatabase()).toBe(database);
  // One failed attempt and one that worked; the three calls after the failure and success add
  // none. Other files are filtered out.
  expect(open.mock.calls.flat().filter((name) => name === 'vyk_livestore.db')).toHaveLength(2);
});

test('a damaged file makes room for the shipped copy; one that cannot be opened for another reason stays', async () => {
  shipped.copy = await fileOf(`${schemaScript()} INSERT INTO topics VALUES ('1', 0, 'Tides', 1, 1)`);
  const topics = ({ connection }: LiveStoreDatabase) => connection.all('SELECT name FROM topics');
  // Makes the file differ from the shipped copy: 'Queues' means the file was kept, 'Tides' that it
  // was replaced.
  await run(({ connection }) => connection.exec(`UPDATE topics SET name = 'Queues'`));

  const { sqlite, getDatabase } = await start();
  const { SqliteError } = await import('@/platform/sqlite/error');
  vi.spyOn(sqlite, 'open').mockRejectedValueOnce(new SqliteError('inUse', 'another tab'));
  // Imported after `start`, so that it shares its modules with the `SqliteError` above; the copy
  // imported at the top belongs to an earlier set.
  const setupError = await import('./setupError');
  expect(setupError.getDatabaseSetupErrorKey(await getDatabase())).toBe(Errors.IN_USE);
  expect(await run(topics)).toEqual([['Queues']]);

  // The first 100 bytes are the SQLite header and stay, so the file still looks like a database
  // while its content is unreadable.
  const damaged = shipped.copy.slice().fill(7, 100);
  await (await start()).sqlite.place('vyk_livestore.db', damaged);
  expect(await run(topics)).toEqual([['Tides']]);

  // Damage further in shows only while the app runs: the next start begins anew.
  const whole = await fileOf(`${schemaScript()}
    WITH RECURSIVE numbers(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < 400)
      INSERT INTO topics SELECT n, 0, hex(zeroblob(999)), 1, 1 FROM numbers;`);
  // The 400 names of 1998 characters make up nearly all of the file, so this stretch hits rows of
  // `topics`, which the opening does not read but the query does.
  await (await start()).sqlite.place('vyk_livestore.db', whole.slice().fill(7, whole.length * 0.7, whole.length * 0.8));
  await expect(run(topics)).rejects.toMatchObject({ reason: 'corrupt' });
  expect(await run(topics)).toEqual([['Tides']]);

  // A copy that is damaged itself is tried once.
  shipped.copy = damaged;
  await (await start()).sqlite.place('vyk_livestore.db', damaged);
  expect(await (await start()).getDatabase()).toBeInstanceOf(Error);
});

test('failures are told apart by their text', () => {
  const keys = [new Error('disk I/O error'), 'ENOSPC: no space', undefined, 'Not enough free storage'].map(
    getDatabaseSetupErrorKey,
  );
  const { GENERIC, SETUP_NO_ENOUGH_STORAGE } = Errors;
  expect(keys).toEqual([GENERIC, SETUP_NO_ENOUGH_STORAGE, GENERIC, SETUP_NO_ENOUGH_STORAGE]);
});

test('lists of the earlier release are taken over once, without its sync positions', async () => {
  // The extra columns resemble nothing in the new tables and must not get in the way. Of 251 list
  // entries the one without an index cannot be stored, which leaves 250.
  const leaveOldFile = async (userListRow: string) => {
    const { sqlite } = await start();
    await sqlite.place(
      OLD_FILE,
      await fileOf(`
        CREATE TABLE user_lists (id, _changed, _status, title, type, created_at, updated_at, colour);
        INSERT INTO user_lists VALUES ${userListRow};
        CREATE TABLE user_list_videos (id, "index", video_id, list_id, created_at, updated_at);
        WITH RECURSIVE numbers(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < 250)
          INSERT INTO user_list_videos SELECT n, n, n, 'l', 1, 1 FROM numbers;
        INSERT INTO user_list_videos VALUES ('broken', NULL, '1', 'l', 1, 1);
        CREATE TABLE storage (id, value, created_at, updated_at);
        INSERT INTO storage VALUES ('datasync_last_pulled_at', '5', 1, 1), ('translation_fr_last_pulled_at', '5', 1, 1),
          ('downloadDetails_7', '{}', 1, 1);`),
    );
  };
  const carried = ({ connection }: LiveStoreDatabase) =>
    connection.all(`SELECT (SELECT group_concat(title) FROM user_lists), (SELECT count(*) FROM user_list_videos),
      (SELECT group_concat(id) FROM storage WHERE id <> 'vocari_seed_version')`);

  await leaveOldFile(`('l', '', '', NULL, 'videos', 1, 1, 'red')`);
  // A NULL title breaks the NOT NULL rule, so the lists fail while the other tables still come
  // over.
  expect(await run(carried)).toEqual([[null, 250, 'downloadDetails_7']]);
  expect(reports.mock.calls[0]?.[0].message).toMatch(/user data tables: user_lists$/);

  // The next start tries again, as the carry-over has not succeeded yet; after that the file is left alone.
  await leaveOldFile(`('l', '', '', 'Kept', 'videos', 1, 1, 'red')`);
  // Still 250 and not 500: entries that came over the first time are not doubled by the second
  // attempt.
  expect(await run(carried)).toEqual([['Kept', 250, 'downloadDetails_7']]);
  await leaveOldFile(`('l', '', '', 'Changed', 'videos', 1, 1, 'red')`);
  expect(await run(carried)).toEqual([['Kept', 250, 'downloadDetails_7']]);
});
