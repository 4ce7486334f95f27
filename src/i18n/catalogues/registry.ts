import en from './en.json';

/** Groups of texts by name; a group of plural categories is one text in several forms. */
export interface Catalogue {
  readonly [name: string]: string | Catalogue;
}

export { en };

/**
 * The catalogue of each locale, read when it is first needed: a user needs English and one more. Invisible characters
 * stand in the files as escapes. An import would read every file at every start, hence `require`.
 */
export const catalogues: Readonly<Record<string, () => Catalogue>> = {
  ar: () => require('./ar.json'),
  ca: () => require('./ca.json'),
  cs: () => require('./cs.json'),
  de: () => require('./de.json'),
  el: () => require('./el.json'),
  en: () => en,
  es: () => require('./es.json'),
  fr: () => require('./fr.json'),
  he: () => require('./he.json'),
  hi: () => require('./hi.json'),
  hr: () => require('./hr.json'),
  hu: () => require('./hu.json'),
  id: () => require('./id.json'),
  it: () => require('./it.json'),
  ja: () => require('./ja.json'),
  kk: () => require('./kk.json'),
  ko: () => require('./ko.json'),
  nl: () => require('./nl.json'),
  pl: () => require('./pl.json'),
  pt: () => require('./pt.json'),
  'pt-br': () => require('./pt-br.json'),
  ro: () => require('./ro.json'),
  ru: () => require('./ru.json'),
  sr: () => require('./sr.json'),
  sv: () => require('./sv.json'),
  th: () => require('./th.json'),
  tr: () => require('./tr.json'),
  vi: () => require('./vi.json'),
  'zh-cn': () => require('./zh-cn.json'),
  'zh-tw': () => require('./zh-tw.json'),
};
