/*
 * Puts a list the tests can rewrite in place of the device's languages, then checks which app
 * language comes out, both straight from the device and through a setting.
 */
import { beforeEach, expect, test, vi } from 'vitest';

/**
 * Loading ./locale already asks for the device's languages, so this list has to exist before the
 * imports run.
 */
const device = vi.hoisted(() => ({ languages: ['en-US'] }));
vi.mock('@/platform/locales', async () => {
  const { describeLocale } = await import('@/platform/locales/describeLocale');
  return { locales: { all: () => device.languages.map(describeLocale) } };
});

import { getAppLocale, getCurrentLocale, getSystemLocale, setAppLocale } from './locale';

beforeEach(() => {
  device.languages = ['en-US'];
});

test.each([
  ['de-AT', 'de'],
  ['ca-ES', 'en'],
  ['zh-TW', 'zh-tw'],
  ['zh-Hant-CN', 'zh-tw'],
  ['zh-CN', 'zh-cn'],
  ['pt-PT', 'pt'],
  ['pt-BR', 'pt-br'],
  ['es-MX', 'es'],
  ['iw-IL', 'he'],
])('a device in %s gets the app in %s', (tag, locale) => {
  // The second language is there to be passed over: ca-ES ends in English, not in French.
  device.languages = [tag, 'fr'];
  expect(getSystemLocale()).toBe(locale);
});

test('a device that names no language gets English', () => {
  device.languages = [];
  expect(getSystemLocale()).toBe('en');
});

test.each([
  ['system', 'fr', 'fr'],
  ['off', undefined, 'fr'],
  ['', undefined, 'fr'],
  [undefined, undefined, 'fr'],
  ['de', 'de', 'de'],
  ['th', 'en', 'en'],
])('the setting %o', (setting, explicit, current) => {
  device.languages = ['fr-CA'];
  setAppLocale(setting);
  expect([getAppLocale(), getCurrentLocale()]).toEqual([explicit, current]);
});
