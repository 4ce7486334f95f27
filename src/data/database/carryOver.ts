/**
 * Takes the user's lists and key-value rows over from the database of the earlier release, once per installation. Nothing
 * here fails the opening of the content database: what went wrong is the result, and the next start tries again.
 */
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { toError } from '@/core/toError';
import { keyValue } from '@/platform/keyValue';
import { sqlite } from '@/platform/sqlite';
import type { SqliteConnection, SqlValue } from '@/platform/sqlite/types';

const OLD_DATABASE = 'vyk_watermelon.db';
/**
 * Both values must be found as written here for the carry-over to count as done; changing either
 * makes it run again on installations that had finished.
 */
const MARKERS = {
  WATERMELON_TO_DRIZZLE_MIGRATION_COMPLETED: 'true',
  WATERMELON_TO_DRIZZLE_MIGRATION_VERSION: '1',
} as const;
/**
 * These names are put into the SQL text as they are, so they must stay fixed identifiers and never
 * come from data.
 */
const TABLES = ['user_lists', 'user_list_videos', 'storage'];
/** Book-keeping of the earlier release's sync. */
const LEFT_OUT_COLUMNS = new Set(['_changed', '_status']);
const BATCH_SIZE = 100;

/**
 * `success` with `migrated` false means that there was nothing to do. `stats` is there only when
 * the tables were gone through.
 */
export interface CarryOverResult {
  readonly success: boolean;
  /** An old file was found and copied. */
  readonly migrated: boolean;
  readonly stats?: {
    /**
     * The length of the table list, skipped and failed tables included.
     */
    readonly tablesProcessed: number;
    readonly totalRows: number;
    readonly userDataMigrated: boolean;
  };
  readonly error?: unknown;
}

type Row = Readonly<Record<string, SqlValue | undefined>>;

/**
 * The markers are written only after every table succeeded or when there is no old file. A run
 * that breaks off is repeated in full at the next start, and the insert replaces rows that clash
 * on a unique key.
 */
export async function migrateFromWatermelon(connection: SqliteConnection): Promise<CarryOverResult> {
  if (await isDone()) return { success: true, migrated: false };
  try {
    if (!(await sqlite.adopt(OLD_DATABASE))) {
      await markDone();
      return { success: true, migrated: false };
    }
    console.log('[WatermelonMigration] Old database found, starting migration');
    const result = await migrateTables(connection);
    if (result.success) await markDone();
    return result;
  } catch (error) {
    console.error('[WatermelonMigration] Migration failed:', error);
    ErrorTracker.logError(toError(error), {
      context: { message: 'The carry-over of the earlier database failed', platform: 'android' },
    });
    return { success: false, migrated: false, error };
  }
}

async function migrateTables(connection: SqliteConnection): Promise<CarryOverResult> {
  const old = await sqlite.open(OLD_DATABASE);
  const failed: string[] = [];
  let totalRows = 0;
  try {
    for (const table of TABLES) {
      // A failing table is returned as a result and not thrown, so the tables after it still get
      // their turn.
      const { success, rowCount } = await migrateTable(old, connection, table);
      totalRows += rowCount;
      if (!success) failed.push(table);
    }
  } finally {
    await old.close();
  }
  const stats = { tablesProcessed: TABLES.length, totalRows, userDataMigrated: failed.length === 0 };
  if (failed.length > 0) {
    const message = `[WatermelonMigration] Failed to migrate user data tables: ${failed.join(', ')}`;
    ErrorTracker.logError(new Error(message), { context: { platform: 'android' } });
    return { success: false, migrated: false, stats };
  }
  console.log(`[WatermelonMigration] Migration completed. Processed ${TABLES.length} tables, ${totalRows} total rows`);
  return { success: true, migrated: true, stats };
}

