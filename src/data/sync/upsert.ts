/** Turns records into the statements that write them. */

import { VOCARI_SEED_TALKS } from '@/data/dubbing/seedTalks';
import type { SqlStatement, SqlValue } from '@/platform/sqlite/types';
import { ModelTableName } from '../database/schema';
import { SYNC_TABLES } from './changeSet';
import { isTalkTable, type SyncRecord } from './mapRecord';

/** Talks that ship with dubbed audio. */
export const SEEDED_DUBBED_TALK_IDS: ReadonlySet<string> = new Set(VOCARI_SEED_TALKS.map(({ id }) => String(id)));

const SEEDED_LIST = [...SEEDED_DUBBED_TALK_IDS].map((id) => `'${id.replaceAll("'", "''")}'`).join(', ');
const DUBBED_FIELDS = ['dubbedStreams', 'hasDubbedStreams', 'subtitlesMetadataUrl'] as const;
const TRANSLATION_TEXTS = ['title', 'description', 'speakerName'] as const;

export const toSnakeCase = (field: string): string =>
  field.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`).replace(/^_/, '');

/**
 * What a stored row takes over from the one that comes in: field to SQL expression. A column that no record has stays
 * as it is. `records` agree on which dubbed fields they have.
 */
export function buildUpsertUpdateSet(records: readonly SyncRecord[], tableName: string): Record<string, string> {
  const fields = new Set(records.flatMap((record) => Object.keys(record)));
  // A text that was taken back must go, so no text counts as one.
  if (tableName === ModelTableName.VideoTranslation) for (const text of TRANSLATION_TEXTS) fields.add(text);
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
  if (!isTalkTable(tableName)) return [upsertStatement(records, tableName, updatedAt)];
  const runs: SyncRecord[][] = [];
  let last = '';
  for (const record of records) {
    const has = DUBBED_FIELDS.filter((field) => field in record).join();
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
