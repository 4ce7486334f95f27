import type { Database, PreparedStatement, Sqlite3Static } from '@sqlite.org/sqlite-wasm';
import type { SqlValue } from './types';

const ROW = 100;
const DONE = 101;
const TRANSIENT = -1; // SQLite copies the text before the call returns
const INTEGER = 1;
const FLOAT = 2;
const TEXT = 3;
const BLOB = 4;
const STATEMENTS_KEPT = 64;
const SCRATCH_BYTES = 1 << 14;
// Up to this length a text of plain letters is copied faster than the browser's encoder is called.
const SHORT = 64;

type CFunction =
  | `bind_${'null' | 'int' | 'int64' | 'double' | 'text' | 'blob'}`
  | `column_${'count' | 'type' | 'double' | 'text' | 'blob' | 'bytes'}`
  | 'step'
  | 'reset'
  | 'clear_bindings';
type Exports = Readonly<Record<`sqlite3_${CFunction}`, (...values: (number | bigint)[]) => number>>;

interface Prepared {
  readonly statement: PreparedStatement;
  // Asked for once: the package checks the whole statement each time.
  readonly pointer: number;
  readonly parameterCount: number;
}

const withFacts = (statement: PreparedStatement): Prepared => ({
  statement,
  pointer: statement.pointer as number,
  parameterCount: statement.parameterCount,
});

/**
 * Runs statements on the bare functions of the WebAssembly module. The package's own objects check and convert each
 * value on its way, which makes a large insert six times as slow.
 */
export function createRunner(sqlite3: Sqlite3Static, database: Database) {
  const { wasm } = sqlite3;
  const sqlite = wasm.exports as unknown as Exports;
  const encoder = new TextEncoder();
  const decoder = new TextDecoder();
  const kept = new Map<string, Prepared>();
  const scratch = wasm.alloc(SCRATCH_BYTES);

  function bindBytes(bytes: Uint8Array, bind: (address: number) => number): number {
    const address = wasm.alloc(bytes.length || 1);
    wasm.heap8u().set(bytes, address);
    const code = bind(address);
    wasm.dealloc(address);
    return code;
  }

  /** Puts a text of ASCII into the scratch; false when it is none. */
  function copyAscii(value: string): boolean {
    const heap = wasm.heap8u();
    for (let at = 0; at < value.length; at++) {
      const character = value.charCodeAt(at);
      if (character > 127) return false;
      heap[scratch + at] = character;
    }
    return true;
  }

  function bindText(statement: number, index: number, value: string): number {
    if (value.length <= SHORT && copyAscii(value)) {
      return sqlite.sqlite3_bind_text(statement, index, scratch, value.length, TRANSIENT);
    }
    // In UTF-8 a character takes three bytes at most.
    if (value.length * 3 <= SCRATCH_BYTES) {
      const { written } = encoder.encodeInto(value, wasm.heap8u().subarray(scratch, scratch + SCRATCH_BYTES));
      return sqlite.sqlite3_bind_text(statement, index, scratch, written, TRANSIENT);
    }
    const bytes = encoder.encode(value);
    return bindBytes(bytes, (at) => sqlite.sqlite3_bind_text(statement, index, at, bytes.length, TRANSIENT));
  }

  function bindValue(statement: number, index: number, value: SqlValue | boolean | undefined): number {
    if (value === null || value === undefined) return sqlite.sqlite3_bind_null(statement, index);
    if (typeof value === 'boolean') return sqlite.sqlite3_bind_int(statement, index, value ? 1 : 0);
    if (typeof value === 'number') {
      if ((value | 0) === value) return sqlite.sqlite3_bind_int(statement, index, value);
      return Number.isSafeInteger(value)
        ? sqlite.sqlite3_bind_int64(statement, index, BigInt(value))
        : sqlite.sqlite3_bind_double(statement, index, value);
    }
    if (typeof value === 'string') return bindText(statement, index, value);
    return bindBytes(value, (at) => sqlite.sqlite3_bind_blob(statement, index, at, value.length, TRANSIENT));
  }

  function readValue(statement: number, column: number): SqlValue {
    const type = sqlite.sqlite3_column_type(statement, column);
    // A double holds every whole number that our files have.
    if (type === INTEGER || type === FLOAT) return sqlite.sqlite3_column_double(statement, column);
    if (type !== TEXT && type !== BLOB) return null;
    const start =
      type === TEXT ? sqlite.sqlite3_column_text(statement, column) : sqlite.sqlite3_column_blob(statement, column);
    const end = start + sqlite.sqlite3_column_bytes(statement, column);
    return type === TEXT ? decoder.decode(wasm.heap8u().subarray(start, end)) : wasm.heap8u().slice(start, end);
  }

  /** A statement that was used lately is still prepared. */
  function prepare(sql: string): Prepared {
    const prepared = kept.get(sql) ?? withFacts(database.prepare(sql));
    kept.delete(sql);
    kept.set(sql, prepared);
    if (kept.size > STATEMENTS_KEPT) {
      const [oldest, unused] = kept.entries().next().value as [string, Prepared];
      unused.statement.finalize();
      kept.delete(oldest);
    }
    return prepared;
  }

  function execute({ pointer, parameterCount }: Prepared, parameters: readonly SqlValue[], onRow?: () => void): void {
    try {
      // A row that is too short must not take over the last value of the row before it.
      const count = Math.max(parameters.length, parameterCount);
      for (let index = 0; index < count; index++) {
        const code = bindValue(pointer, index + 1, parameters[index]);
        if (code) database.checkRc(code);
      }
      let code = sqlite.sqlite3_step(pointer);
      for (; code === ROW; code = sqlite.sqlite3_step(pointer)) onRow?.();
      if (code !== DONE) database.checkRc(code);
    } finally {
      sqlite.sqlite3_reset(pointer);
    }
  }

  return {
    all(sql: string, parameters: readonly SqlValue[] = []): SqlValue[][] {
      const prepared = prepare(sql);
      const { pointer } = prepared;
      const rows: SqlValue[][] = [];
      try {
        execute(prepared, parameters, () => {
          const row: SqlValue[] = [];
          const columnCount = sqlite.sqlite3_column_count(pointer);
          for (let column = 0; column < columnCount; column++) row.push(readValue(pointer, column));
          rows.push(row);
        });
      } finally {
        // A kept statement would keep a long text as well.
        sqlite.sqlite3_clear_bindings(pointer);
      }
      return rows;
    },
    each(sql: string, rows: Iterable<readonly SqlValue[]>): void {
      const prepared = prepare(sql);
      for (const row of rows) execute(prepared, row);
    },
    /** To be called before the database is closed. */
    free(): void {
      for (const { statement } of kept.values()) statement.finalize();
      kept.clear();
      wasm.dealloc(scratch);
    },
  };
}

export type Runner = ReturnType<typeof createRunner>;
