/** What SQLite takes and gives. Whole numbers beyond 2^53 do not occur in our files. */
export type SqlValue = string | number | null | Uint8Array;

export interface SqlStatement {
  readonly sql: string;
  readonly parameters?: readonly SqlValue[];
}

export interface SqlRunResult {
  readonly changes: number;
  readonly lastInsertRowId: number;
}

/** One open database file. Every failed call rejects with a `SqliteError`. Calls are carried out in the order in which they were made. */
export interface SqliteConnection {
  /** The rows of a query, each an array in the order of its columns. */
  all(sql: string, parameters?: readonly SqlValue[]): Promise<SqlValue[][]>;
  run(sql: string, parameters?: readonly SqlValue[]): Promise<SqlRunResult>;
  /** A script of statements without parameters. */
  exec(script: string): Promise<void>;
  /** All statements or none; nothing else gets in between. Resolves to the rows of each statement. */
  transaction(statements: readonly SqlStatement[]): Promise<SqlValue[][][]>;
  /** One statement for many rows, in one transaction and one message; far faster than a call for each row. */
  bulk(sql: string, rows: readonly (readonly SqlValue[])[]): Promise<void>;
  /** The bytes of the file as it stands, write-ahead log included. */
  export(): Promise<Uint8Array>;
  close(): Promise<void>;
}

export interface Sqlite {
  /**
   * Creates the file when there is none. Rejects with the reason "corrupt" for a damaged file, which can then be
   * removed, and with "inUse" where a page that was left still holds it; a later call may succeed.
   */
  open(name: string): Promise<SqliteConnection>;
  exists(name: string): Promise<boolean>;
  /**
   * Puts a whole file in place under `name`, or nothing at all: a kill in the middle leaves no file.
   * The source is a bundled asset (the value that `require` gives) or its bytes; bytes that are no database are refused.
   */
  place(name: string, source: number | Uint8Array): Promise<void>;
  /**
   * Copies a database that an earlier release of the app kept elsewhere to where `open` finds it, whole or not at all and
   * with what its write-ahead log still holds. A copy that is there already stays. False where there was no such file.
   */
  adopt(name: string): Promise<boolean>;
  /** Removes a closed file with its side files; an absent one is no error. */
  remove(name: string): Promise<void>;
}
