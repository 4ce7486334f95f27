/*
 * Keeps English in memory and fetches each other language when `load` is called for it. `load`
 * takes the texts from one table and the date words from the other, and puts both into the shared
 * map `loaded`. `find` reads that map alone and never starts a fetch, so a language has to be
 * loaded before it can be found. A new language needs an entry in both tables.
 */
import 'expo'; // it fetches the files below, and the first language is wanted before the app itself asks for it
import type { Locale } from 'date-fns/locale';
import { enUS } from 'date-fns/locale/en-US';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import en from './en.json';
import type { Catalogue, Language, Languages } from './types';

// Each is a file of its own, so that nobody waits for the languages of others.

const texts: Readonly<Record<string, () => Promise<{ readonly default: Catalogue }>>> = {
  // The literal paths let the bundler make a separate file of each. The catalogue is the module's
  // `default`, which `load` unwraps.
  ar: () => import('./ar.json'),
  ca: () => import('./ca.json'),
  cs: () => import('./cs.json'),
  de: () => import('./de.json'),
  el: () => import('./el.json'),
  es: () => import('./es.json'),
  fr: () => import('./fr.json'),
  he: () => import('./he.json'),
  hi: () => import('./hi.json'),
  hr: () => import('./hr.json'),
  hu: () => import('./hu.json'),
  id: () => import('./id.json'),
  it: () => import('./it.json'),
  ja: () => import('./ja.json'),
  kk: () => import('./kk.json'),
  ko: () => import('./ko.json'),
  nl: () => import('./nl.json'),
  pl: () => import('./pl.json'),
  pt: () => import('./pt.json'),
  'pt-br': () => import('./pt-br.json'),
  ro: () => import('./ro.json'),
  ru: () => import('./ru.json'),
  sr: () => import('./sr.json'),
  sv: () => import('./sv.json'),
  th: () => import('./th.json'),
  tr: () => import('./tr.json'),
  vi: () => import('./vi.json'),
  'zh-cn': () => import('./zh-cn.json'),
  'zh-tw': () => import('./zh-tw.json'),
};

/**
 * The keys must match those of `texts`: a code that stands in one table only is never put into
 * `loaded`.
 */
const dates: Readonly<Record<string, () => Promise<Locale>>> = {
  // Each entry picks the one export it needs, whose name may differ from the code: `arSA` for
  // "ar", `ptBR` for "pt-br".
  ar: async () => (await import('date-fns/locale/ar-SA')).arSA,
  ca: async () => (await import('date-fns/locale/ca')).ca,
  cs: async () => (await import('date-fns/locale/cs')).cs,
  de: async () => (await import('date-fns/locale/de')).de,
  el: async () => (await import('date-fns/locale/el')).el,
  es: async () => (await import('date-fns/locale/es')).es,
  fr: async () => (await import('date-fns/locale/fr')).fr,
  he: async () => (await import('date-fns/locale/he')).he,
  hi: async () => (await import('date-fns/locale/hi')).hi,
  hr: async () => (await import('date-fns/locale/hr')).hr,
  hu: async () => (await import('date-fns/locale/hu')).hu,
  id: async () => (await import('date-fns/locale/id')).id,
  it: async () => (await import('date-fns/locale/it')).it,
  ja: async () => (await import('date-fns/locale/ja')).ja,
  kk: async () => (await import('date-fns/locale/kk')).kk,
  ko: async () => (await import('date-fns/locale/ko')).ko,
  nl: async () => (await import('date-fns/locale/nl')).nl,
  pl: async () => (await import('date-fns/locale/pl')).pl,
  pt: async () => (await import('date-fns/locale/pt')).pt,
  'pt-br': async () => (await import('date-fns/locale/pt-BR')).ptBR,
  ro: async () => (await import('date-fns/locale/ro')).ro,
  ru: async () => (await import('date-fns/locale/ru')).ru,
  sr: async () => (await import('date-fns/locale/sr')).sr,
  sv: async () => (await import('date-fns/locale/sv')).sv,
  th: async () => (await import('date-fns/locale/th')).th,
  tr: async () => (await import('date-fns/locale/tr')).tr,
  vi: async () => (await import('date-fns/locale/vi')).vi,
  'zh-cn': async () => (await import('date-fns/locale/zh-CN')).zhCN,
  'zh-tw': async () => (await import('date-fns/locale/zh-TW')).zhTW,
};

/**
 * English is there from the beginning, so it needs no entry in the tables and `load('en')` returns
 * at once.
 */
const loaded = new Map<string, Language>([['en', { texts: en, dates: enUS }]]);

/**
 * English is added to the codes by hand, as `texts` lacks it.
 */
export const languages: Languages = {
  codes: ['en', ...Object.keys(texts)],
  // Undefined both for an unknown code and for one whose files are still on their way.
  find: (code) => loaded.get(code),
  async load(code) {
    if (loaded.has(code)) return;
    try {
      // Both files are fetched side by side. For a code in neither table, such as "xx", both
      // results are undefined and nothing is stored.
      const [catalogue, words] = await Promise.all([texts[code]?.(), dates[code]?.()]);
      // Stored only when both parts are there, so `find` never gives out texts without date words.
      if (catalogue && words) loaded.set(code, { texts: catalogue.default, dates: words });
    } catch (error) {
      // The error goes no further, so the promise fulfils all the same and callers must ask `find`
      // whether the language came. As nothing was stored, a later `load` tries again.
      ErrorTracker.logError('languages.load', error, { code }); // English is shown meanwhile
    }
  },
};
