import { PODCASTS_THUMBAILS_16x9 } from '@/core/podcastShows';
import { createBreaks } from '@/platform/breaks';
import { SqliteError } from '@/platform/sqlite/error';
import type { SqlStatement } from '@/platform/sqlite/types';
import { populatePodcastThumbnails16x9 } from '../database/migrations';
import { type LiveStoreDatabase, ModelTableName } from '../database/schema';
import { getSafeBatchSize, processInBatches, SYNC_CONFIG } from './batches';
import { type ChangeRow, readChanges, SYNC_TABLES, type SyncPayload, type TableChanges } from './changeSet';
import { mapRecord } from './mapRecord';
import { endSync, logSyncError, logTableComplete, startSync } from './syncLog';
import { SEEDED_DUBBED_TALK_IDS, toSqlValue, upsertStatements } from './upsert';

const FIELDS_OF_STORAGE = 4;

export { SEEDED_DUBBED_TALK_IDS };

export interface ApplyOutcome {
  /** Rows and ids that could not be written. */
  readonly failedRecords: number;
}

/**
 * Writes a change set batch by batch, so that others can read and write in between. A row that cannot be written is
 * counted and holds up no other. Throws only when the database itself is of no use, for example on a full disk.
 */
export async function applySyncChanges(database: LiveStoreDatabase, payload: SyncPayload): Promise<ApplyOutcome> {
  const appliedAt = Date.now();
  const tables = readChanges(payload.changes);
  let failedRecords = 0;
  startSync(tables.size);
  for (const [name, { rows, deleted, brokenLists }] of tables) {
    if (name !== ModelTableName.Storage && !SYNC_TABLES.has(name)) continue; // of a later app, or none of a change set's business
    const count = rows.length + deleted.length;
    try {
      if (name === ModelTableName.Storage)
        failedRecords += await applyStorageChanges(database, { created: rows, deleted });
      else {
        failedRecords += await upsertRows(database, name, rows, appliedAt);
        failedRecords += await deleteIds(database, name, deleted, (error, id) =>
          logSyncError(id === undefined ? `Delete batch from ${name}` : `Delete record ${id} from ${name}`, error),
        );
      }
      const brokenCount = brokenLists + rows.brokenCount + deleted.brokenCount;
      if (brokenCount > 0) {
        failedRecords += brokenCount;
        logSyncError(`Reading table ${name}`, new Error(`${brokenCount} broken entries`));
      }
      logTableComplete(count);
    } catch (error) {
      if (isUnusable(error)) throw error;
      failedRecords += Math.max(1, count);
      logSyncError(`Processing table ${name}`, error);
    }
  }
  await populatePodcastThumbnails16x9(database, PODCASTS_THUMBAILS_16x9).catch((error) =>
    logSyncError('Populate podcast thumbnails', error),
  );
  endSync();
  return { failedRecords };
}

async function upsertRows(
  database: LiveStoreDatabase,
  name: string,
  rows: Iterable<ChangeRow>,
  appliedAt: number,
): Promise<number> {
  return writeInBatches(
    database,
    rows,
    getSafeBatchSize(SYNC_CONFIG.BATCH_SIZE, SYNC_TABLES.get(name)?.columns.size ?? 1),
    (batch, isHalved) => {
      const records = batch.map((row) => mapRecord(row, name, appliedAt));
      // Rows that failed at first count as written now, whatever the change set says.
      return upsertStatements(records, name, isHalved ? appliedAt : undefined);
    },
    (error, row) => logSyncError(row ? `Insert record ${row.id} into ${name}` : `Insert batch into ${name}`, error),
  );
}

/** Returns how many ids failed. */
export function deleteIds(
  database: LiveStoreDatabase,
  name: string,
  ids: Iterable<string>,
  logFailure: (error: unknown, id?: string) => void,
): Promise<number> {
  return writeInBatches(
    database,
    ids,
    getSafeBatchSize(SYNC_CONFIG.BATCH_SIZE, 1),
    (batch) => [
      {
        sql: `DELETE FROM "${name}" WHERE "id" IN (${batch.map(() => '?').join(', ')})`,
        parameters: batch.map(toSqlValue),
      },
    ],
    logFailure,
  );
}

/** Key-value rows: only their value changes. Returns how many failed. */
export async function applyStorageChanges(
  database: LiveStoreDatabase,
  { created, updated, deleted }: TableChanges,
): Promise<number> {
  const now = Date.now();
  const failedRows = await writeInBatches(
    database,
    [...(created ?? []), ...(updated ?? [])],
    getSafeBatchSize(SYNC_CONFIG.BATCH_SIZE, FIELDS_OF_STORAGE),
    (batch) => [
      {
        sql: `INSERT INTO "storage" ("id", "value", "created_at", "updated_at")
          VALUES ${batch.map(() => '(?, ?, ?, ?)').join(', ')}
          ON CONFLICT("id") DO UPDATE SET "value" = excluded."value", "updated_at" = excluded."updated_at"`,
        parameters: batch.flatMap(({ id, value }) => [toSqlValue(id), toSqlValue(value), now, now]),
      },
    ],
    (error, row) => logStorageFailure('updating', error, row?.id),
  );
  const failedIds = await deleteIds(database, ModelTableName.Storage, deleted ?? [], (error, id) =>
    logStorageFailure('deleting', error, id),
  );
  return failedRows + failedIds;
}

function logStorageFailure(what: 'updating' | 'deleting', error: unknown, id: unknown): void {
  const place =
    id === undefined ? `bulk ${what} storage, falling back to individual:` : `${what} storage record (id: ${id}):`;
  console.error(`[Sync] Error ${place}`, error);
}

/**
 * Writes as many items at once as a batch may hold, in statements of `statementSize` each: a transaction costs far more
 * than the rows in it. One that fails is halved until what cannot be written stands alone; returns how many did.
 */
async function writeInBatches<T>(
  database: LiveStoreDatabase,
  items: Iterable<T>,
  statementSize: number,
  statementsOf: (items: readonly T[], isHalved: boolean) => readonly SqlStatement[],
  logFailure: (error: unknown, item?: T) => void,
): Promise<number> {
  async function write(batch: readonly T[], isHalved: boolean): Promise<number> {
    try {
      const statements: SqlStatement[] = [];
      const takeBreak = createBreaks();
      for (let start = 0; start < batch.length; start += statementSize) {
        statements.push(...statementsOf(batch.slice(start, start + statementSize), isHalved));
        await takeBreak();
      }
      await database.connection.transaction(statements);
      return 0;
    } catch (error) {
      if (isUnusable(error)) throw error;
      if (!isHalved) logFailure(error);
      if (batch.length === 1) {
        logFailure(error, batch[0]);
        return 1;
      }
    }
    const middle = Math.ceil(batch.length / 2);
    return (await write(batch.slice(0, middle), true)) + (await write(batch.slice(middle), true));
  }

  const failures = await processInBatches(items, SYNC_CONFIG.BATCH_SIZE, (batch) => write(batch, false));
  return failures.reduce((sum, count) => sum + count, 0);
}

/** No fault of a row: the same rows will do once there is room again, so they must not be given up. */
const isUnusable = (error: unknown) => error instanceof SqliteError && error.reason !== 'failed';
