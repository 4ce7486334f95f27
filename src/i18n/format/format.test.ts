/*
 * Pins down how lengths, counts and dates read in English and in Arabic, and that broken input
 * yields a harmless text instead of an error. The clock stands still at `NOW` and each test begins
 * in English. The locale is shared by all formatters, so a test that needs another one sets it
 * halfway and the next `beforeEach` puts it back.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { appLocales, setAppLocale } from '@/i18n/locale';
import { getDateLocale } from './dateLocale';
import { formatCalendarDate, formatDate, formatTimeAgo } from './formatDate';
import { numberPrettier } from './numberPrettier';
import { secondsPrettier, secondsRoundUp } from './secondsPrettier';

/**
 * Months count from 0, so this is 15 March 2026. Noon leaves room on both sides, so whole days
 * back land on the expected date.
 */
const NOW = new Date(2026, 2, 15, 12);
const DAY = 86_400_000;

beforeEach(() => {
  vi.useFakeTimers({ now: NOW });
  setAppLocale('en');
});
afterEach(() => vi.useRealTimers());

test('lengths', () => {
  // Input, then the clock, then the words. The clock cuts fractions of a second, while the words
  // round to the nearest minute: 29 s gives 0 min and 30 s gives 1 min.
  const cases: [number | string | undefined, string, string][] = [
    [0, '0:00', '0 min'],
    [29, '0:29', '0 min'],
    [30, '0:30', '1 min'],
    [89, '1:29', '1 min'],
    ['75.9', '1:15', '1 min'],
    [3599, '59:59', '1 h 0 min'],
    [3605, '1:00:05', '1 h 0 min'],
    [5400, '1:30:00', '1 h 30 min'],
    ['soon', '0:00', '0 min'],
    [undefined, '0:00', '0 min'],
  ];
  for (const [seconds, clock, words] of cases) {
    expect([secondsPrettier(seconds), secondsRoundUp(seconds)]).toEqual([clock, words]);
  }
  setAppLocale('ar');
  expect(secondsRoundUp(5400)).toBe('١ س ٣٠ دقيقة');
  // The clock keeps its Latin digits in Arabic; only the words change theirs.
  expect(secondsPrettier(5400)).toBe('1:30:00');
});

test('large counts: the rounded value decides the step', () => {
  // 999,949 is 999.949 thousands and rounds to 999.9K. 999,950 would round to 1000K, so it moves
  // up a step to 1M. Above "B" there is no further step, hence 1000B.
  const cases: [number | string, string][] = [
    [999, '999'],
    [1234, '1.2K'],
    [999_949, '999.9K'],
    [999_950, '1M'],
    [1_250_000, '1.3M'],
    [2_500_000_000, '2.5B'],
    [1e12, '1000B'],
    ['abc', '0'],
  ];
  for (const [count, text] of cases) expect(numberPrettier(count)).toBe(text);
  setAppLocale('ar');
  expect(numberPrettier(1234)).toBe('١.٢K');
});

test('dates: the last two days by name where a day is meant, else in the language of the app', () => {
  expect([
    formatDate(NOW, 'PP'),
    formatDate(NOW.getTime() - DAY, 'PP'),
    formatDate(NOW.getTime() - 2 * DAY, 'PP'),
  ]).toEqual(['Today', 'Yesterday', 'Mar 13, 2026']);
  // Without "PP" a month is meant, so even today isn't called "Today".
  expect(formatDate(NOW)).toBe('March 2026');
  expect([formatTimeAgo(NOW.getTime() - 3 * DAY), formatTimeAgo(NOW.getTime() + 7_200_000)]).toEqual([
    '3 days ago',
    'in about 2 hours',
  ]);
  setAppLocale('ar');
  expect(formatDate(new Date(2019, 2, 4), 'PP')).toBe('٤ مارس ٢٠١٩');
  expect(formatTimeAgo(NOW.getTime() - 3 * DAY)).toBe('منذ ٣ أيام');
});

// The large number lies beyond 8.64e15 ms, the furthest time that a `Date` can hold.
test.each(['soon', 1_700_000_000_000_000_000, Number.NaN])('the impossible date %s is left out', (time) => {
  expect([formatDate(time as number), formatDate(time as number, 'PP'), formatTimeAgo(time as number)]).toEqual([
    '',
    '',
    '',
  ]);
});

test('every language of the app has its own words for dates', () => {
  const texts = appLocales.map((locale) => {
    setAppLocale(locale);
    return [locale, getDateLocale()?.code] as const;
  });
  // Only the first two letters count, as `date-fns` names regions in its own way: "ar-SA" for
  // "ar". A locale without date words has no code and so fails too.
  expect(texts.filter(([locale, code]) => code?.slice(0, 2) !== locale.slice(0, 2))).toEqual([]);
});

test('a day of the calendar is in the same month west and east of Greenwich', () => {
  for (const zone of ['America/Los_Angeles', 'Europe/Berlin', 'Pacific/Auckland', 'Pacific/Kiritimati']) {
    vi.stubEnv('TZ', zone);
    // Made after the zone is set, so these are midnights of that zone. In Kiritimati, 14 hours
    // ahead, that of 1 March is still 28 February in UTC.
    const keptByEarlierReleases = [new Date(2019, 2, 1), new Date(2019, 2, 31)].map((day) => day.getTime());
    // 14:00 UTC on 31 March is already 1 April in Auckland and Kiritimati, yet must read as March.
    for (const day of [Date.UTC(2019, 2, 1), Date.UTC(2019, 2, 31, 14), ...keptByEarlierReleases]) {
      expect(formatCalendarDate(day), `${zone} ${day}`).toBe('March 2019');
    }
  }
  vi.unstubAllEnvs();
});
