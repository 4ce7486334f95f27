/** Dubbed languages: one spelling for each code, their names, and the order in which they are offered. */

/** Normalised language code to the address of the talk's HLS stream in that language. */
export type DubbedStreams = Record<string, string>;

/**
 * What the language sheet shows for one language. Codes outside the table get an entry too, with
 * the code in capitals for both names and no country.
 */
export interface DubbedLanguageMeta {
  readonly code: string;
  /** English name. */
  readonly label: string;
  /** The language's name in itself. */
  readonly endonym: string;
  /** ISO 3166-1. */
  readonly countryCode?: string;
  /**
   * Left out, not false, for languages written from left to right and for codes outside the table.
   */
  readonly isRtl?: true;
}

export interface DubbedLanguageOption extends DubbedLanguageMeta {
  /** The language spoken in the talk. */
  readonly isOriginal: boolean;
}

/**
 * Keys are in lower case because the code is lowercased before the lookup. Only one step is
 * followed, so a target must not be an alias itself. Simplified and Traditional Chinese both end
 * in `zh-cn`, so a talk can keep one stream for the two.
 */
const DUBBED_LANGUAGE_ALIASES: Readonly<Record<string, string>> = {
  arb: 'ar',
  'pt-br': 'pt',
  zh: 'zh-cn',
  'zh-hans': 'zh-cn',
  'zh-hant': 'zh-cn',
  'zh-tw': 'zh-cn',
  cmn: 'zh-cn',
};

/**
 * Each code may stand here once, as a later row would replace an earlier one. Rows whose code is
 * also an alias, such as `pt-br`, are found only by reading the table directly: `getLanguageMeta`
 * turns `pt-br` into `pt` first and returns plain Portuguese.
 */
const ROWS: readonly (readonly [code: string, label: string, endonym: string, countryCode: string])[] = [
  ['en', 'English', 'English', 'US'],
  ['pt-br', 'Portuguese (Brazilian)', 'Português Brasileiro', 'BR'],
  ['es', 'Spanish', 'Español', 'ES'],
  ['fr', 'French', 'Français', 'FR'],
  ['de', 'German', 'Deutsch', 'DE'],
  ['it', 'Italian', 'Italiano', 'IT'],
  ['ja', 'Japanese', '日本語', 'JP'],
  ['ko', 'Korean', '한국어', 'KR'],
  ['ru', 'Russian', 'Русский', 'RU'],
  ['zh-cn', 'Chinese (Mandarin)', '中文（普通话）', 'CN'],
  ['zh-tw', 'Chinese (Traditional)', '繁體中文', 'TW'],
  ['ar', 'Arabic', 'العربية', 'SA'],
  ['he', 'Hebrew', 'עברית', 'IL'],
  ['tr', 'Turkish', 'Türkçe', 'TR'],
  ['hi', 'Hindi', 'हिन्दी', 'IN'],
  ['pt', 'Portuguese', 'Português', 'PT'],
  ['pl', 'Polish', 'Polski', 'PL'],
  ['nl', 'Dutch', 'Nederlands', 'NL'],
  ['sv', 'Swedish', 'Svenska', 'SE'],
  ['no', 'Norwegian', 'Norsk', 'NO'],
  ['nb', 'Norwegian Bokmål', 'Norsk Bokmål', 'NO'],
  ['da', 'Danish', 'Dansk', 'DK'],
  ['fi', 'Finnish', 'Suomi', 'FI'],
  ['cs', 'Czech', 'Čeština', 'CZ'],
  ['uk', 'Ukrainian', 'Українська', 'UA'],
  ['ro', 'Romanian', 'Română', 'RO'],
  ['el', 'Greek', 'Ελληνικά', 'GR'],
  ['th', 'Thai', 'ไทย', 'TH'],
  ['vi', 'Vietnamese', 'Tiếng Việt', 'VN'],
  ['id', 'Indonesian', 'Bahasa Indonesia', 'ID'],
  ['ms', 'Malay', 'Bahasa Melayu', 'MY'],
  ['fa', 'Persian', 'فارسی', 'IR'],
  ['ur', 'Urdu', 'اُردُو', 'PK'],
  ['hu', 'Hungarian', 'Magyar', 'HU'],
  ['bg', 'Bulgarian', 'Български', 'BG'],
  ['sk', 'Slovak', 'Slovenčina', 'SK'],
  ['sl', 'Slovenian', 'Slovenščina', 'SI'],
  ['sr', 'Serbian', 'Српски', 'RS'],
  ['hr', 'Croatian', 'Hrvatski', 'HR'],
  ['ca', 'Catalan', 'Català', 'ES'],
  ['bn', 'Bengali', 'বাংলা', 'BD'],
  ['ta', 'Tamil', 'தமிழ்', 'IN'],
  ['te', 'Telugu', 'తెలుగు', 'IN'],
  ['ml', 'Malayalam', 'മലയാളം', 'IN'],
  ['mr', 'Marathi', 'मराठी', 'IN'],
  ['gu', 'Gujarati', 'ગુજરાતી', 'IN'],
  ['pa', 'Punjabi', 'ਪੰਜਾਬੀ', 'IN'],
  ['af', 'Afrikaans', 'Afrikaans', 'ZA'],
  ['sw', 'Swahili', 'Kiswahili', 'TZ'],
  ['az', 'Azerbaijani', 'Azərbaycanca', 'AZ'],
  ['kk', 'Kazakh', 'Қазақша', 'KZ'],
  ['hy', 'Armenian', 'Հայերեն', 'AM'],
  ['ka', 'Georgian', 'ქართული', 'GE'],
  ['mn', 'Mongolian', 'Монгол', 'MN'],
  ['my', 'Burmese', 'မြန်မာ', 'MM'],
  ['km', 'Khmer', 'ខ្មែរ', 'KH'],
  ['lo', 'Lao', 'ລາວ', 'LA'],
  ['si', 'Sinhala', 'සිංහල', 'LK'],
  ['ne', 'Nepali', 'नेपाली', 'NP'],
  ['am', 'Amharic', 'አማርኛ', 'ET'],
  ['so', 'Somali', 'Soomaali', 'SO'],
  ['sq', 'Albanian', 'Shqip', 'AL'],
  ['lt', 'Lithuanian', 'Lietuvių', 'LT'],
  ['lv', 'Latvian', 'Latviešu', 'LV'],
  ['et', 'Estonian', 'Eesti', 'EE'],
  ['is', 'Icelandic', 'Íslenska', 'IS'],
  ['gl', 'Galician', 'Galego', 'ES'],
  ['eu', 'Basque', 'Euskara', 'ES'],
  ['zh', 'Chinese', '中文', 'CN'],
];
/**
 * Compared with the codes of the rows as they are written, so a new right-to-left language needs
 * an entry here as well as a row.
 */
