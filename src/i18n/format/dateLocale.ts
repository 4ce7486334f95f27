import type { Locale } from 'date-fns/locale';
import { languages } from '@/i18n/catalogues';
import { getCurrentLocale } from '@/i18n/locale';

/** Absent for a language without words of its own: dates then speak the library's English. */
export function getDateLocale(): Locale | undefined {
  return languages.find(getCurrentLocale().toLowerCase())?.dates;
}
