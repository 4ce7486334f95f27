// The database files of one process, worked by the WebAssembly build of SQLite. The browser runs it in a worker on
// files that last, Node in memory; what differs is the shelf that the files stand on.
import type { Database, Sqlite3Static } from '@sqlite.org/sqlite-wasm';
import { SqliteError, type SqliteErrorReason } from './error';
import type { SqlRunResult, SqlStatement, SqlValue } from './types';

export interface Shelf {
  /** Opens the file, a new one when there is none. */
  open(name: string): Database;
  /** Called after the last user closed `database`, which is still open. */
  beforeClose?(name: string, database: Database): void;
  exists(name: string): boolean;
  /** Whole or not at all, also over an existing file. */
  write(name: string, bytes: Uint8Array): void | Promise<void>;
  remove(name: string): void;
}

type Row = SqlValue[];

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
  bulk(name: string, sql: string, rows: readonly (readonly SqlValue[])[]): void;
  export(name: string): Uint8Array;
}

export function createEngine(sqlite3: Sqlite3Static, shelf: Shelf): Engine {
  const { capi } = sqlite3;
  const files = new Map<string, { readonly database: Database; users: number }>();

  function databaseOf(name: string): Database {
    const file = files.get(name);
    if (!file) throw new SqliteError('failed', `The database ${name} is not open`);
    return file.database;
  }

  function refuseOpen(name: string): void {
    if (files.has(name)) throw new SqliteError('failed', `The database ${name} is open`);
  }

  function all(database: Database, sql: string, parameters?: readonly SqlValue[]): Row[] {
    const rows: Row[] = [];
    database.exec({ sql, bind: parameters?.length ? parameters : undefined, rowMode: 'array', resultRows: rows });
    return rows;
  }

  function atomically<T>(database: Database, work: () => T): T {
    database.exec('BEGIN IMMEDIATE');
    try {
      const result = work();
      database.exec('COMMIT');
      return result;
    } catch (error) {
      // Some failures (a full disk) have already rolled back.
      if (!capi.sqlite3_get_autocommit(database)) database.exec('ROLLBACK');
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
        // The first read is where a damaged file shows.
        database.selectValue('SELECT count(*) FROM sqlite_schema');
      } catch (error) {
        database.close();
        throw error;
      }
      files.set(name, { database, users: 1 });
    },
    close(name) {
      const file = files.get(name);
      if (!file || --file.users > 0) return;
      files.delete(name);
      shelf.beforeClose?.(name, file.database);
      file.database.close();
    },
    exists: (name) => files.has(name) || shelf.exists(name),
    async place(name, bytes) {
      refuseOpen(name);
      await shelf.write(name, bytes);
    },
    remove(name) {
      refuseOpen(name);
      shelf.remove(name);
    },
    all: (name, sql, parameters) => all(databaseOf(name), sql, parameters),
    run(name, sql, parameters) {
      const database = databaseOf(name);
      const before = database.changes(true);
      all(database, sql, parameters);
      return {
        changes: database.changes(true) === before ? 0 : database.changes(),
        lastInsertRowId: Number(capi.sqlite3_last_insert_rowid(database)),
      };
    },
    exec(name, script) {
      databaseOf(name).exec(script);
    },
    transaction(name, statements) {
      const database = databaseOf(name);
      return atomically(database, () => statements.map(({ sql, parameters }) => all(database, sql, parameters)));
    },
    bulk(name, sql, rows) {
      const database = databaseOf(name);
      atomically(database, () => {
        const statement = database.prepare(sql);
        try {
          for (const row of rows) statement.bind(row).stepReset();
        } finally {
          statement.finalize();
        }
      });
    },
    export: (name) => capi.sqlite3_js_db_export(databaseOf(name)),
  };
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
  if (name === 'NoModificationAllowedError') return 'inUse';
  return 'failed';
}
