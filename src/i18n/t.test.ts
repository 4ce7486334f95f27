/*
 * Checks texts as the screens get them, through the real catalogues: keys found and missing,
 * plural groups, placeholders, fallbacks, and the digits and separators of numbers. The current
 * language is shared by the whole module, so it is set again before each test.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import { formatNumber, setAppLocale, t } from './locale';
import type { TextKey } from './textKeys';

/** A key that the catalogue lacks, as an older catalogue or a typing mistake past the type check would. */
const anyKey = (key: string) => key as TextKey;

beforeEach(() => setAppLocale('en'));

// A plural group is no text until a count picks a form, so no options and empty options both give
// an empty text. A placeholder without a value stays as written. The keywords with "$&" must
// arrive unchanged, which holds because the values are put in by a function and not by a
// replacement pattern.
test.each([
  ['common.done', undefined, 'Done'],
  ['playlist.title', undefined, ''], // its name holds the dot itself
  ['myLibrary.keepWatching.headerCount', { count: 0 }, '0 talks'],
  ['myLibrary.keepWatching.headerCount', { count: 1 }, '1 talk'],
  ['myLibrary.keepWatching.headerCount', undefined, ''],
  ['myLibrary.keepWatching.headerCount', {}, ''],
  ['myLibrary.downloads.headerCount', { count: 3 }, '3 talks\ndownloaded'],
  ['player.watchNextPlayingIn', { count: 5 }, 'Playing in 5s'],
  ['podcast.detailsScreen.minutesLeftCount', { count: 12 }, '12 min left'],
  ['home.languageOnly', { language: 'French' }, 'French only'],
  ['home.languageOnly', {}, '{{language}} only'],
  ['engagement.download.percentage', { locale: 'en', value: 40 }, 'Downloading: 40%'],
  ['search.couldNotFind', { keywords: "$& %1$s $'" }, "Sorry, we couldn't find anything for “$& %1$s $'”"],
  ['search.couldNotFind', { keywords: undefined }, "Sorry, we couldn't find anything for “%1$s”"],
  ['home', undefined, ''],
  ['nowhere.at.all', { count: 1 }, ''],
] as const)('%s with %o', (key, options, text) => {
  expect(t(anyKey(key), options)).toBe(text);
});

test('a given fallback wins over English, and stays as it is', () => {
  // With English current there would be no second look-up for the fallback to win over.
  setAppLocale('de');
  expect(t(anyKey('nowhere'), undefined, '')).toBe('');
  expect(t(anyKey('nowhere'), { count: 1 }, '%1$s')).toBe('%1$s');
  expect(t('common.done', undefined, 'x')).toBe('Fertig');
  expect([t('common.back', undefined, 'x'), t('common.back')]).toEqual(['x', 'Back']); // left empty in German
});

describe('in Arabic', () => {
  beforeEach(() => setAppLocale('ar'));

  test('a count is written in Arabic-Indic digits where the text takes it by position', () => {
    // Digits change only for a number named "count" in a numbered placeholder: the text '12' keeps
    // its own.
    const key = 'vocari.sheet.languagesCount';
    expect(t(key, { count: 12 })).toContain('١٢');
    expect(t(key, { count: '12' })).toContain('12');
    // The locale option governs the digits as well as the text, though Arabic is still current.
    expect(t(key, { count: 12, locale: 'en' })).toBe('12 languages');
    expect(t('podcast.detailsScreen.minutesLeftCount', { count: 12 })).toContain('12');
  });

  // Each dot in the pattern takes any one character, so the separator itself is left open.
  test('numbers too', () => expect(formatNumber(1234567)).toMatch(/^١.٢٣٤.٥٦٧$/));
});

// -123456 is the delicate one: six digits follow the sign, but the pattern refuses the border
// between sign and digit, so no comma lands there.
test.each([
  [1234567, '1,234,567'],
  [-1234, '-1,234'],
  [999, '999'],
  [-123456, '-123,456'],
])('%d', (value, text) => expect(formatNumber(value)).toBe(text));

test('drawing a screen full of texts costs next to nothing', () => {
  const runs = Array.from({ length: 5 }, () => {
    const start = performance.now();
    for (let i = 0; i < 10_000; i++) t(i % 2 ? 'common.done' : 'settings.title');
    return performance.now() - start;
  });
  expect(Math.min(...runs)).toBeLessThan(100); // the best one: others share the machine
});
