/*
 * Checks which stream a talk starts with, given the app's language, the stored preference and the
 * languages on offer. The preference lives both in key-value storage and in a store in memory that
 * outlasts a test. Tests therefore prepare the storage first and then invalidate the store, so
 * that the next read sees what they wrote.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { LiveStoreDatabase } from '@/data/database/schema';
import { setCurrentLocale } from '@/i18n/runtime';
import { keyValue } from '@/platform/keyValue';
import { openTalks, testTalk } from '@/player/testTalks';
import { resolveInitialDubbedUri } from './initialStream';
import { invalidateVocariPreference, readStoredVocariPreference, resolveStoredLanguage } from './preference';

const ENABLED = '@vyk/vocari/enabled';
const LANGUAGE = '@vyk/vocari/audio_preference';
/**
 * Has the same fields in the same order as the preference module writes them, since a test below
 * compares the stored text itself.
 */
const stored = (isEnabled: boolean) => JSON.stringify({ isEnabled, isFirstTime: false });

let database: LiveStoreDatabase;

beforeEach(async () => {
  await keyValue.remove(ENABLED, LANGUAGE);
  // Talk 1 offers Portuguese, French and English, talk 2 has Arabic instead of Portuguese, and
  // talk 3 has no dubs. English shares its address with the fallback.
  database = await openTalks(
    testTalk('1', {
      url: 'https://own',
      hasDubbedStreams: true,
      dubbedStreams: JSON.stringify({ pt: 'https://pt', fr: 'https://fr', en: 'https://own' }),
    }),
    testTalk('2', {
      url: 'https://own',
      hasDubbedStreams: true,
      dubbedStreams: JSON.stringify({ ar: 'https://ar', fr: 'https://fr', en: 'https://own' }),
    }),
    testTalk('3', { url: 'https://own' }),
  );
});

test('a talk begins in the language that the user chose, or that the app speaks when nobody has chosen', async () => {
  // In the fifth row `pt-br` becomes `pt`, which talk 2 lacks; the app's English is next, and
  // English means the fallback. In the sixth the app speaks French, so French plays. Text that
  // isn't JSON counts as no choice, so French is adopted, but `{}` counts as a choice with dubbing
  // off.
  const cases: [talk: string, locale: string, enabled: string | null, language: string | null, stream: string][] = [
    ['1', 'pt-br', null, null, 'https://pt'],
    ['1', 'en', null, null, 'https://own'],
    ['1', 'fr', stored(false), 'fr', 'https://own'],
    ['1', 'en', stored(true), 'pt-br', 'https://pt'],
    ['2', 'en', stored(true), 'pt-br', 'https://own'],
    ['2', 'fr', stored(true), 'pt-br', 'https://fr'],
    ['1', 'fr', 'no JSON', null, 'https://fr'],
    ['1', 'fr', '{}', null, 'https://own'],
    ['3', 'fr', stored(true), 'fr', 'https://own'],
  ];
  for (const [talk, locale, enabled, language, stream] of cases) {
    // The real call at the end of a row may have stored a choice, which would decide the next row.
    await keyValue.remove(ENABLED, LANGUAGE);
    if (enabled) await keyValue.set(ENABLED, enabled);
    if (language) await keyValue.set(LANGUAGE, language);
    invalidateVocariPreference();
    setCurrentLocale(locale as never);
    // A page that only gets its talk ready finds the same stream, and chooses nothing.
    const { isFirstTime } = await readStoredVocariPreference();
    // The trial has to come first: the real call may adopt a language, and then nobody is a
    // first-time listener any more.
    expect(await resolveInitialDubbedUri(database, talk, 'https://own', { isTrial: true })).toBe(stream);
    expect((await readStoredVocariPreference()).isFirstTime).toBe(isFirstTime);
    // Talk, locale and stored choice are compared along with the stream only to show which row
    // failed.
    expect([talk, locale, enabled, await resolveInitialDubbedUri(database, talk, 'https://own')]).toEqual([
      talk,
      locale,
      enabled,
      stream,
    ]);
  }
  // Neither a stored language, German nor English is on offer, so the first offered one is taken.
  expect(resolveStoredLanguage(null, ['ar', 'fr'], 'de')).toBe('ar');
});

test('only a talk that is opened changes the preference, and only one that can be kept', async () => {
  setCurrentLocale('fr');
  invalidateVocariPreference();
  // French would be resolved here, but dubbing is still off and this call may not switch it on.
  expect(await resolveInitialDubbedUri(database, '1', 'https://own', { adoptFirstOpen: false })).toBe('https://own');
  // Only the first write fails, the one for the language. Adoption stops there, before the store
  // in memory changes.
  const set = vi.spyOn(keyValue, 'set').mockRejectedValueOnce(new Error('full'));
  expect(await resolveInitialDubbedUri(database, '1', 'https://own')).toBe('https://own');
  set.mockRestore();
  expect((await readStoredVocariPreference()).isFirstTime).toBe(true);
  // With the real `set` back, the same call succeeds and the choice reaches both storage and
  // memory.
  await resolveInitialDubbedUri(database, '1', 'https://own');
  expect(await keyValue.get(ENABLED)).toBe(stored(true));
  expect(await readStoredVocariPreference()).toEqual({ enabled: true, language: 'fr', isFirstTime: false });
});
