/**
 * What the content network publishes, and what the app builds itself for talks that it learned of elsewhere: rows to
 * write and ids to delete, table by table.
 */
import { getTableColumns, getTableName } from 'drizzle-orm';
import type { SQLiteTable } from 'drizzle-orm/sqlite-core';
import { ModelTableName, schema } from '../database/schema';
import { visitWithBreaks } from './batches';
import { type Entries, isList, SoundEntries } from './textList';

/** A row as it comes, its fields in snake or camel case. */
export type ChangeRow = Readonly<Record<string, unknown>>;

export interface TableChanges {
  /** Both lists are written alike: a row whose id is there replaces it. */
  readonly created?: Entries<ChangeRow> | null;
  readonly updated?: Entries<ChangeRow> | null;
  readonly deleted?: Entries<string> | null;
}

export interface SyncPayload {
  readonly changes: Readonly<Record<string, TableChanges | null | undefined>>;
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

const tableNameOf = (name: string): string => ALIASES.get(name) ?? name;

/** What a change set has for one table of the database. */
export interface ReadChanges {
  /** The created ones first. */
  readonly rows: SoundEntries<ChangeRow>;
  readonly deleted: SoundEntries<string>;
  /** Lists that were none. */
  readonly brokenLists: number;
}

const LISTS = ['created', 'updated', 'deleted'] as const;

const isMissing = (value: unknown): value is null | undefined => value === null || value === undefined;
const isRecord = (value: unknown): value is Readonly<Record<string, unknown>> =>
  typeof value === 'object' && value !== null && !isList(value);
const isId = (value: unknown): value is string =>
  (typeof value === 'string' && value !== '') || typeof value === 'number';
const isRow = (value: unknown): value is ChangeRow => isRecord(value) && isId(value.id);

/** Whether a file can be read as a change set; what is wrong inside its tables costs only that part. */
export const isChangeSet = (data: unknown): data is SyncPayload => isRecord(data) && isRecord(data.changes);

export function hasAnySyncChanges({ changes }: SyncPayload): boolean {
  const isEmpty = (list: unknown) => isMissing(list) || (isList(list) && list.length === 0);
  return Object.values(changes).some(
    (table) => !isMissing(table) && !(isRecord(table) && LISTS.every((name) => isEmpty(table[name]))),
  );
}

/** The changes by table of the database; several names may lead to one. */
export function readChanges(changes: SyncPayload['changes']): ReadonlyMap<string, ReadChanges> {
  const tables = new Map<string, ReadChanges>();
  for (const name of new Set(Object.keys(changes).map(tableNameOf))) {
    const lists = { created: [] as Entries[], updated: [] as Entries[], deleted: [] as Entries[] };
    let brokenLists = 0;
    for (const [alias, table] of Object.entries(changes)) {
      if (tableNameOf(alias) !== name || isMissing(table)) continue;
      if (!isRecord(table)) brokenLists++;
      else {
        for (const kind of LISTS) {
          const list = table[kind];
          if (isList(list)) lists[kind].push(list);
          else if (!isMissing(list)) brokenLists++;
        }
      }
    }
    const rows = new SoundEntries([...lists.created, ...lists.updated], isRow);
    tables.set(name, { rows, deleted: new SoundEntries(lists.deleted, isId), brokenLists });
  }
  return tables;
}

/** The ids of all rows that a change set has for a table of the database. */
export async function listedIds(changes: SyncPayload['changes'], table: string): Promise<ReadonlySet<string>> {
  const ids = new Set<string>();
  await visitWithBreaks(readChanges(changes).get(table)?.rows ?? [], ({ id }) => ids.add(String(id)));
  return ids;
}

/** The same change set, taking nothing away. */
export const withoutDeletions = (payload: SyncPayload): SyncPayload => ({
  ...payload,
  changes: Object.fromEntries(
    Object.entries(payload.changes).map(([name, table]) => [name, isRecord(table) ? { ...table, deleted: [] } : table]),
  ),
});

export interface SyncTable {
  readonly name: string;
  /** Column names by field. */
  readonly columns: ReadonlyMap<string, string>;
  /** Fields that hold a number. */
  readonly numbers: ReadonlySet<string>;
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
    numbers: new Set(fields.filter(([, column]) => column.dataType === 'number').map(([field]) => field)),
    defaults: required.map(([field, column]) => [field, column.dataType === 'number' ? 0 : '']),
  };
}
