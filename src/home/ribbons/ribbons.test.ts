/*
 * Checks the pure rules behind home's ribbons with small tables of cases: which titles are
 * translated, which talks count as begun, and when an experiment's flags apply to an account.
 */
import { expect, test } from 'vitest';
import { setAppLocale } from '@/i18n/locale';
import { keepWatchingIds } from '@/talks/useUserActivityVideoIds';
import { localizeRibbonTitle } from './localizeRibbonTitle';
import { areAttributesOf, resolveHomeRibbonsVariant } from './useHomeRibbonsExperiment';

test('a known ribbon is translated while its title is the one that was translated', () => {
  setAppLocale('de');
  // In turn: the translated title, the same with a curly apostrophe, an edited one, an id that is
  // not in the table, and no title at all.
  const titles = [
    { id: '60', title: "Editor's Picks" },
    { id: '60', title: 'Editor’s Picks' },
    { id: '304', title: 'VYK Talks on democracy, and more' },
    { id: '7', title: "Editor's Picks" },
    { id: '60' },
  ].map(localizeRibbonTitle);
  // Set back before the comparison, so that a failing one does not leave German behind.
  setAppLocale('en');
  expect(titles).toEqual([
    'Tipps der Redaktion',
    'Editor’s Picks',
    'VYK Talks on democracy, and more',
    "Editor's Picks",
    '',
  ]);
});

test('talks to go on with are begun, unfinished, and there once', () => {
  // 5 and 12 are partly seen; 7 is finished, 9 not begun, 11 has no progress, and the second 5 is
  // dropped. Numbers come back as strings.
  expect(keepWatchingIds([5, '7', 12, 5, 9, 11], { 5: 0.5, 7: 1, 9: 0, 12: 0.1 })).toEqual(['5', '12']);
});

test('an experiment counts only once its flags were worked out for this account', () => {
  expect(['KEEP-WATCHING', 'SAVED', 'CONTROL', '', undefined].map(resolveHomeRibbonsVariant)).toEqual([
    'keepWatching',
    'saved',
    'control',
    'control',
    'control',
  ]);
  expect(areAttributesOf(42, { loggedIn: true, id: '42_device' })).toBe(true);
  // 4 is a prefix of 42, but '4_' is not one of '42_device'.
  expect(areAttributesOf(4, { loggedIn: true, id: '42_device' })).toBe(false);
  expect(areAttributesOf(42, { loggedIn: false, id: '42_device' })).toBe(false);
  expect(areAttributesOf(undefined, { loggedIn: true, id: 'undefined_device' })).toBe(false);
});
