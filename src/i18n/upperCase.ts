import { rtlParagraph } from './bidi';
import { languages } from './catalogues';
import { isRtlCode } from './locale';
import { DEFAULT_LOCALE, getCurrentLocale } from './runtime';

const DOTTED_CAPITAL_I = '\u0130';

/** Greek capitals carry no accent. */
const GREEK_PLAIN: Readonly<Record<string, string>> = {
  '\u0301': '',
  Ά: 'Α',
  Έ: 'Ε',
  Ή: 'Η',
  Ί: 'Ι',
  Ό: 'Ο',
  Ύ: 'Υ',
  Ώ: 'Ω',
};

const languageOf = (locale: string | null | undefined): string =>
  (locale ?? '').split(/[-_]/, 1)[0]?.toLowerCase() ?? '';

/** The language whose texts are on the screen. */
const shownLocale = (): string => {
  const locale = getCurrentLocale();
  return [locale, languageOf(locale)].find((code) => languages.codes.includes(code)) ?? DEFAULT_LOCALE;
};

function upperCase(text: string, locale: string): string {
  try {
    return text.toLocaleUpperCase(locale);
  } catch {
    return text.toUpperCase(); // not a locale that the platform can read
  }
}

/** Capitals as the language writes them. The text renderer's own know neither Turkish nor Greek on every device. */
export function toAppUpperCase(text: string, locale: string = shownLocale()): string {
  switch (languageOf(locale)) {
    case 'tr':
    case 'az':
      return upperCase(text.replaceAll('i', DOTTED_CAPITAL_I), locale);
    case 'el':
      return upperCase(text, locale).replace(/\u0301|[ΆΈΉΊΌΎΏ]/g, (letter) => GREEK_PLAIN[letter] ?? letter);
    default:
      return upperCase(text, locale);
  }
}

/** Makes a text that begins with a foreign word read from the right in Arabic and Hebrew. */
export function withLocaleDirection(text: string, locale: string = getCurrentLocale()): string {
  return rtlParagraph(text, isRtlCode(languageOf(locale)));
}
