import { getSubtitleLanguage } from '@/i18n/languages';
import t from '@/i18n/t';
import { normalizeSubtitleCode } from '../subtitles/subtitleChoice';
import { SUBTITLES_OFF } from '../subtitles/subtitleEntry';

/** What the names of the languages call a script that streams write in another way. */
const ALIASES: Readonly<Record<string, string>> = { 'zh-hans': 'zh-cn', 'zh-hant': 'zh-tw' };

const nameOf = (code: string): string | undefined =>
  t(`appLanguage.${code}`, {}, '') || getSubtitleLanguage(code)?.label;

/** How a list names subtitles of which only the code is known; the code itself when nobody knows the language. */
export function resolveSubtitleLabel(code: string | null | undefined): string {
  const normalized = normalizeSubtitleCode(code);
  if (!normalized || normalized === SUBTITLES_OFF) return 'Off';
  return nameOf(normalized) ?? nameOf(ALIASES[normalized] ?? '') ?? String(code).toUpperCase();
}
