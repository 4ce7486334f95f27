/**
 * What the content network publishes, and what the app builds itself for talks that it learned of elsewhere: rows to
 * write and ids to delete, table by table.
 */
import { getTableColumns, getTableName } from 'drizzle-orm';
import type { SQLiteTable } from 'drizzle-orm/sqlite-core';
import { ModelTableName, schema } from '../database/schema';

/** A row as it comes, its fields in snake or camel case. */
export type ChangeRow = Readonly<Record<string, unknown>>;

export interface TableChanges {
  /** Both lists are written alike: a row whose id is there replaces it. */
  readonly created?: readonly ChangeRow[] | null;
  readonly updated?: readonly ChangeRow[] | null;
  readonly deleted?: readonly string[] | null;
}

export interface SyncPayload {
  readonly changes: Readonly<Record<string, TableChanges>>;
  /** ms: the cursor to ask for later changes with. */
  readonly timestamp?: number | string;
}

/** Short names stand for the synced tables. */
const ALIASES: ReadonlyMap<string, string> = new Map([
  [ModelTableName.Video, ModelTableName.VideoFromSync],
  [ModelTableName.Speaker, ModelTableName.SpeakerFromSync],
  [ModelTableName.VideoSpeaker, ModelTableName.VideoSpeakerFromSync],
  [ModelTableName.VideoTopicTag, ModelTableName.VideoTopicTagFromSync],
  [ModelTableName.RelatedVideo, ModelTableName.RelatedVideoFromSync],
  ['translations', ModelTableName.VideoTranslation],
]);

export const tableNameOf = (name: string): string => ALIASES.get(name) ?? name;

export interface SyncTable {
  readonly name: string;
  /** Column names by field. */
  readonly columns: ReadonlyMap<string, string>;
  /** What a row gets where it has nothing to say. */
  readonly defaults: readonly (readonly [field: string, value: string | number | null])[];
}

const { storage, relatedVideosFromCache, downloadedTalks, ...contentTables } = schema;

/** The tables that a change set may write like any other; key-value rows go a way of their own. */
export const SYNC_TABLES: ReadonlyMap<string, SyncTable> = new Map(
  Object.values(contentTables).map((table) => [getTableName(table), syncTableOf(table)]),
);

function syncTableOf(table: SQLiteTable): SyncTable {
  const fields = Object.entries(getTableColumns(table));
  const own = fields.filter(([field]) => field !== 'id' && field !== 'createdAt' && field !== 'updatedAt');
  const required = own.filter(([, column]) => column.notNull && !column.hasDefault);
  return {
    name: getTableName(table),
    columns: new Map(fields.map(([field, column]) => [field, column.name])),
    defaults: required.map(([field, column]) => [field, column.dataType === 'number' ? 0 : '']),
  };
}
