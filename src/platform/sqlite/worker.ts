// SQLite beside the page: the files lie in the browser's private file system, which only a worker may use at speed.
import './importMeta';
import createSqlite3, { type SAHPoolUtil } from '@sqlite.org/sqlite-wasm';
import wasmAddress from '@sqlite.org/sqlite-wasm/sqlite3.wasm';
import { createEngine, type Engine, type Shelf, toSqliteError } from './engine';
import { SqliteError, type SqliteErrorReason } from './error';

export interface Question {
  readonly id: number;
  readonly operation: keyof Engine;
  readonly values: readonly unknown[];
}

export type Answer =
  | { readonly id: number; readonly result: unknown }
  | { readonly id: number; readonly reason: SqliteErrorReason; readonly message: string };

// After a reload the old page's worker may hold the files for some more moments.
const HANDOVER_MS = 5000;
const RETRY_MS = 50;
// Each database takes a second file for its journal while it writes.
const FILES = 10;

async function openPool(): Promise<[Awaited<ReturnType<typeof createSqlite3>>, SAHPoolUtil]> {
  const init = createSqlite3 as (options: { locateFile: () => string }) => ReturnType<typeof createSqlite3>;
  const sqlite3 = await init({ locateFile: () => wasmAddress });
  const deadline = Date.now() + HANDOVER_MS;
  for (;;) {
    try {
      const options = {
        initialCapacity: FILES,
        // The default deletes all files when another page holds one of them.
        preserveOnInitFailure: true,
        forceReinitIfPreviouslyFailed: true,
      };
      return [sqlite3, await sqlite3.installOpfsSAHPoolVfs(options)];
    } catch (error) {
      const failure = toSqliteError(error);
      if (failure.reason !== 'inUse') throw failure;
      if (Date.now() > deadline) throw new SqliteError('inUse', 'Another tab of this browser has the app open');
      await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
    }
  }
}

function lastingShelf(pool: SAHPoolUtil): Shelf {
  const path = (name: string) => `/${name}`;
  const remove = (name: string) => {
    for (const end of ['', '-journal', '-wal']) pool.unlink(path(name) + end);
  };
  return {
    open(name) {
      const database = new pool.OpfsSAHPoolDb(path(name));
      database.exec('PRAGMA temp_store = MEMORY; PRAGMA cache_size = -32000;');
      return database;
    },
    exists: (name) => pool.getFileNames().includes(path(name)),
    async write(name, bytes) {
      remove(name);
      // The name is written last, so that a file cut short has none.
      await pool.importDb(path(name), bytes);
    },
    remove,
  };
}

let engine: Promise<Engine> | undefined;
let last: Promise<unknown> = Promise.resolve();

async function answer({ id, operation, values }: Question): Promise<Answer> {
  try {
    engine ??= openPool().then(([sqlite3, pool]) => createEngine(sqlite3, lastingShelf(pool)));
    // A page that could not have the files may ask again once the other one is closed.
    engine.catch(() => {
      engine = undefined;
    });
    const work = (await engine)[operation] as (...values: readonly unknown[]) => unknown;
    return { id, result: await work(...values) };
  } catch (error) {
    const { reason, message } = toSqliteError(error);
    return { id, reason, message };
  }
}

self.onmessage = ({ data }: MessageEvent<Question>) => {
  last = last.then(async () => self.postMessage(await answer(data)));
};
