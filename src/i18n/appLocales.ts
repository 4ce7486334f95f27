/** The languages that the app can show. Others have a catalogue but are never chosen. */
export const appLocales = [
  'ar',
  'cs',
  'de',
  'el',
  'en',
  'es',
  'fr',
  'he',
  'hr',
  'hu',
  'it',
  'ja',
  'kk',
  'ko',
  'nl',
  'pl',
  'pt',
  'pt-br',
  'ro',
  'ru',
  'sr',
  'sv',
  'tr',
  'vi',
  'zh-cn',
  'zh-tw',
] as const;
export type AppLocale = (typeof appLocales)[number];

export const isAppLocale = (code: unknown): code is AppLocale => (appLocales as readonly unknown[]).includes(code);
