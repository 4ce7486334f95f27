/*
 * Checks that of two overlapping language choices the later one is stored, whichever finishes
 * first. The mocked sync holds each language back until the test releases it.
 */
import { expect, it, vi } from 'vitest';
import { useUserSettingsStore } from '@/account/stores/settings';
import type { LiveStoreDatabase } from '@/data/database/schema';
import { syncTranslations } from '@/data/sync/runs';
import { chooseAppLanguage } from './appLanguage';

vi.mock('@/data/sync/runs');

it('keeps the newest choice, also when the texts of an earlier one arrive later', async () => {
  const arrivals = new Map<string, () => void>();
  vi.mocked(syncTranslations).mockImplementation(
    (_, language) => new Promise((resolve) => arrivals.set(language, () => resolve('error'))),
  );
  const database = {} as LiveStoreDatabase;
  const french = chooseAppLanguage(database, 'fr');
  const german = chooseAppLanguage(database, 'de');
  // German, chosen second, is released first; French then ends with an outdated token and must not
  // overwrite it.
  arrivals.get('de')?.();
  await german;
  arrivals.get('fr')?.();
  await french;
  expect(useUserSettingsStore.getState().appLocale).toBe('de');
  // Without a database the refresh is skipped, and "system" is stored as such, not as the locale
  // it stands for.
  await chooseAppLanguage(null, 'system');
  expect(useUserSettingsStore.getState().appLocale).toBe('system');
});
