import type { DeviceLocale } from './types';

const RTL_SCRIPTS = ['Arab', 'Hebr', 'Thaa', 'Syrc', 'Nkoo', 'Adlm'];
const RTL_LANGUAGES = ['ar', 'fa', 'he', 'ur', 'ps', 'yi', 'ckb', 'dv', 'ug', 'sd'];

/** Reads a language tag, "zh-TW" or "zh-Hant-TW". */
export function describeLocale(tag: string): DeviceLocale {
  const [language = 'en', ...rest] = tag.replaceAll('_', '-').split('-');
  const languageCode = language.toLowerCase();
  const regionCode = rest.find((part) => /^([a-z]{2}|\d{3})$/i.test(part))?.toUpperCase() ?? null;
  const written = rest.find((part) => /^[a-z]{4}$/i.test(part));
  const scriptCode = written
    ? written.charAt(0).toUpperCase() + written.slice(1).toLowerCase()
    : likelyScript(tag, languageCode, regionCode);
  const isRtl = scriptCode ? RTL_SCRIPTS.includes(scriptCode) : RTL_LANGUAGES.includes(languageCode);
  return { tag, languageCode, scriptCode, regionCode, direction: isRtl ? 'rtl' : 'ltr' };
}

/** The phone's engine has no `Intl.Locale`; there only Chinese, the one language where it matters to us, is known. */
function likelyScript(tag: string, language: string, region: string | null): string | null {
  try {
    return new Intl.Locale(tag).maximize().script ?? null;
  } catch {
    if (language !== 'zh') return null;
    return region && ['TW', 'HK', 'MO'].includes(region) ? 'Hant' : 'Hans';
  }
}