async function migrateTable(old: SqliteConnection, connection: SqliteConnection, table: string) {
  const nothing = (reason: string) => {
    console.log(`[WatermelonMigration] ${reason}`);
    return { success: true, rowCount: 0 };
  };
  try {
    const oldColumns = await columnsOf(old, table);
    if (oldColumns.length === 0) return nothing(`Old table ${table} does not exist, skipping`);
    const newColumns = new Set(await columnsOf(connection, table));
    if (newColumns.size === 0) return nothing(`New table ${table} does not exist, skipping`);
    // Only columns known to both sides are copied: old id, name, _status and new id, name, color
    // leave id and name.
    const columns = oldColumns.filter((column) => newColumns.has(column) && !LEFT_OUT_COLUMNS.has(column));
    if (columns.length === 0) return nothing(`No matching columns to migrate for ${table}`);
    // All old columns are passed, not just the shared ones, because `SELECT *` yields bare values
    // that are matched to names by position.
    const rows = await readRows(old, table, oldColumns);
    if (rows.length === 0) return nothing(`No data in ${table}, skipping`);

    console.log(`[WatermelonMigration] Migrating ${rows.length} rows from ${table} to ${table}`);
    const insert = `INSERT OR REPLACE INTO ${table} (${columns.map((column) => `"${column}"`).join(', ')})
      VALUES (${columns.map(() => '?').join(', ')})`;
    const values = rows.map((row) => toRowBindValues(row, columns));
    let written = 0;
    // 250 rows go in as batches of 100, 100 and 50.
    for (let start = 0; start < values.length; start += BATCH_SIZE) {
      written += await insertBatch(connection, table, insert, values.slice(start, start + BATCH_SIZE));
    }
    const lost = rows.length - written;
    console.log(`[WatermelonMigration] Migrated ${written}/${rows.length} rows from ${table} (${lost} failed)`);
    // With 3 of 250 rows refused the table still succeeds with 247. Only when none was written
    // does this throw, and the catch below turns it into a failed table.
    if (written === 0)
      throw new Error(`[WatermelonMigration] All ${lost} rows failed to migrate from ${table} to ${table}`);
    return { success: true, rowCount: written };
  } catch (error) {
    console.error(`[WatermelonMigration] Error migrating table ${table}:`, error);
    return { success: false, rowCount: 0 };
  }
}

/** The batch in one go; where a row is refused, row by row, so that it costs no other. Returns the rows written. */
async function insertBatch(connection: SqliteConnection, table: string, insert: string, rows: SqlValue[][]) {
  try {
    await connection.bulk(insert, rows);
    return rows.length;
  } catch {
    // Counting starts again from zero; a row that is already there under the same unique key is
    // replaced, not doubled.
    let written = 0;
    for (const row of rows) {
      try {
        await connection.run(insert, row);
        written++;
      } catch (error) {
        console.warn(`[WatermelonMigration] Error inserting row into ${table}:`, error);
      }
    }
    return written;
  }
}

/** None for a table that does not exist. */
async function columnsOf(connection: SqliteConnection, table: string): Promise<string[]> {
  return (await connection.all('SELECT name FROM pragma_table_info(?)', [table])).map(([name]) => String(name));
}

async function readRows(old: SqliteConnection, table: string, columns: readonly string[]): Promise<Row[]> {
  const rows = await old.all(`SELECT * FROM ${table}`);
  return rows
    .map((values): Row => Object.fromEntries(columns.map((column, place) => [column, values[place]])))
    .filter((row) => table !== 'storage' || !isSyncPositionKey(row.id));
}

/** Where the earlier release's sync stood; this one starts at its own place. */
export function isSyncPositionKey(id: unknown): boolean {
  // Matches "datasync_x" and "translation_fr_last_pull", but not "translation_fr". The pattern is
  // tied to the start of the id only, so anything may follow.
  return /^(datasync_|translation_.+_last_pull)/s.test(String(id));
}

export function toRowBindValues(row: Row, columns: readonly string[]): SqlValue[] {
  // Only a missing value becomes null; 0 and empty text are kept.
  return columns.map((column) => row[column] ?? null);
}

async function isDone(): Promise<boolean> {
  try {
    const values = await Promise.all(Object.keys(MARKERS).map((key) => keyValue.get(key)));
    // Keys and values of one object come in the same order, so each stored value meets its own
    // marker.
    return Object.values(MARKERS).every((value, place) => values[place] === value);
  } catch (error) {
    console.error('[WatermelonMigration] Error checking migration status:', error);
    // Unreadable markers count as not done, so the carry-over is attempted and not skipped.
    return false;
  }
}

async function markDone(): Promise<void> {
  try {
    await keyValue.setMany(MARKERS);
  } catch (error) {
    // The failure is only logged: the result stays a success, and unless both markers were stored
    // the next start goes through the carry-over again.
    console.error('[WatermelonMigration] Error marking migration as completed:', error);
  }
}
