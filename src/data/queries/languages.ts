/*
 * Reads languages from the database and gives each row a label in the language of the interface.
 * The functions that return lists differ in their condition alone and meet in `findLanguages`,
 * which sorts and converts the rows. Codes are lower-cased before they are compared, so `EN` asks
 * for `en`; this relies on stored codes being in lower case.
 */
import { and, asc, eq, inArray, notInArray, type SQL } from 'drizzle-orm';
import { t } from '@/i18n/t';
import { type LiveStoreDatabase, languages, videoLanguages } from '../database/schema';

/** A language of the catalogue, in the shape of a list's option. Other tables know it by `id`, screens by `code`. */
export type LanguageRecord = typeof languages.$inferSelect & {
  /** Its name in the language of the interface. */
  readonly label: string;
  /**
   * Holds the `id`, whereas the `value` of a `SubtitleOption` holds the code.
   */
  readonly value: string;
  readonly listKey: string;
};

export interface SubtitleOption {
  readonly value: string;
  /** Follows `isEnabled`. */
  readonly label: string;
  readonly type: 'language';
  isEnabled: boolean;
}

export function findAllLanguagesByName(database: LiveStoreDatabase): Promise<LanguageRecord[]> {
  return findLanguages(database);
}

export async function findLanguageByCode(database: LiveStoreDatabase, code: string): Promise<LanguageRecord | null> {
  const rows = await database.select().from(languages).where(eq(languages.code, code.toLowerCase())).limit(1);
  return rows[0] ? toRecord(rows[0]) : null;
}

export async function findLanguagesByCodes(
  database: LiveStoreDatabase,
  codes: readonly string[],
): Promise<LanguageRecord[]> {
  // No codes means no languages, and no query. The result is sorted by name, not in the order of
  // the codes.
  return codes.length > 0 ? findLanguages(database, hasCode(codes)) : [];
}

/** Languages in which some talk has subtitles. */
export function findLanguagesUsedInVideos(
  database: LiveStoreDatabase,
  excludedIds: readonly string[] = [],
): Promise<LanguageRecord[]> {
  return findLanguages(database, isUsed(database, excludedIds));
}

export async function findLanguagesByCodesUsedInVideos(
  database: LiveStoreDatabase,
  codes: readonly string[],
  excludedIds: readonly string[] = [],
): Promise<LanguageRecord[]> {
  return codes.length > 0 ? findLanguages(database, and(hasCode(codes), isUsed(database, excludedIds))) : [];
}

export function languageToSubtitle(language: LanguageRecord): SubtitleOption {
  return {
    value: language.code,
    type: 'language',
    isEnabled: true,
    // Worked out at each read, so switching `isEnabled` changes the text at once. Spreading the
    // option into a new object would freeze the label as it was at that moment.
    get label() {
      return this.isEnabled ? language.label : t('player.unavailable', { language: language.label });
    },
  };
}

const hasCode = (codes: readonly string[]) =>
  inArray(
    languages.code,
    codes.map((code) => code.toLowerCase()),
  );

/**
 * Excluded languages are given by `id`, not by code. The inner query reduces the links between
 * talks and languages to one row for each language.
 */
const isUsed = (database: LiveStoreDatabase, excludedIds: readonly string[]) =>
  and(
    inArray(languages.id, database.selectDistinct({ id: videoLanguages.languageId }).from(videoLanguages)),
    notInArray(languages.id, [...excludedIds]),
  );

async function findLanguages(database: LiveStoreDatabase, condition?: SQL): Promise<LanguageRecord[]> {
  // Without a condition this returns all languages. The order follows the stored `name` and not
  // the translated `label`, so it stays the same when the interface changes its language.
  return (await database.select().from(languages).where(condition).orderBy(asc(languages.name))).map(toRecord);
}

/** In the language that the interface has now, also for a record read before it changed. */
export const toRecord = (row: typeof languages.$inferSelect): LanguageRecord => ({
  ...row,
  label: t(`appLanguage.${row.code}`, undefined, row.name),
  value: row.id,
  listKey: row.code,
});
