import en from './en.json';

/** Groups of texts by name; a group of plural categories is one text in several forms. */
export interface Catalogue {
  readonly [name: string]: string | Catalogue;
}

export { en };

const english = (): Catalogue => en;

/**
 * The catalogue of each locale, read when it is first needed: a user needs English and one more. Invisible characters
 * stand in the files as escapes. A locale without a file of its own speaks English; one that has it reads
 * `de: () => require('./de.json')`, since an import would read it at every start.
 */
export const catalogues: Readonly<Record<string, () => Catalogue>> = {
  ar: english, // not built yet: the catalogues beside the English one
  ca: english,
  cs: english,
  de: () => require('./de.json'),
  el: english,
  en: english,
  es: () => require('./es.json'),
  fr: () => require('./fr.json'),
  he: english,
  hi: english,
  hr: english,
  hu: english,
  id: english,
  it: () => require('./it.json'),
  ja: english,
  kk: english,
  ko: english,
  nl: () => require('./nl.json'),
  pl: english,
  pt: () => require('./pt.json'),
  'pt-br': () => require('./pt-br.json'),
  ro: english,
  ru: english,
  sr: english,
  sv: () => require('./sv.json'),
  th: english,
  tr: english,
  vi: english,
  'zh-cn': english,
  'zh-tw': english,
};
