/*
 * Checks capitals by language and the mark that makes a line read from the right.
 */
import { expect, test } from 'vitest';
import { toAppUpperCase, withLocaleDirection } from './upperCase';

// A Greek accent may be part of its letter or a mark after it, and both must go. An empty locale
// still gives capitals.
test.each([
  ['istanbul', 'tr', 'İSTANBUL'],
  ['ılık', 'tr-TR', 'ILIK'],
  ['istanbul', 'en', 'ISTANBUL'],
  ['νέο', 'el', 'ΝΕΟ'],
  ['Ώρα ε\u0301ξι', 'el_GR', 'ΩΡΑ ΕΞΙ'],
  ['straße', 'de', 'STRASSE'],
  ['new', 'pt_BR', 'NEW'],
  ['new', '', 'NEW'],
])('capitals of %s in "%s"', (text, locale, expected) => {
  expect(toAppUpperCase(text, locale)).toBe(expected);
});

test('a foreign beginning does not turn an Arabic line round, and is marked once', () => {
  const marked = withLocaleDirection('VYK', 'ar-EG');
  expect(marked).toBe('\u200fVYK');
  expect(withLocaleDirection(marked, 'he')).toBe(marked);
  expect(withLocaleDirection('VYK', 'fr')).toBe('VYK');
});
