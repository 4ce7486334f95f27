import type { ApiResponse } from '../services/http';
import { dataSyncApi } from './api';
import { isChangeSet, type SyncPayload } from './changeSet';

type ChangeFile = 'CURRENT' | 'DIFF' | 'BASE';
export type ChangeSource = `WATERMELON_${ChangeFile}` | `WATERMELON_TRANSLATIONS_${ChangeFile}`;

export interface FetchedChanges {
  readonly data: SyncPayload;
  /** The file that they came from. */
  readonly source: ChangeSource;
  /** The cursor that was asked with; 0 for everything. */
  readonly requestedTimestamp: number;
}

type Answer = ApiResponse<SyncPayload>;

/** A cursor as a whole number above 0, or 0. */
export function parseTimestamp(value: unknown): number {
  const isNumeric = typeof value === 'number' || typeof value === 'bigint' || /^\d+$/.test(String(value ?? ''));
  const timestamp = isNumeric ? Math.trunc(Number(value)) : 0;
  return Number.isFinite(timestamp) && timestamp > 0 ? timestamp : 0;
}

/** A time for the log; a cursor from outside may be none. */
export function isoTime(ms: number): string {
  const time = new Date(ms);
  return Number.isNaN(time.getTime()) ? 'no date' : time.toISOString();
}

export function isResponseSuccessful({ ok, status = 0 }: Partial<Answer>): boolean {
  return ok !== false && status >= 200 && status < 400;
}

export function isValidSyncPayload({ data }: Pick<ApiResponse, 'data'>): boolean {
  return isChangeSet(data);
}

export function describeResponse({ status, problem }: Partial<Answer>): string {
  return `status=${status ?? 0}, problem=${problem ?? 'NO_PROBLEM'}`;
}

/** The talks' changes since a cursor. Throws when no file could be had, with what became of each. */
export function getVideoChanges(cursor: unknown): Promise<FetchedChanges> {
  return fetchChanges(cursor, {
    tag: '[DataSync Talks]',
    subject: '',
    prefix: 'WATERMELON',
    current: dataSyncApi.getCurrent,
    diff: dataSyncApi.getDiff,
    base: dataSyncApi.getBase,
  });
}

export function getTranslationChanges(language: string, cursor: unknown): Promise<FetchedChanges> {
  return fetchChanges(cursor, {
    tag: '[DataSync Translations]',
    subject: language,
    prefix: 'WATERMELON_TRANSLATIONS',
    current: () => dataSyncApi.getTranslationCurrent(language),
    diff: (id) => dataSyncApi.getTranslationDiff(language, id),
    base: (id) => dataSyncApi.getTranslationBase(language, id),
  });
}

interface Files {
  readonly tag: string;
  /** What the messages are about; empty for the catalogue itself. */
  readonly subject: string;
  readonly prefix: 'WATERMELON' | 'WATERMELON_TRANSLATIONS';
  current(): Promise<Answer>;
  diff(id: number): Promise<Answer>;
  base(id: number): Promise<Answer>;
}

async function fetchChanges(cursor: unknown, files: Files): Promise<FetchedChanges> {
  const { tag, subject, prefix } = files;
  const forSubject = subject && ` for ${subject}`;
  const requestedTimestamp = parseTimestamp(cursor);
  const usable = (answer: Answer, file: ChangeFile): FetchedChanges | undefined =>
    isResponseSuccessful(answer) && answer.data && isValidSyncPayload(answer)
      ? { data: answer.data, source: `${prefix}_${file}`, requestedTimestamp }
      : undefined;

  /** A language that nobody translated into yet has no files, which is no failure. Some file stores say 403 for that. */
  const nothingYet = (answers: readonly Answer[]): FetchedChanges | undefined =>
    subject && answers.every(({ status }) => status === 404 || status === 403)
      ? { data: { changes: {} }, source: `${prefix}_CURRENT`, requestedTimestamp }
      : undefined;

  if (requestedTimestamp === 0) {
    console.log(`${tag} No valid timestamp${forSubject}, fetching full dataset`);
    const answer = await files.current();
    const changes = usable(answer, 'CURRENT') ?? nothingYet([answer]);
    if (changes) return changes;
    throw new Error(`${tag} Failed to fetch full dataset${forSubject}: ${describeResponse(answer)}`);
  }

  const since = `${requestedTimestamp} (${isoTime(requestedTimestamp)})`;
  console.log(`${tag} Requesting ${subject && `${subject} `}changes since ${since}`);
  const answers: Answer[] = [];
  const attempts: string[] = [];
  // A lost diff costs the whole file, which is never older; the base is what remains when that one fails too.
  for (const [file, get] of [
    ['DIFF', files.diff],
    ['CURRENT', files.current],
    ['BASE', files.base],
  ] as const) {
    const answer = await get(requestedTimestamp);
    const changes = usable(answer, file);
    if (changes) return changes;
    const id = file === 'CURRENT' ? '' : `(${requestedTimestamp})`;
    answers.push(answer);
    attempts.push(`${prefix}_${file}${id}: ${describeResponse(answer)}`);
  }
  const nothing = nothingYet(answers);
  if (nothing) return nothing;
  throw new Error([`${tag} Failed to sync payload${forSubject}.`, ...attempts].join(' '));
}