const RTL_CODES = new Set(['ar', 'he', 'fa', 'ur']);

/**
 * Spreading false adds nothing, which is how `isRtl` stays absent for the others. The result is a
 * plain object with inherited names, so a lookup with an outside code needs an own-property check
 * first.
 */
export const DUBBED_LANGUAGES: Readonly<Record<string, DubbedLanguageMeta>> = Object.fromEntries(
  ROWS.map(([code, label, endonym, countryCode]) => [
    code,
    { code, label, endonym, countryCode, ...(RTL_CODES.has(code) && { isRtl: true as const }) },
  ]),
);

/**
 * The position is the sort key in `getSortedVocariLanguages`. Entries have to be normalised codes,
 * since those are what it looks for: `pt-br` here would never match.
 */
export const MAIN_LANGUAGE_ORDER: readonly string[] = [
  'ar',
  'zh-cn',
  'de',
  'en',
  'es',
  'fr',
  'it',
  'ja',
  'ko',
  'pt',
  'ru',
  'tr',
];

/** The one spelling under which codes are compared and streams are looked up. */
export function normalizeDubbedLanguageCode(code: string | null | undefined): string {
  // A missing code becomes an empty string, so callers always get text to compare.
  const lowerCase = (code ?? '').toLowerCase();
  // Asks for own properties only; otherwise a code such as `constructor` would find what the
  // object inherits.
  return Object.hasOwn(DUBBED_LANGUAGE_ALIASES, lowerCase)
    ? (DUBBED_LANGUAGE_ALIASES[lowerCase] ?? lowerCase)
    : lowerCase;
}

/**
 * Gives a new object and leaves the one passed in unchanged; null and undefined come back as they
 * are. When two keys fold into one, the later address wins: `pt-br` then `pt` leaves only the
 * address of `pt`.
 */
export function normalizeDubbedStreamKeys<T extends DubbedStreams | null | undefined>(streams: T): T {
  if (!streams) return streams;
  return Object.fromEntries(
    Object.entries(streams).map(([code, address]) => [normalizeDubbedLanguageCode(code), address]),
  ) as T;
}

/**
 * Never fails: a known code gives the table's own entry, shared by all callers, and an unknown one
 * such as `xx` gets a new entry named `XX`.
 */
export function getLanguageMeta(code: string | null | undefined): DubbedLanguageMeta {
  const normalized = normalizeDubbedLanguageCode(code);
  const known = Object.hasOwn(DUBBED_LANGUAGES, normalized) ? DUBBED_LANGUAGES[normalized] : undefined;
  const name = normalized.toUpperCase();
  return known ?? { code: normalized, label: name, endonym: name };
}

/** What the language sheet lists: the offered languages and the talk's own, each once. */
export function getSortedVocariLanguages(
  offered: readonly string[] | null | undefined,
  originalLanguage: string | null | undefined,
): DubbedLanguageOption[] {
  const original = normalizeDubbedLanguageCode(originalLanguage);
  // Languages outside the main order share the place 12, one past the last index, so they come
  // after the main ones and are ordered among themselves by code.
  const place = (code: string) => {
    const index = MAIN_LANGUAGE_ORDER.indexOf(code);
    return index < 0 ? MAIN_LANGUAGE_ORDER.length : index;
  };
  // Normalising comes before the set, or `pt-br` and `pt` would be listed twice. The original is
  // put in first only to be sure that it is there; sorting decides its place. With `en` as the
  // original, `tr`, `hi` and `ar` give `ar`, `en`, `tr`, `hi`.
  return [...new Set([original, ...(offered ?? []).map(normalizeDubbedLanguageCode)])]
    .sort((a, b) => place(a) - place(b) || a.localeCompare(b))
    .map((code) => ({ ...getLanguageMeta(code), isOriginal: code === original }));
}
