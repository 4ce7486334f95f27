import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { locales } from '@/platform/locales';
import type { DeviceLocale } from '@/platform/locales/types';
import { type AppLocale, isAppLocale } from './appLocales';
import { languages } from './catalogues';
import { toArabicIndicDigits } from './digits';
import { DEFAULT_LOCALE, getCurrentLocale, lookup, setCurrentLocale } from './runtime';

export { appLocales } from './appLocales';
export { getCurrentLocale } from './runtime';
export { t } from './t';

/** Some systems still say these for Hebrew, Indonesian and Yiddish. */
const RETIRED_CODES: Readonly<Record<string, string>> = { iw: 'he', in: 'id', ji: 'yi' };

/** What the setting names; absent while it is off. The empty text only until the first call below. */
let explicitLocale: AppLocale | '' | undefined = '';

type LocaleParts = Pick<DeviceLocale, 'languageCode'> & Partial<Pick<DeviceLocale, 'scriptCode' | 'regionCode'>>;

export function localeObjectToLocaleString(locale: LocaleParts | null | undefined): string {
  if (!locale) return '';
  const { languageCode, scriptCode, regionCode } = locale;
  if (languageCode === 'zh') return scriptCode === 'Hant' ? 'zh-tw' : 'zh-cn';
  if (languageCode === 'pt') return regionCode === 'BR' ? 'pt-br' : 'pt';
  return RETIRED_CODES[languageCode] ?? languageCode;
}

let lastNoted: string | undefined;

/** Once for each change: components ask for the locale at every drawing, and would push all else out of a report. */
function noteDeviceLocales(all: readonly DeviceLocale[], locale: LocaleParts): void {
  const tags = all.map(({ tag }) => tag).join();
  if (tags === lastNoted) return;
  lastNoted = tags;
  ErrorTracker.leaveBreadcrumb('getSystemLocale', { locales: all, locale });
}

/** The app's language for this device. */
export function getSystemLocale(): AppLocale {
  const all = locales.all();
  const locale = all[0] ?? { languageCode: DEFAULT_LOCALE };
  noteDeviceLocales(all, locale);
  const code = localeObjectToLocaleString(locale);
  return isAppLocale(code) ? code : DEFAULT_LOCALE;
}

/** Takes "system", "off" (also when empty or absent) or a locale code; texts read from now on follow it. */
export function setAppLocale(setting?: string | null): void {
  const before = explicitLocale;
  const wanted = setting === 'system' ? getSystemLocale() : setting;
  if (wanted && wanted !== 'off') {
    explicitLocale = isAppLocale(wanted) ? wanted : DEFAULT_LOCALE;
    setCurrentLocale(explicitLocale);
  } else {
    explicitLocale = undefined;
    setCurrentLocale(getSystemLocale());
  }
  // Reports of what went wrong are read with the language in mind.
  if (explicitLocale !== before) ErrorTracker.leaveBreadcrumb('locale changed', { locale: getCurrentLocale() });
}

export function getAppLocale(): string | undefined {
  return explicitLocale;
}

export function isRTLLocale(): boolean {
  return isRtlCode(getCurrentLocale());
}

export const isRtlCode = (code: string): boolean => code === 'he' || code === 'ar';

/** A whole number with the language's separator of thousands. */
export function formatNumber(n: number): string {
  const locale = getCurrentLocale().toLowerCase();
  // A language that a browser could not load has no separator of its own.
  const separator = String(lookup('format.number.separator', { defaultValue: ',' }));
  const text = String(n).replace(/\B(?=(\d{3})+(?!\d))/g, () => separator);
  return locale === 'ar' ? toArabicIndicDigits(text) : text;
}

setAppLocale();
void languages.load(getCurrentLocale());
