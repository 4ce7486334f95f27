import { Asset } from 'expo-asset';
import { File, Paths } from 'expo-file-system';
import { defaultDatabaseDirectory, openDatabaseAsync, type SQLiteDatabase } from 'expo-sqlite';
import { SqliteError, type SqliteErrorReason } from './error';
import { looksLikeDatabase } from './fileHeader';
import type { Sqlite, SqliteConnection, SqlValue } from './types';

// A long insert gives the interface its turn after this time.
const SLICE_MS = 8;

const fileOf = (name: string) => new File(`file://${defaultDatabaseDirectory}`, name);

function toSqliteError(error: unknown): SqliteError {
  if (error instanceof SqliteError) return error;
  const message = error instanceof Error ? error.message : String(error);
  return new SqliteError(reasonOf(message), message);
}

function reasonOf(message: string): SqliteErrorReason {
  if (/malformed|not a database/i.test(message)) return 'corrupt';
  if (/disk is full|ENOSPC/i.test(message)) return 'full';
  return /disk I\/O error/i.test(message) ? 'device' : 'failed';
}

async function allRows(database: SQLiteDatabase, sql: string, parameters: readonly SqlValue[] = []) {
  const statement = await database.prepareAsync(sql);
  try {
    const result = await statement.executeForRawResultAsync<Record<string, SqlValue>>([...parameters]);
    return (await result.getAllAsync()) as SqlValue[][];
  } finally {
    await statement.finalizeAsync();
  }
}

async function insertRows(database: SQLiteDatabase, sql: string, rows: readonly (readonly SqlValue[])[]) {
  const statement = await database.prepareAsync(sql);
  try {
    let sliceEnd = Date.now() + SLICE_MS;
    for (const row of rows) {
      // A synchronous step costs a fraction of a trip to another thread and back.
      statement.executeSync([...row]);
      if (Date.now() < sliceEnd) continue;
      await new Promise((resolve) => setTimeout(resolve, 0));
      sliceEnd = Date.now() + SLICE_MS;
    }
  } finally {
    await statement.finalizeAsync();
  }
}

async function atomically<T>(database: SQLiteDatabase, work: () => Promise<T>): Promise<T> {
  await database.execAsync('BEGIN IMMEDIATE');
  try {
    const result = await work();
    await database.execAsync('COMMIT');
    return result;
  } catch (error) {
    if (await database.isInTransactionAsync()) await database.execAsync('ROLLBACK');
    throw error;
  }
}

function connectionTo(database: SQLiteDatabase): SqliteConnection {
  let last: Promise<unknown> = Promise.resolve();
  let isClosed = false;

  /** One after the other, so that nothing slips into another call's transaction. */
  function inTurn<T>(work: () => Promise<T>): Promise<T> {
    const result = last.then(work).catch((error) => Promise.reject(toSqliteError(error)));
    last = result.catch(() => {});
    return result;
  }

  return {
    all: (sql, parameters) => inTurn(() => allRows(database, sql, parameters)),
    run: (sql, parameters = []) =>
      inTurn(async () => {
        const { changes, lastInsertRowId } = await database.runAsync(sql, [...parameters]);
        return { changes, lastInsertRowId };
      }),
    exec: (script) => inTurn(() => database.execAsync(script)),
    transaction: (statements) =>
      inTurn(() =>
        atomically(database, async () => {
          const results: SqlValue[][][] = [];
          for (const { sql, parameters } of statements) results.push(await allRows(database, sql, parameters));
          return results;
        }),
      ),
    bulk: (sql, rows) => inTurn(() => atomically(database, () => insertRows(database, sql, rows))),
    export: () => inTurn(() => database.serializeAsync()),
    async close() {
      if (isClosed) return;
      isClosed = true;
      await inTurn(() => database.closeAsync());
    },
  };
}

function removeFiles(name: string): void {
  for (const end of ['', '-journal', '-wal', '-shm']) {
    const file = fileOf(name + end);
    if (file.exists) file.delete();
  }
}

async function copyTo(file: File, source: number | Uint8Array | File): Promise<void> {
  if (source instanceof Uint8Array) {
    if (!looksLikeDatabase(source)) throw new SqliteError('corrupt', 'The bytes given are no database');
    file.create({ intermediates: true, overwrite: true });
    file.write(source);
    return;
  }
  const original = typeof source === 'number' ? await unpackAsset(source) : source;
  file.parentDirectory.create({ intermediates: true, idempotent: true });
  if (file.exists) file.delete();
  await original.copy(file);
}

async function unpackAsset(asset: number): Promise<File> {
  const { localUri } = await Asset.fromModule(asset).downloadAsync();
  if (!localUri) throw new SqliteError('failed', 'The shipped database could not be unpacked');
  return new File(localUri);
}

export const sqlite = {
  async open(name) {
    try {
      // A connection of its own: the library would share one between callers, and with it their transactions.
      const database = await openDatabaseAsync(name, { useNewConnection: true });
      try {
        await database.execAsync('PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA busy_timeout = 5000;');
      } catch (error) {
        // A damaged file is removed next, which needs it closed.
        await database.closeAsync().catch(() => {});
        throw error;
      }
      return connectionTo(database);
    } catch (error) {
      throw toSqliteError(error);
    }
  },
  exists: async (name) => fileOf(name).exists,
  async place(name, source) {
    const partial = fileOf(`${name}.partial`);
    try {
      await copyTo(partial, source);
      removeFiles(name);
      // The rename is the moment at which the file appears, whole.
      partial.rename(name);
    } catch (error) {
      throw toSqliteError(error);
    }
  },
  async adopt(name) {
    try {
      if (fileOf(name).exists) return true;
      const earlier = new File(Paths.document, name);
      if (!earlier.exists) return false;
      removeFiles(name);
      const partial = fileOf(`${name}.partial`);
      await copyTo(partial, earlier);
      const log = new File(Paths.document, `${name}-wal`);
      if (log.exists) await log.copy(fileOf(`${name}-wal`));
      partial.rename(name);
      return true;
    } catch (error) {
      throw toSqliteError(error);
    }
  },
  async remove(name) {
    removeFiles(name);
  },
} satisfies Sqlite;
