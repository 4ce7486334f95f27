/*
 * Writes a length in seconds as a clock or in words, both from the same whole number of seconds.
 */
import { toArabicIndicDigits } from '@/i18n/digits';
import { getCurrentLocale, t } from '@/i18n/locale';
import type { TextKey } from '@/i18n/textKeys';

type Seconds = number | string | null | undefined;

/**
 * "75.9" gives 75; "soon" and undefined give NaN, which becomes 0.
 */
const wholeSeconds = (seconds: Seconds) => Math.trunc(Number(seconds)) || 0;
const twoDigits = (value: number) => String(value).padStart(2, '0');

/** A length as players show it: "1:05", "1:00:05". */
export function secondsPrettier(seconds: Seconds): string {
  const whole = wholeSeconds(seconds);
  const hours = Math.floor(whole / 3600);
  const minutes = Math.floor((whole - 3600 * hours) / 60);
  // 3605 leaves 5 after 1 hour and 0 minutes, hence "1:00:05".
  const rest = twoDigits(whole - 3600 * hours - 60 * minutes);
  return hours > 0 ? `${hours}:${twoDigits(minutes)}:${rest}` : `${minutes}:${rest}`;
}

/** A length in words: "12 min", "1 h 30 min". */
export function secondsRoundUp(seconds: Seconds): string {
  // Rounded before the hours are taken out: 3599 s is 60 minutes and so "1 h 0 min", not "60 min".
  const total = Math.round(wholeSeconds(seconds) / 60);
  const hours = Math.floor(total / 60);
  const words = (key: TextKey, value: number) =>
    t(key, { value: getCurrentLocale() === 'ar' ? toArabicIndicDigits(String(value)) : value });
  const minutes = words('format.time.minutes', total - 60 * hours);
  return hours > 0 ? `${words('format.time.hours', hours)} ${minutes}` : minutes;
}

export default secondsPrettier;
