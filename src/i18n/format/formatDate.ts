// One by one: the package as a whole would bring all of its functions into the app.
import { format } from 'date-fns/format';
import { type FormatDistanceToNowOptions, formatDistanceToNow } from 'date-fns/formatDistanceToNow';
import { isToday } from 'date-fns/isToday';
import { isYesterday } from 'date-fns/isYesterday';
import { startOfDay } from 'date-fns/startOfDay';
import { toArabicIndicDigits } from '@/i18n/digits';
import { getCurrentLocale, t } from '@/i18n/locale';
import { getDateLocale } from './dateLocale';

export { getDateLocale } from './dateLocale';

const DAY_MS = 86_400_000;
const MONTH_AND_YEAR = 'LLLL yyyy';
const MEDIUM_DATE = 'PP';
/** The Arabic medium date is all digits and slashes, which reads as a fraction beside other numbers. */
const ARABIC_MEDIUM_DATE = 'd MMMM y';

const isArabic = () => getCurrentLocale() === 'ar';
const localDigits = (text: string) => (isArabic() ? toArabicIndicDigits(text) : text);

/** What was stored may hold a time that is none, and `date-fns` throws on it. */
const isTime = (date: Date | number) => !Number.isNaN(new Date(date).getTime());

/** The month and year, or as `pattern` says; with "PP" the last two days go by their names. Empty for an impossible date. */
export function formatDate(date: Date | number, pattern = MONTH_AND_YEAR): string {
  if (!isTime(date)) return '';
  if (pattern === MEDIUM_DATE) {
    if (isToday(date)) return t('format.date.today');
    if (isYesterday(date)) return t('format.date.yesterday');
  }
  const ownPattern = pattern === MEDIUM_DATE && isArabic() ? ARABIC_MEDIUM_DATE : pattern;
  return localDigits(format(date, ownPattern, { locale: getDateLocale() }));
}

/**
 * The month and year of a day that is kept as its midnight in UTC, the same wherever it is read. An earlier release kept
 * some days as the phone's own midnight.
 */
export function formatCalendarDate(midnight: number): string {
  const day = new Date(midnight);
  const inUtc = new Date(day.getUTCFullYear(), day.getUTCMonth(), day.getUTCDate());
  const isOwnMidnight = midnight % DAY_MS !== 0 && midnight === startOfDay(day).getTime();
  return formatDate(isOwnMidnight ? day : inUtc);
}

/** "3 days ago", "in 2 hours"; empty for an impossible date. */
export function formatTimeAgo(date: Date | number): string {
  return localDigits(formatDistanceToNowLocalized(date, { addSuffix: true }));
}

export function formatDistanceToNowLocalized(
  date: Date | number,
  options?: Omit<FormatDistanceToNowOptions, 'locale'>,
): string {
  return isTime(date) ? formatDistanceToNow(date, { ...options, locale: getDateLocale() }) : '';
}

export default formatDate;
