import type { Locale } from 'date-fns/locale';
import { getCurrentLocale } from '@/i18n/locale';

/** The words for dates by locale of the interface. Each is read when it is first needed, since a user needs one. */
const dateLocales: Readonly<Record<string, () => Locale>> = {
  ar: () => require('date-fns/locale/ar-SA').arSA,
  ca: () => require('date-fns/locale/ca').ca,
  cs: () => require('date-fns/locale/cs').cs,
  de: () => require('date-fns/locale/de').de,
  el: () => require('date-fns/locale/el').el,
  en: () => require('date-fns/locale/en-US').enUS,
  es: () => require('date-fns/locale/es').es,
  fr: () => require('date-fns/locale/fr').fr,
  he: () => require('date-fns/locale/he').he,
  hi: () => require('date-fns/locale/hi').hi,
  hr: () => require('date-fns/locale/hr').hr,
  hu: () => require('date-fns/locale/hu').hu,
  id: () => require('date-fns/locale/id').id,
  it: () => require('date-fns/locale/it').it,
  ja: () => require('date-fns/locale/ja').ja,
  kk: () => require('date-fns/locale/kk').kk,
  ko: () => require('date-fns/locale/ko').ko,
  nl: () => require('date-fns/locale/nl').nl,
  pl: () => require('date-fns/locale/pl').pl,
  pt: () => require('date-fns/locale/pt').pt,
  'pt-br': () => require('date-fns/locale/pt-BR').ptBR,
  ro: () => require('date-fns/locale/ro').ro,
  ru: () => require('date-fns/locale/ru').ru,
  sr: () => require('date-fns/locale/sr').sr,
  sv: () => require('date-fns/locale/sv').sv,
  th: () => require('date-fns/locale/th').th,
  tr: () => require('date-fns/locale/tr').tr,
  vi: () => require('date-fns/locale/vi').vi,
  'zh-cn': () => require('date-fns/locale/zh-CN').zhCN,
  'zh-tw': () => require('date-fns/locale/zh-TW').zhTW,
};

/** Absent for a language without words of its own: dates then speak the library's English. */
export function getDateLocale(): Locale | undefined {
  return dateLocales[getCurrentLocale().toLowerCase()]?.();
}
