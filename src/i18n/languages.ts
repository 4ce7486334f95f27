/*
 * Provides the choices for two lists, the languages of subtitles and those of the app itself.
 * Subtitle options are built once from a fixed table and keep their English labels. App options
 * are built from `appLocales` and ask `t` for their label each time it is read, so they follow the
 * language of the app. Both kinds are kept as objects by code for looking up, and as arrays for
 * listing.
 */
import { type AppLocale, appLocales } from './appLocales';
import { t } from './t';

/** A row of a list of languages; a chosen one carries a check mark. */
export interface SubtitleLanguageOption {
  /**
   * The same code as `value`.
   */
  readonly id: string;
  readonly value: string;
  readonly label: string;
  readonly isCheck: true;
  readonly type: 'language';
}

/** Subtitle languages with their English names, which are shown untranslated. */
const SUBTITLE_LANGUAGE_NAMES: Readonly<Record<string, string>> = {
  aeb: 'Tunisian Arabic',
  af: 'Afrikaans',
  am: 'Amharic',
  ar: 'Arabic',
  arq: 'Algerian Arabic',
  'art-x-bork': 'Bork, bork, bork!',
  as: 'Assamese',
  ast: 'Asturian',
  az: 'Azerbaijani',
  be: 'Belarusian',
  bg: 'Bulgarian',
  bi: 'Bislama',
  bn: 'Bengali',
  bo: 'Tibetan',
  bs: 'Bosnian',
  ca: 'Catalan',
  ceb: 'Cebuano',
  cnh: 'Hakha Chin',
  cs: 'Czech',
  da: 'Danish',
  de: 'German',
  dz: 'Dzongkha',
  el: 'Greek',
  en: 'English',
  eo: 'Esperanto',
  es: 'Spanish',
  et: 'Estonian',
  eu: 'Basque',
  fa: 'Persian',
  fi: 'Finnish',
  fil: 'Filipino',
  fo: 'Faroese',
  fr: 'French',
  'fr-ca': 'French (Canada)',
  ga: 'Irish',
  gl: 'Galician',
  gu: 'Gujarati',
  ha: 'Hausa',
  he: 'Hebrew',
  hi: 'Hindi',
  hr: 'Croatian',
  ht: 'Haitian Creole',
  hu: 'Hungarian',
  hup: 'Hupa',
  hy: 'Armenian',
  id: 'Indonesian',
  ig: 'Igbo',
  inh: 'Ingush',
  is: 'Icelandic',
  it: 'Italian',
  ja: 'Japanese',
  ka: 'Georgian',
  kk: 'Kazakh',
  km: 'Khmer',
  kn: 'Kannada',
  ko: 'Korean',
  ku: 'Kurdish',
  ky: 'Kyrgyz',
  la: 'Latin',
  lb: 'Luxembourgish',
  lo: 'Lao',
  lt: 'Lithuanian',
  ltg: 'Latgalian',
  lv: 'Latvian',
  mfe: 'Mauritian',
  mg: 'Malagasy',
  mk: 'Macedonian',
  ml: 'Malayalam',
  mn: 'Mongolian',
  mr: 'Marathi',
  ms: 'Malay',
  mt: 'Maltese',
  my: 'Burmese',
  nb: 'Norwegian Bokmål',
  ne: 'Nepali',
  nl: 'Dutch',
  nn: 'Norwegian Nynorsk',
  oc: 'Occitan',
  pa: 'Punjabi',
  pl: 'Polish',
  ps: 'Pashto',
  pt: 'Portuguese',
  'pt-br': 'Portuguese (Brazil)',
  ro: 'Romanian',
  ru: 'Russian',
  rup: 'Aromanian',
  ry: 'Rusyn',
  sc: 'Sardinian',
  sh: 'Serbo-Croatian',
  si: 'Sinhala',
  sk: 'Slovak',
  sl: 'Slovenian',
  so: 'Somali',
  sq: 'Albanian',
  sr: 'Serbian',
  sv: 'Swedish',
  sw: 'Swahili',
  szl: 'Silesian',
  ta: 'Tamil',
  te: 'Telugu',
  tg: 'Tajik',
  th: 'Thai',
  tk: 'Turkmen',
  tl: 'Tagalog',
  tlh: 'Klingon',
  tr: 'Turkish',
  tt: 'Tatar',
  ug: 'Uyghur',
  uk: 'Ukrainian',
  ur: 'Urdu',
  uz: 'Uzbek',
  vi: 'Vietnamese',
  'zh-cn': 'Chinese (Simplified)',
  'zh-tw': 'Chinese (Traditional)',
};

/**
 * In the order of the table above, which goes by code and not by name.
 */
export const availableSubtitleLanguages: readonly string[] = Object.keys(SUBTITLE_LANGUAGE_NAMES);

/**
 * Each option is made once, so looking up a code twice gives the same object.
 */
export const availableLanguagesObj: Readonly<Record<string, SubtitleLanguageOption>> = Object.fromEntries(
  Object.entries(SUBTITLE_LANGUAGE_NAMES).map(([code, label]) => [
    code,
    { id: code, value: code, label, isCheck: true, type: 'language' },
  ]),
);

/** Absent for "off" and for codes that are written differently. */
export function getSubtitleLanguage(code: string | null | undefined): SubtitleLanguageOption | undefined {
  // `hasOwn` keeps a word such as "constructor" from finding what each object inherits. The code
  // must match exactly: "pt-br" has an entry, "pt-BR" has none.
  return code && Object.hasOwn(availableLanguagesObj, code) ? availableLanguagesObj[code] : undefined;
}

export interface AppLocaleOption {
  readonly id: AppLocale;
  readonly value: AppLocale;
  /** In the language that the app shows at the moment of reading. */
  readonly label: string;
}

/**
 * The same array as `appLocales` under a second name, so changing one would change the other.
 */
export const availableAppLocales = appLocales;

const appLocaleOption = (id: AppLocale): AppLocaleOption => ({
  id,
  value: id,
  // A getter, because a plain property would keep the text of the moment when the option was made.
  // Copying an option with a spread does just that: the copy holds a fixed string.
  get label() {
    return t(`appLanguage.${id}`);
  },
});

/**
 * `Object.fromEntries` forgets which keys it was given, hence the assertion. It holds because each
 * of `appLocales` gets an entry.
 */
export const appLocalesObj = Object.fromEntries(appLocales.map((id) => [id, appLocaleOption(id)])) as Readonly<
  Record<AppLocale, AppLocaleOption>
>;

/**
 * Reads both labels through their getters, so the result depends on the language shown at that
 * moment. Equal labels give 0 and stay in the order of `appLocales`.
 */
const compareLabels = (a: AppLocaleOption, b: AppLocaleOption) => (a.label < b.label ? -1 : a.label > b.label ? 1 : 0);

/**
 * `Object.values` makes a new array, so sorting in place leaves `appLocalesObj` as it was. The
 * labels are read while this module loads, so `t` must already work by then.
 */
export const appLocalesList: readonly AppLocaleOption[] = Object.values(appLocalesObj).sort(compareLabels);
