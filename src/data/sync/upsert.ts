/** Turns records into the statements that write them. */

import { VOCARI_SEED_TALKS } from '@/data/dubbing/seedTalks';
import type { SqlStatement, SqlValue } from '@/platform/sqlite/types';
import { ModelTableName } from '../database/schema';
import { SYNC_TABLES } from './changeSet';
import { isTalkTable, type SyncRecord, TRANSLATION_TEXTS } from './mapRecord';

/** Talks that ship with dubbed audio. */
export const SEEDED_DUBBED_TALK_IDS: ReadonlySet<string> = new Set(VOCARI_SEED_TALKS.map(({ id }) => String(id)));

const SEEDED_LIST = [...SEEDED_DUBBED_TALK_IDS].map((id) => `'${id.replaceAll("'", "''")}'`).join(', ');
const DUBBED_FIELDS: readonly string[] = ['dubbedStreams', 'hasDubbedStreams', 'subtitlesMetadataUrl'];

/** What a row may leave out, and then leaves as it is stored. All other fields have a default. */
function optionalFields(tableName: string): readonly string[] {
  if (isTalkTable(tableName)) return DUBBED_FIELDS;
  return tableName === ModelTableName.VideoTranslation ? TRANSLATION_TEXTS : [];
}

export const toSnakeCase = (field: string): string =>
  field.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`).replace(/^_/, '');

/**
 * What a stored row takes over from the one that comes in: field to SQL expression. A column that no record has stays
 * as it is. `records` agree on which optional fields they have.
 */
export function buildUpsertUpdateSet(records: readonly SyncRecord[], tableName: string): Record<string, string> {
  const fields = new Set(records.flatMap((record) => Object.keys(record)));
  fields.delete('id');
  // The picture that the app filled in is better than what the catalogue has.
  if (tableName === ModelTableName.Podcast) fields.delete('imageUrl16x9');

  const columns = SYNC_TABLES.get(tableName)?.columns;
  const updates: Record<string, string> = {};
  for (const field of fields) {
    if (columns?.has(field)) updates[field] = `excluded."${toSnakeCase(field)}"`;
  }
  if (updates.hasDubbedStreams && isTalkTable(tableName) && SEEDED_LIST) {
    // The dubs that ship with the app are there, whatever the catalogue knows of them.
    const stored = `"${tableName}"."has_dubbed_streams"`;
    updates.hasDubbedStreams = `CASE WHEN "${tableName}"."id" IN (${SEEDED_LIST}) AND ${stored} = 1 THEN 1 ELSE ${updates.hasDubbedStreams} END`;
  }
  return updates;
}

/** Statements that write the records in their order, one for as many as possible. */
export function upsertStatements(
  records: readonly SyncRecord[],
  tableName: string,
  updatedAt?: number,
): SqlStatement[] {
  const optional = optionalFields(tableName);
  if (optional.length === 0) return [upsertStatement(records, tableName, updatedAt)];
  const runs: SyncRecord[][] = [];
  let last = '';
  for (const record of records) {
    const has = optional.filter((field) => field in record).join();
    if (runs.length === 0 || has !== last) runs.push([]);
    runs.at(-1)?.push(record);
    last = has;
  }
  return runs.map((run) => upsertStatement(run, tableName, updatedAt));
}

function upsertStatement(records: readonly SyncRecord[], tableName: string, updatedAt?: number): SqlStatement {
  const columns = SYNC_TABLES.get(tableName)?.columns ?? new Map<string, string>();
  const present = new Set(records.flatMap((record) => Object.keys(record)));
  const fields = [...columns.keys()].filter((field) => present.has(field));
  const updates = buildUpsertUpdateSet(records, tableName);
  if (updatedAt !== undefined) updates.updatedAt = '?';
  const names = fields.map((field) => `"${columns.get(field)}"`).join(', ');
  const row = `(${fields.map(() => '?').join(', ')})`;
  const set = Object.entries(updates).map(([field, value]) => `"${columns.get(field)}" = ${value}`);
  const parameters: SqlValue[] = [];
  for (const record of records) for (const field of fields) parameters.push(toSqlValue(record[field]));
  if (updatedAt !== undefined) parameters.push(updatedAt);
  return {
    sql: `INSERT INTO "${tableName}" (${names}) VALUES ${records.map(() => row).join(', ')} ON CONFLICT("id") DO UPDATE SET ${set.join(', ')}`,
    parameters,
  };
}

export function toSqlValue(value: unknown): SqlValue {
  if (value === null || value === undefined) return null;
  if (typeof value === 'boolean') return value ? 1 : 0;
  if (typeof value === 'string' || typeof value === 'number') return value;
  throw new TypeError(`A column can't hold a value of type ${typeof value}`);
}
