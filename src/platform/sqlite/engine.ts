// The database files of one process, worked by the WebAssembly build of SQLite. The browser runs it in a worker on
// files that last, Node in memory; what differs is the shelf that the files stand on.
import type { Database, Sqlite3Static } from '@sqlite.org/sqlite-wasm';
import { SqliteError, type SqliteErrorReason } from './error';
import { looksLikeDatabase } from './fileHeader';
import { createRunner, type Runner } from './statement';
import type { SqlRunResult, SqlStatement, SqlValue } from './types';

export interface Shelf {
  /** Opens the file, a new one when there is none. */
  open(name: string): Database;
  /** A script that each database starts with. */
  readonly settings?: string;
  /** Called after the last user closed `database`, which is still open. */
  beforeClose?(name: string, database: Database): void;
  exists(name: string): boolean;
  /** Whole or not at all, also over an existing file. */
  write(name: string, bytes: Uint8Array): void | Promise<void>;
  remove(name: string): void;
}

type Row = SqlValue[];
export type Rows = readonly (readonly SqlValue[])[];
/** Rows, and texts that each hold some more of them as JSON. */
export type PackedRows = readonly (readonly SqlValue[] | string)[];

interface OpenFile {
  readonly database: Database;
  readonly runner: Runner;
  users: number;
}

/** Every operation that a page can ask for, by name. */
export interface Engine {
  open(name: string): void;
  close(name: string): void;
  exists(name: string): boolean;
  place(name: string, bytes: Uint8Array): Promise<void>;
  remove(name: string): void;
  all(name: string, sql: string, parameters?: readonly SqlValue[]): Row[];
  run(name: string, sql: string, parameters?: readonly SqlValue[]): SqlRunResult;
  exec(name: string, script: string): void;
  transaction(name: string, statements: readonly SqlStatement[]): Row[][];
  bulk(name: string, sql: string, rows: PackedRows): void;
  export(name: string): Uint8Array;
}

export function createEngine(sqlite3: Sqlite3Static, shelf: Shelf): Engine {
  const { capi } = sqlite3;
  const files = new Map<string, OpenFile>();

  function fileOf(name: string): OpenFile {
    const file = files.get(name);
    if (!file) throw new SqliteError('failed', `The database ${name} is not open`);
    return file;
  }

  function refuseOpen(name: string): void {
    if (files.has(name)) throw new SqliteError('failed', `The database ${name} is open`);
  }

  function atomically<T>({ database, runner }: OpenFile, work: () => T): T {
    runner.all('BEGIN IMMEDIATE');
    try {
      const result = work();
      runner.all('COMMIT');
      return result;
    } catch (error) {
      // Some failures (a full disk) have already rolled back.
      if (!capi.sqlite3_get_autocommit(database)) runner.all('ROLLBACK');
      throw error;
    }
  }

  return {
    open(name) {
      const file = files.get(name);
      if (file) {
        file.users++;
        return;
      }
      const database = shelf.open(name);
      try {
        if (shelf.settings) database.exec(shelf.settings);
        // The first read is where a damaged file shows.
        database.selectValue('SELECT count(*) FROM sqlite_schema');
      } catch (error) {
        database.close();
        throw error;
      }
      files.set(name, { database, runner: createRunner(sqlite3, database), users: 1 });
    },
    close(name) {
      const file = files.get(name);
      if (!file || --file.users > 0) return;
      files.delete(name);
      file.runner.free();
      shelf.beforeClose?.(name, file.database);
      file.database.close();
    },
    exists: (name) => files.has(name) || shelf.exists(name),
    async place(name, bytes) {
      refuseOpen(name);
      if (!looksLikeDatabase(bytes)) throw new SqliteError('corrupt', `The bytes given for ${name} are no database`);
      await shelf.write(name, bytes);
    },
    remove(name) {
      refuseOpen(name);
      shelf.remove(name);
    },
    all: (name, sql, parameters) => fileOf(name).runner.all(sql, parameters),
    run(name, sql, parameters) {
      const { database, runner } = fileOf(name);
      const before = database.changes(true);
      runner.all(sql, parameters);
      return {
        changes: database.changes(true) === before ? 0 : database.changes(),
        lastInsertRowId: Number(capi.sqlite3_last_insert_rowid(database)),
      };
    },
    exec(name, script) {
      fileOf(name).database.exec(script);
    },
    transaction(name, statements) {
      const file = fileOf(name);
      return atomically(file, () => statements.map(({ sql, parameters }) => file.runner.all(sql, parameters)));
    },
    bulk(name, sql, rows) {
      const file = fileOf(name);
      atomically(file, () => file.runner.each(sql, unpack(rows)));
    },
    export(name) {
      const bytes = capi.sqlite3_js_db_export(fileOf(name).database);
      // The copy is complete; marked as one with a write-ahead log, it could not be read from memory or a read-only disk.
      bytes.fill(1, 18, 20);
      return bytes;
    },
  };
}

/** One text after the other, so that no more than its rows are in memory. */
function* unpack(rows: PackedRows): Iterable<readonly SqlValue[]> {
  for (const part of rows) {
    if (typeof part === 'string') yield* JSON.parse(part) as Rows;
    else yield part;
  }
}

/** Any error of the engine or of the browser's file system as one of ours. */
export function toSqliteError(error: unknown): SqliteError {
  if (error instanceof SqliteError) return error;
  const {
    message = String(error),
    resultCode = 0,
    name = '',
  } = (error ?? {}) as Partial<Error & { resultCode: number }>;
  return new SqliteError(reasonOf(resultCode & 0xff, name), message);
}

function reasonOf(resultCode: number, name: string): SqliteErrorReason {
  if (resultCode === 11 || resultCode === 26) return 'corrupt'; // SQLITE_CORRUPT, SQLITE_NOTADB
  if (resultCode === 13 || name === 'QuotaExceededError') return 'full'; // SQLITE_FULL
  if (resultCode === 10) return 'device'; // SQLITE_IOERR
  if (name === 'NoModificationAllowedError' || name === 'InvalidStateError') return 'inUse'; // the latter in Safari
  return 'failed';
}
