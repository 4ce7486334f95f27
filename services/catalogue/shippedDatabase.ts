/*
 * Writes catalogue rows into a fresh SQLite database and returns the file's bytes. The app's own
 * schema creates the tables and also decides which fields of a row are stored, so the two cannot
 * drift apart. The steps need their order: schema, rows, compaction, export, and only then closing
 * and removal.
 */
import { getTableConfig } from 'drizzle-orm/sqlite-core';
import { schemaScript } from '@/data/database/ddl';
import { schema } from '@/data/database/schema';
import { sqlite } from '@/platform/sqlite/index.node';
import type { SqlValue } from '@/platform/sqlite/types';
import type { CatalogueTables, TableName } from './types';

/** Change sets call these tables by shorter names. */
const STORED_AS: Partial<Record<TableName, string>> = {
  videos: 'videos_from_sync',
  speakers: 'speakers_from_sync',
  video_speakers: 'video_speakers_from_sync',
  video_topic_tags: 'video_topic_tags_from_sync',
  related_videos: 'related_videos_from_sync',
  translations: 'video_translations',
};

/** A content database with these rows, and no cursor: the app works out where to begin. */
export async function databaseOf(tables: CatalogueTables): Promise<Uint8Array> {
  const name = 'catalogue.db';
  const connection = await sqlite.open(name);
  await connection.exec(schemaScript());
  // Keyed by the name in SQL, which can differ from the key in `schema`.
  const columnsOf = new Map(Object.values(schema).map((table) => [getTableConfig(table).name, getTableConfig(table)]));
  for (const [table, rows] of Object.entries(tables)) {
    const stored = STORED_AS[table as TableName] ?? table;
    const columns = columnsOf.get(stored)?.columns ?? [];
    const names = columns.map((column) => `"${column.name}"`).join(', ');
    // Names, placeholders and values all come from `columns`, so they line up, and a field without
    // a column is left out. A row without a `video_id` of its own puts its `id` there.
    await connection.bulk(
      `INSERT INTO ${stored} (${names}) VALUES (${columns.map(() => '?').join(', ')})`,
      (rows as readonly Readonly<Record<string, unknown>>[]).map((row) =>
        columns.map((column) =>
          toSql(column.name === 'video_id' ? (row.video_id ?? row.id) : row[column.name], column),
        ),
      ),
    );
  }
  // Rebuilds the file without unused pages, before its bytes are taken.
  await connection.exec('VACUUM');
  const bytes = await connection.export();
  await connection.close();
  await sqlite.remove(name);
  return bytes;
}

function toSql(value: unknown, { notNull, name }: { readonly notNull: boolean; readonly name: string }): SqlValue {
  if (typeof value === 'string' || typeof value === 'number') return value;
  if (typeof value === 'boolean') return value ? 1 : 0;
  if (value !== undefined && value !== null) return JSON.stringify(value);
  // Has to come before the check below, which would throw for this column if it allows no null.
  if (name === 'has_dubbed_streams') return 0;
  // Stops the build and names the column, so that a missing field shows here.
  if (notNull) throw new Error(`${name} has no value`);
  return null;
}
