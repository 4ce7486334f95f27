import { expect, test } from 'vitest';
import { disguisedAsDatabase } from './fileHeader';
import { sqlite } from './index';

const rowsOf = (count: number) => Array.from({ length: count }, (_, index) => [index, `talk ${index}`]);

test('a transaction or a bulk insert that fails in the middle leaves nothing behind', async () => {
  const db = await sqlite.open('whole.db');
  await db.exec('CREATE TABLE talks (id INTEGER PRIMARY KEY, title TEXT NOT NULL)');
  await db.bulk('INSERT INTO talks VALUES (?, ?)', rowsOf(3));

  const insert = 'INSERT INTO talks VALUES (?, ?)';
  const broken = [
    db.transaction([
      { sql: insert, parameters: [10, 'new'] },
      { sql: insert, parameters: [1, 'taken'] },
    ]),
    db.bulk(insert, [...rowsOf(6).slice(3), [6, null]]),
  ];
  for (const outcome of await Promise.allSettled(broken)) {
    expect(outcome).toMatchObject({ status: 'rejected', reason: { name: 'SqliteError', reason: 'failed' } });
  }
  expect(await db.all('SELECT count(*), max(id) FROM talks')).toEqual([[3, 2]]);
  expect(await db.run('UPDATE talks SET title = ? WHERE id > ?', ['x', 0])).toMatchObject({ changes: 2 });
  expect(await db.run('CREATE TABLE other (id)')).toMatchObject({ changes: 0 });
  await db.close();
});

test('a file survives closing, export and placing under another name', async () => {
  const db = await sqlite.open('first.db');
  await db.exec("CREATE TABLE talks (id, data BLOB); INSERT INTO talks VALUES (1, x'00ff')");
  const bytes = await db.export();
  await db.close();
  await sqlite.place('second.db', bytes);
  for (const name of ['first.db', 'second.db']) {
    const again = await sqlite.open(name);
    expect(await again.all('SELECT * FROM talks')).toEqual([[1, new Uint8Array([0, 255])]]);
    await expect(sqlite.remove(name)).rejects.toThrow('is open');
    await again.close();
    await sqlite.remove(name);
    expect(await sqlite.exists(name)).toBe(false);
  }
});

test('a damaged file is told as such and leaves the name free for a new one', async () => {
  const garbage = new TextEncoder().encode('no database at all'.repeat(100));
  await expect(sqlite.place('bad.db', garbage)).rejects.toMatchObject({ reason: 'corrupt' });
  expect(await sqlite.exists('bad.db')).toBe(false);

  await sqlite.place('bad.db', disguisedAsDatabase(garbage));
  await expect(sqlite.open('bad.db')).rejects.toMatchObject({ reason: 'corrupt' });
  await sqlite.remove('bad.db');
  const db = await sqlite.open('bad.db');
  expect(await db.all('SELECT 1')).toEqual([[1]]);
});

test('values come back as they went in, and a short row does not take over the one before it', async () => {
  const db = await sqlite.open('values.db');
  await db.exec('CREATE TABLE v (a, b)');
  const long = 'é😀'.repeat(20_000);
  const rows = [
    [1_766_430_000_123, 0.25],
    [long, ''],
    [new Uint8Array([1, 2]), new Uint8Array()],
    [-3, null],
  ];
  await db.bulk('INSERT INTO v VALUES (?, ?)', [...rows, ['short']]);
  expect(await db.all('SELECT a, b FROM v')).toEqual([...rows, ['short', null]]);
  expect(await db.all('SELECT typeof(a) FROM v WHERE rowid = 1')).toEqual([['integer']]);
  await expect(db.all('SELECT ?', [1, 2])).rejects.toMatchObject({ reason: 'failed' });
});
