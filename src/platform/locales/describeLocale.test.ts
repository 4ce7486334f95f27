import { afterEach, expect, test, vi } from 'vitest';
import { describeLocale } from './describeLocale';

afterEach(() => vi.unstubAllGlobals());

const cases = [
  ['zh-TW', 'zh', 'Hant', 'TW', 'ltr'],
  ['zh_HK', 'zh', 'Hant', 'HK', 'ltr'],
  ['zh', 'zh', 'Hans', null, 'ltr'],
  ['zh-Hant-CN', 'zh', 'Hant', 'CN', 'ltr'],
  ['ar-EG', 'ar', 'Arab', 'EG', 'rtl'],
  ['he', 'he', 'Hebr', null, 'rtl'],
  ['es-419', 'es', 'Latn', '419', 'ltr'],
  ['pt-BR-u-hc-h12', 'pt', 'Latn', 'BR', 'ltr'],
] as const;

test.each(cases)('%s', (tag, languageCode, scriptCode, regionCode, direction) => {
  expect(describeLocale(tag)).toEqual({ tag, languageCode, scriptCode, regionCode, direction });
});

test('an engine without Intl.Locale still tells the two kinds of Chinese apart, and the direction', () => {
  vi.stubGlobal('Intl', {});
  expect(['zh-TW', 'zh-CN', 'zh'].map((tag) => describeLocale(tag).scriptCode)).toEqual(['Hant', 'Hans', 'Hans']);
  expect(['ar', 'fa-IR', 'en'].map((tag) => describeLocale(tag).direction)).toEqual(['rtl', 'rtl', 'ltr']);
});
