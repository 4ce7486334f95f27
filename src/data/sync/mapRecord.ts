import { normalizeDubbedStreamKeys } from '@/data/dubbing/languages';
import { possibleText } from '../database/possibleText';
import { possibleTime } from '../database/possibleTime';
import { ModelTableName } from '../database/schema';
import { type ChangeRow, SYNC_TABLES } from './changeSet';

/** A row under the field names of its table. */
export type SyncRecord = Readonly<Record<string, unknown>> & {
  readonly id: unknown;
  readonly createdAt: unknown;
  readonly updatedAt: unknown;
};

export interface DubbedFields {
  /** JSON: language code to stream address. */
  readonly dubbedStreams?: string;
  readonly hasDubbedStreams?: boolean;
  readonly subtitlesMetadataUrl?: unknown;
}

export const isTalkTable = (name: string): boolean =>
  name === ModelTableName.VideoFromSync || name === ModelTableName.VideoFromCache;

/** A translation may have any of them: one that its row leaves out stays as it is stored, `null` takes it back. */
export const TRANSLATION_TEXTS: readonly string[] = ['title', 'description', 'speakerName'];

/** Marks of the publisher's own bookkeeping, and fields that are set on their own below. */
const NOT_COPIED = new Set(['id', '_status', '_changed', 'dubbedVideoStreams']);

const TIMES: ReadonlySet<string> = new Set([
  'createdAt',
  'updatedAt',
  'published',
  'publishedAt',
  'lastPublished',
  'publishedTimestamp',
  'filmedTimestamp',
]);

/** SQLite keeps a word in a column of numbers, and who draws it fails. Undefined for what is no number. */
function soundNumber(field: string, value: unknown): number | undefined {
  if (TIMES.has(field)) return possibleTime(value) || undefined;
  const number = typeof value === 'string' && value.trim() ? Number(value) : value;
  return typeof number === 'number' && Number.isFinite(number) ? number : undefined;
}

const camelCaseNames = new Map<string, string>();

function toCamelCase(name: string): string {
  let field = camelCaseNames.get(name);
  if (field === undefined) {
    field = name.replace(/(?!^)_+([^_]?)/g, (_, letter: string) => letter.toUpperCase());
    camelCaseNames.set(name, field);
  }
  return field;
}

/** The record for one row of a change set, with a default for all that the app relies on. */
export function mapRecord(row: ChangeRow, tableName: string, appliedAt: number): SyncRecord {
  const table = SYNC_TABLES.get(tableName);
  const isTranslation = tableName === ModelTableName.VideoTranslation;
  const record: Record<string, unknown> = { id: row.id };
  for (const name of Object.keys(row)) {
    const value = row[name];
    const field = toCamelCase(name);
    if (value === undefined || NOT_COPIED.has(field)) continue;
    if (value !== null)
      record[field] = table?.numbers.has(field) ? soundNumber(field, value) : possibleText(field, value);
    else if (isTranslation && TRANSLATION_TEXTS.includes(field)) record[field] = null;
  }
  if (isTalkTable(tableName)) {
    record.videoId ??= row.id || '';
    Object.assign(record, mapDubbedSyncFields(row));
  }
  if (tableName === ModelTableName.Language) record.endonym ??= record.name ?? '';
  if (tableName === ModelTableName.Podcast) record.imageUrl16x9 ??= null;
  for (const [field, value] of table?.defaults ?? []) record[field] ??= value;
  record.createdAt ??= appliedAt;
  record.updatedAt ??= appliedAt;
  return record as SyncRecord;
}

/** What a talk's row says about dubbed audio, which has had several names; a field that it lacks is left out. */
export function mapDubbedSyncFields(row: ChangeRow): DubbedFields {
  const streams =
    row.dubbed_video_streams ?? row.dubbedVideoStreams ?? row.dubbed_streams ?? row.dubbedStreams ?? undefined;
  const hasStreams =
    row.has_dubbed_streams ?? row.hasDubbedStreams ?? row.has_dubbed_media ?? row.hasDubbedMedia ?? undefined;
  const subtitlesMetadataUrl = row.subtitles_metadata_url ?? row.subtitlesMetadataUrl ?? undefined;
  return {
    ...(streams !== undefined && { dubbedStreams: toNormalizedJson(streams, row.url) }),
    ...(hasStreams !== undefined && { hasDubbedStreams: Boolean(hasStreams) }),
    ...(subtitlesMetadataUrl !== undefined && { subtitlesMetadataUrl }),
  };
}

/** The streams under normalised language codes, the talk's own one under "en". */
function toNormalizedJson(streams: unknown, url: unknown): string {
  const text = typeof streams === 'string' ? streams : JSON.stringify(streams);
  const parsed = typeof streams === 'string' ? parse(streams) : streams;
  if (typeof parsed !== 'object' || parsed === null) return text;
  const normalized = normalizeDubbedStreamKeys(parsed as Record<string, string>) ?? {};
  const isHttpsUrl = typeof url === 'string' && url.startsWith('https://');
  if (isHttpsUrl && Object.keys(normalized).length > 0 && !Object.hasOwn(normalized, 'en')) normalized.en = url;
  return JSON.stringify(normalized);
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
