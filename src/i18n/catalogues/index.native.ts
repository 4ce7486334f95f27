/*
 * Gives out the texts and date words of a language at once, without waiting. Each entry of `files`
 * is a function, so a catalogue and its date words are read when `find` calls it, not when the
 * table is made. `codes` comes from the same table, so a language listed there can also be found.
 */
import { enUS } from 'date-fns/locale/en-US';
import en from './en.json';
import type { Language, Languages } from './types';

/** An import would read every file at every start, hence `require`. */
const files: Readonly<Record<string, () => Language>> = {
  // English is imported above and so is in memory from the start.
  en: () => ({ texts: en, dates: enUS }),
  // Each path is written out because the bundler collects files from literal `require` calls; a
  // path put together from the code would not be found. The date words of Arabic are those of
  // `ar-SA`, though the app's code is plain "ar".
  ar: () => ({ texts: require('./ar.json'), dates: require('date-fns/locale/ar-SA').arSA }),
  ca: () => ({ texts: require('./ca.json'), dates: require('date-fns/locale/ca').ca }),
  cs: () => ({ texts: require('./cs.json'), dates: require('date-fns/locale/cs').cs }),
  de: () => ({ texts: require('./de.json'), dates: require('date-fns/locale/de').de }),
  el: () => ({ texts: require('./el.json'), dates: require('date-fns/locale/el').el }),
  es: () => ({ texts: require('./es.json'), dates: require('date-fns/locale/es').es }),
  fr: () => ({ texts: require('./fr.json'), dates: require('date-fns/locale/fr').fr }),
  he: () => ({ texts: require('./he.json'), dates: require('date-fns/locale/he').he }),
  hi: () => ({ texts: require('./hi.json'), dates: require('date-fns/locale/hi').hi }),
  hr: () => ({ texts: require('./hr.json'), dates: require('date-fns/locale/hr').hr }),
  hu: () => ({ texts: require('./hu.json'), dates: require('date-fns/locale/hu').hu }),
  id: () => ({ texts: require('./id.json'), dates: require('date-fns/locale/id').id }),
  it: () => ({ texts: require('./it.json'), dates: require('date-fns/locale/it').it }),
  ja: () => ({ texts: require('./ja.json'), dates: require('date-fns/locale/ja').ja }),
  kk: () => ({ texts: require('./kk.json'), dates: require('date-fns/locale/kk').kk }),
  ko: () => ({ texts: require('./ko.json'), dates: require('date-fns/locale/ko').ko }),
  nl: () => ({ texts: require('./nl.json'), dates: require('date-fns/locale/nl').nl }),
  pl: () => ({ texts: require('./pl.json'), dates: require('date-fns/locale/pl').pl }),
  // `date-fns` has separate words for Portugal and Brazil, as the catalogues do. Its names have
  // capitals, "pt-BR", while the keys here are in small letters.
  pt: () => ({ texts: require('./pt.json'), dates: require('date-fns/locale/pt').pt }),
  'pt-br': () => ({ texts: require('./pt-br.json'), dates: require('date-fns/locale/pt-BR').ptBR }),
  ro: () => ({ texts: require('./ro.json'), dates: require('date-fns/locale/ro').ro }),
  ru: () => ({ texts: require('./ru.json'), dates: require('date-fns/locale/ru').ru }),
  sr: () => ({ texts: require('./sr.json'), dates: require('date-fns/locale/sr').sr }),
  sv: () => ({ texts: require('./sv.json'), dates: require('date-fns/locale/sv').sv }),
  th: () => ({ texts: require('./th.json'), dates: require('date-fns/locale/th').th }),
  tr: () => ({ texts: require('./tr.json'), dates: require('date-fns/locale/tr').tr }),
  vi: () => ({ texts: require('./vi.json'), dates: require('date-fns/locale/vi').vi }),
  'zh-cn': () => ({ texts: require('./zh-cn.json'), dates: require('date-fns/locale/zh-CN').zhCN }),
  'zh-tw': () => ({ texts: require('./zh-tw.json'), dates: require('date-fns/locale/zh-TW').zhTW }),
};

/**
 * Codes must come in small letters, as `getDateLocale` passes them: "pt-br" is found, "pt-BR" is
 * not.
 */
export const languages: Languages = {
  codes: Object.keys(files),
  // Without `hasOwn` a code such as "toString" would reach what each object inherits. `find` makes
  // a new outer object at each call, but `require` keeps the file's contents, so they are read
  // once.
  find: (code) => (Object.hasOwn(files, code) ? files[code]?.() : undefined),
  // Nothing has to be fetched here; it exists so that callers can wait in the same way as in a
  // browser.
  load: async () => {},
};
