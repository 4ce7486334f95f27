import type { Engine, PackedRows, Rows } from './engine';
import type { Sqlite, SqliteConnection } from './types';

export type Result<O extends keyof Engine> = Awaited<ReturnType<Engine[O]>>;
/** Carries an operation to the engine, wherever that runs; calls arrive in the order in which they were made. */
export type Call = <O extends keyof Engine>(operation: O, ...values: Parameters<Engine[O]>) => Promise<Result<O>>;

/** Puts many rows into the form in which they travel best. */
export type Pack = (rows: Rows) => PackedRows;

/** The facility over an engine that is reached through `call`. */
export function connect(
  call: Call,
  readAsset: (asset: number) => Promise<Uint8Array>,
  pack: Pack = (rows) => rows,
): Sqlite {
  return {
    async open(name) {
      await call('open', name);
      return connectionTo(call, name, pack);
    },
    exists: (name) => call('exists', name),
    async place(name, source) {
      // What the bundler gives for an asset is a number on a phone and an address in the browser.
      await call('place', name, source instanceof Uint8Array ? source : await readAsset(source));
    },
    // Outside a phone there was no earlier release; a test places the file that one would have left.
    adopt: (name) => call('exists', name),
    remove: (name) => call('remove', name),
  };
}

function connectionTo(call: Call, name: string, pack: Pack): SqliteConnection {
  let isClosed = false;
  return {
    all: (sql, parameters) => call('all', name, sql, parameters),
    run: (sql, parameters) => call('run', name, sql, parameters),
    exec: (script) => call('exec', name, script),
    transaction: (statements) => call('transaction', name, statements),
    bulk: (sql, rows) => call('bulk', name, sql, pack(rows)),
    export: () => call('export', name),
    async close() {
      if (isClosed) return;
      isClosed = true;
      await call('close', name);
    },
  };
}
