/*
 * Expects the first deciding character to set the direction: ASCII digits are passed over,
 * Arabic-Indic ones give rtl, and Devanagari or Thai alone gives undefined.
 */
import { expect, test } from 'vitest';
import { getTextDirection, isolate, rtlParagraph } from './bidi';

test.each([
  ['Vyk שלום', 'ltr'],
  ['שלום Vyk', 'rtl'],
  ['123 שלום', 'rtl'],
  ['١٢٣', 'rtl'],
  ['हिन्दी', undefined],
  ['ไทย', undefined],
  ['123!', undefined],
  ['', undefined],
])('%s reads %s', (text, direction) => expect(getTextDirection(text)).toBe(direction));

test('marks are added once, and never to nothing', () => {
  // The inner call has already added the mark; the outer one must not double it.
  expect(rtlParagraph(rtlParagraph('a', true), true)).toBe('\u200fa');
  expect(rtlParagraph('a', false)).toBe('a');
  expect(isolate('a')).toBe('\u2068a\u2069');
  expect(isolate('')).toBe('');
});
