/**
 * Brings any content database up to date: the one that ships with the app, one of an earlier version, or an empty file.
 * Runs at every opening; each statement changes nothing where its work is done already. Few long scripts, because every
 * call is a trip to another thread while the user waits for the first screen; those that can go together do.
 */
import { eq, getTableName } from 'drizzle-orm';

import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { PODCASTS_THUMBAILS_16x9 } from '@/core/podcastShows';
import type { SqliteConnection } from '@/platform/sqlite/types';
import { createTableStatement, DUBBED_COLUMNS, schemaIndexStatements } from './ddl';
import { type LiveStoreDatabase, podcasts, schema, videosFromCache, videosFromSync } from './schema';

const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error));

export async function runMigrations(database: LiveStoreDatabase, connection: SqliteConnection): Promise<void> {
  try {
    const tables = Object.values(schema);
    const afterPodcasts = tables.indexOf(podcasts) + 1;
    await connection.exec(tables.slice(0, afterPodcasts).map(createTableStatement).join('\n'));
    await addPodcastImages(database, connection);
    await connection.exec(tables.slice(afterPodcasts).map(createTableStatement).join('\n'));
    const talkTables = [videosFromSync, videosFromCache].map(getTableName);
    const columns = talkTables.flatMap((table) =>
      Object.entries(DUBBED_COLUMNS).map(([column, type]) => addColumnIfMissing(connection, table, column, type)),
    );
    await Promise.all(columns);
    const index = (table: string) =>
      `CREATE INDEX IF NOT EXISTS ${table}_has_dubbed_streams_idx ON ${table}(has_dubbed_streams);`;
    await connection.exec(talkTables.map(index).join('\n'));
  } catch (error) {
    console.error('[Migrations] Error running migrations:', error);
    throw error;
  }
  try {
    await connection.exec(schemaIndexStatements().join('\n'));
  } catch (error) {
    // Slower, but whole: the app can run without an index.
    ErrorTracker.logError('Migrations::createIndexes', error);
  }
}

/** Names and type are ours, never outside data: they become part of the statement. */
export async function addColumnIfMissing(
  connection: SqliteConnection,
  table: string,
  column: string,
  type: string,
): Promise<void> {
  try {
    await connection.exec(`ALTER TABLE ${table} ADD COLUMN ${column} ${type};`);
  } catch (error) {
    if (!/duplicate column name/i.test(messageOf(error))) throw error;
  }
}

async function addPodcastImages(database: LiveStoreDatabase, connection: SqliteConnection): Promise<void> {
  try {
    await connection.exec('ALTER TABLE podcasts ADD COLUMN image_url_16x9 TEXT;');
    console.log('[Migrations] Added image_url_16x9 column to podcasts table');
    await populatePodcastThumbnails16x9(database, PODCASTS_THUMBAILS_16x9);
    console.log('[Migrations] Populated podcast thumbnails 16x9');
  } catch (error) {
    if (messageOf(error).includes('duplicate column name')) return;
    console.warn('[Migrations] Error adding image_url_16x9 column:', error);
  }
}

/** Gives shows without a wide picture the one of the table; a stored picture stays. */
export async function populatePodcastThumbnails16x9(
  database: LiveStoreDatabase,
  thumbnails: Readonly<Record<string, string>>,
): Promise<void> {
  const now = Date.now();
  for (const { id, imageUrl16x9: stored } of await database.select().from(podcasts)) {
    const imageUrl16x9 = Object.hasOwn(thumbnails, id) ? thumbnails[id] : undefined;
    if (!imageUrl16x9 || stored) continue;
    await database.update(podcasts).set({ imageUrl16x9, updatedAt: now }).where(eq(podcasts.id, id));
  }
}
