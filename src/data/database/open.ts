/** Opens the content database, once in the life of the app. Everyone reads and writes through the handle it gives. */
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { toError } from '@/core/toError';
import { seedVocariTestData } from '@/data/dubbing/seed';
import { sqlite } from '@/platform/sqlite';
import type { SqliteConnection } from '@/platform/sqlite/types';
import { bindDatabase } from './bind';
import { migrateFromWatermelon } from './carryOver';
import { forgetDamage, isDamage, wasFoundDamaged, watchForDamage } from './damage';
import { logWithColor } from './log';
import { runMigrations } from './migrations';
import type { LiveStoreDatabase } from './schema';
import { shippedCopy } from './shippedCopy';

export const DEFAULT_DATABASE_NAME = 'vyk_livestore';

/**
 * One for the whole module rather than one per name; set only when every step of the opening has
 * succeeded.
 */
let handle: LiveStoreDatabase | undefined;
let opening: Promise<LiveStoreDatabase | Error> | undefined;

/** Never rejects: a failure is the answer, and the next call tries again. Calls during an opening share it. */
export async function getDatabase(name = DEFAULT_DATABASE_NAME): Promise<LiveStoreDatabase | Error> {
  if (handle) return handle;
  // Assigned before anything is awaited, so a second call in the meantime finds the promise and
  // opens nothing itself.
  opening ??= open(name);
  return opening;
}

async function open(name: string): Promise<LiveStoreDatabase | Error> {
  try {
    handle = await openFile(name).catch((failure) => replaceDamaged(name, failure));
    logWithColor('[LiveStoreDB] Database initialized successfully', 'green');
    return handle;
  } catch (failure) {
    console.error('[LiveStoreDB] Database initialization error:', failure);
    const error = toError(failure);
    ErrorTracker.logError(error, { context: { message: error.message, dbName: name } });
    // A kept promise would give every later call this same failure.
    opening = undefined;
    return error;
  }
}

async function openFile(name: string): Promise<LiveStoreDatabase> {
  // Has to come before the check for the file, which would otherwise find the damaged one and keep
  // it.
  if (await wasFoundDamaged()) await removeDamaged(name);
  await ensureDatabaseFromAssets(name);
  const connection = watchForDamage(await sqlite.open(`${name}.db`));
  try {
    await configureSQLitePragmas(connection);
    const database = bindDatabase(connection);
    await runMigrations(database, connection);
    // Needs the tables that `runMigrations` has just made sure of, as does the seed. A failed seed
    // costs only a warning.
    await migrateFromWatermelon(connection);
    await seedVocariTestData(database).catch((error) => console.warn('[vocariSeed] seed failed:', error));
    const [episodes] = await connection.all('SELECT COUNT(*) as count FROM podcast_episodes');
    console.log('[LiveStoreDB] Episode count after migration:', episodes?.[0] ?? 0);
    return database;
  } catch (error) {
    // The file must be let go before it can be replaced. A failure to close is only logged,
    // because `replaceDamaged` decides by the first error.
    await connection.close().catch((closingError) => {
      console.warn('[LiveStoreDB] Could not close the database:', closingError);
    });
    throw error;
  }
}

/** Other failures than damage stay failures: the file may be whole. */
async function replaceDamaged(name: string, failure: unknown): Promise<LiveStoreDatabase> {
  if (!isDamage(failure)) throw failure;
  await removeDamaged(name);
  // Called without a second catch: if the new file is damaged too, that failure goes to `open` and
  // there is no loop.
  return openFile(name);
}

async function removeDamaged(name: string): Promise<void> {
  ErrorTracker.logError(new Error('A damaged database was replaced'), { context: { dbName: name } });
  // File first, note second: if the removal fails, the damage stays on record and the next opening
  // tries again.
  await sqlite.remove(`${name}.db`);
  await forgetDamage();
}

/** A database that is there stays, whatever a newer app ships: the content sync keeps it current. */
async function ensureDatabaseFromAssets(name: string): Promise<void> {
  if (await sqlite.exists(`${name}.db`)) return;
  try {
    await sqlite.place(`${name}.db`, shippedCopy());
  } catch (error) {
    // `sqlite.open` then starts with an empty file, and the migrations create the tables.
    console.warn('[LiveStoreDB] Could not load database from assets, will create empty database:', error);
  }
}

async function configureSQLitePragmas(connection: SqliteConnection): Promise<void> {
  // WAL mode is stored in the file, but the other two hold for one connection and are set at each
  // opening. SQLite ignores `foreign_keys` inside a transaction, so this runs before any work.
  await connection.exec('PRAGMA journal_mode = WAL; PRAGMA foreign_keys = ON; PRAGMA synchronous = NORMAL;');
}
