// The real engine in memory, for tests in Node. Files last as long as the process.
import { readFile } from 'node:fs/promises';
import createSqlite3, { type Sqlite3Static } from '@sqlite.org/sqlite-wasm';
import { processMemory } from '../processMemory';
import { passFault } from '../testConsole';
import { connect } from './connect';
import { createEngine, type Engine, type Shelf, toSqliteError } from './engine';
import type { Sqlite } from './types';

function memoryShelf(sqlite3: Sqlite3Static): Shelf {
  const files = processMemory<Uint8Array>('sqlite');
  return {
    open(name) {
      const database = new sqlite3.oo1.DB(':memory:');
      const bytes = files.get(name);
      if (bytes?.length) load(sqlite3, database, bytes);
      return database;
    },
    beforeClose: (name, database) => files.set(name, sqlite3.capi.sqlite3_js_db_export(database)),
    exists: (name) => files.has(name),
    write: (name, bytes) => void files.set(name, bytes),
    remove: (name) => void files.delete(name),
  };
}

async function start(): Promise<Engine> {
  const sqlite3 = await createSqlite3();
  // It prints each failed statement, beside the error that the caller gets.
  Object.assign(sqlite3.config, { warn: () => {} });
  return createEngine(sqlite3, memoryShelf(sqlite3));
}

function load({ capi, wasm }: Sqlite3Static, database: InstanceType<Sqlite3Static['oo1']['DB']>, bytes: Uint8Array) {
  const copy = bytes.slice();
  // A file whose header asks for a write-ahead log cannot be opened in memory.
  copy.fill(1, 18, 20);
  const address = wasm.allocFromTypedArray(copy);
  const flags = capi.SQLITE_DESERIALIZE_FREEONCLOSE | capi.SQLITE_DESERIALIZE_RESIZEABLE;
  database.checkRc(capi.sqlite3_deserialize(database, 'main', address, copy.byteLength, copy.byteLength, flags));
}

let engine: Promise<Engine> | undefined;

export const sqlite = connect(
  async (operation, ...values) => {
    try {
      await passFault('sqlite', operation);
      engine ??= start();
      const work = (await engine)[operation] as (...values: unknown[]) => never;
      return await work(...values);
    } catch (error) {
      throw toSqliteError(error);
    }
  },
  // An asset is a number only where Metro bundles; a test in Node hands over the bytes.
  async (asset) => readFile(String(asset)),
) satisfies Sqlite;
