/*
 * Runs the rules on counts around which their forms change, then checks the order tried for none
 * and that rules, catalogues and app locales cover the same languages.
 */
import { expect, test } from 'vitest';
import { appLocales } from './appLocales';
import { languages } from './catalogues';
import { pluralization } from './pluralization';

test.each([
  ['ar', { 0: 'zero', 1: 'one', 2: 'two', 3: 'few', 110: 'few', 11: 'many', 99: 'many', 100: 'other', 102: 'other' }],
  ['he', { 1: 'one', 2: 'two', 10: 'other', 20: 'many', 30: 'many', 21: 'other' }],
  ['ru', { 21: 'one', 11: 'many', 12: 'many', 22: 'few', 5: 'many' }],
  ['pl', { 1: 'one', 21: 'many', 22: 'few' }],
  ['hr', { 21: 'one', 11: 'other', 12: 'other', 24: 'few' }],
  ['ro', { 1: 'one', 19: 'few', 102: 'few', 20: 'other', 101: 'other' }],
  ['cs', { 1: 'one', 4: 'few', 5: 'other' }],
  ['fr', { 1: 'one', 1.5: 'other' }],
  ['en', { '-1': 'one', 1.5: 'other', 2: 'other' }],
  ['ja', { 1: 'other' }],
])('%s', (locale, expected) => {
  // Only the first category tried is compared. Object keys come back as text, so "1.5" and "-1"
  // are made numbers again.
  const first = Object.keys(expected).map((n) => [n, pluralization[locale]?.(Number(n))[0]]);
  expect(Object.fromEntries(first)).toEqual(expected);
});

test('none tries "zero" first, then what the language says of 0', () => {
  expect(['ar', 'pl', 'ro', 'fr', 'en'].map((locale) => pluralization[locale]?.(0))).toEqual([
    ['zero', 'zero', 'other'],
    ['zero', 'many', 'other'],
    ['zero', 'few', 'other'],
    ['zero', 'one', 'other'],
    ['zero', 'other', 'other'],
  ]);
});

test('every language with texts has its rule', () => {
  // Equality fails both ways: for a catalogue without a rule, whose counts would all read "other",
  // and for a rule without a catalogue.
  expect(Object.keys(pluralization).sort()).toEqual([...languages.codes].sort());
  expect(appLocales.filter((locale) => !languages.codes.includes(locale))).toEqual([]);
});
