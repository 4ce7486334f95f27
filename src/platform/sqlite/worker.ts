// SQLite beside the page: the files lie in the browser's private file system, which only a worker may use at speed.
import './importMeta';
import createSqlite3, { type SAHPoolUtil, type Sqlite3Static } from '@sqlite.org/sqlite-wasm';
import wasmAddress from '@sqlite.org/sqlite-wasm/sqlite3.wasm';
import { createEngine, type Engine, type Shelf, toSqliteError } from './engine';
import type { SqliteErrorReason } from './error';

export interface Question {
  readonly id: number;
  readonly operation: keyof Engine;
  readonly values: readonly unknown[];
}

export type Answer =
  /** The first rows of a long answer; the others follow. */
  | { readonly id: number; readonly rows: readonly unknown[] }
  | { readonly id: number; readonly result: unknown }
  | { readonly id: number; readonly reason: SqliteErrorReason; readonly message: string };

// Once a page is left its worker may hold the files for some more moments, on a busy machine for seconds.
const HANDOVER_MS = 10_000;
const RETRY_MS = 50;
// What the page takes in at once: unpacking a whole catalogue would hold it up for several frames.
const ROWS_AT_ONCE = 500;
// Each database takes a second file for its journal while it writes.
const FILES = 10;
const POOL = {
  initialCapacity: FILES,
  // The default deletes all files when another page holds one of them.
  preserveOnInitFailure: true,
  forceReinitIfPreviouslyFailed: true,
  // Silent: a refused file is part of each handover.
  verbosity: 0,
};

// With a write-ahead log a small write costs a twentieth; it works here as long as one connection has the file alone.
const SETTINGS = `
  PRAGMA locking_mode = EXCLUSIVE;
  PRAGMA journal_mode = WAL;
  PRAGMA synchronous = NORMAL;
  PRAGMA journal_size_limit = 8000000;
  PRAGMA temp_store = MEMORY;
  PRAGMA cache_size = -32000;
`;

async function openPool(sqlite3: Sqlite3Static): Promise<SAHPoolUtil> {
  const start = Date.now();
  for (;;) {
    try {
      const pool = await sqlite3.installOpfsSAHPoolVfs(POOL);
      // A first start on a full disk leaves a pool with too few files.
      await pool.reserveMinimumCapacity(FILES);
      return pool;
    } catch (error) {
      const failure = toSqliteError(error);
      if (failure.reason !== 'inUse' || Date.now() > start + HANDOVER_MS) throw failure;
      await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
    }
  }
}

async function startEngine(): Promise<Engine> {
  const init = createSqlite3 as (options: { locateFile: () => string }) => Promise<Sqlite3Static>;
  sqlite3 ??= await init({ locateFile: () => wasmAddress });
  return createEngine(sqlite3, lastingShelf(await openPool(sqlite3)));
}

function lastingShelf(pool: SAHPoolUtil): Shelf {
  const path = (name: string) => `/${name}`;
  const remove = (name: string) => {
    for (const end of ['', '-journal', '-wal']) pool.unlink(path(name) + end);
  };
  return {
    open: (name) => new pool.OpfsSAHPoolDb(path(name)),
    settings: SETTINGS,
    exists: (name) => pool.getFileNames().includes(path(name)),
    async write(name, bytes) {
      remove(name);
      // The name is written last, so that a file cut short has none.
      await pool.importDb(path(name), bytes);
    },
    remove,
  };
}

let sqlite3: Sqlite3Static | undefined;
let engine: Promise<Engine> | undefined;
let last: Promise<unknown> = Promise.resolve();

function theEngine(): Promise<Engine> {
  engine ??= startEngine().catch((error) => {
    // A page that could not have the files may ask again once the other one is closed.
    engine = undefined;
    throw error;
  });
  return engine;
}

async function answer({ id, operation, values }: Question): Promise<Answer> {
  try {
    const work = (await theEngine())[operation] as (...values: readonly unknown[]) => unknown;
    return { id, result: await work(...values) };
  } catch (error) {
    const { reason, message } = toSqliteError(error);
    return { id, reason, message };
  }
}

function post(answer: Answer): void {
  let rest = answer;
  while ('result' in rest && Array.isArray(rest.result) && rest.result.length > ROWS_AT_ONCE) {
    const { id, result } = rest;
    self.postMessage({ id, rows: result.slice(0, ROWS_AT_ONCE) } satisfies Answer);
    rest = { id, result: result.slice(ROWS_AT_ONCE) };
  }
  self.postMessage(rest);
}

self.onmessage = ({ data }: MessageEvent<Question>) => {
  last = last.then(async () => post(await answer(data)));
};

// Ready before the page asks; whoever asks hears of a failure.
theEngine().catch(() => {});
