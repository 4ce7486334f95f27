import { useUserSettingsStore } from '@/account/stores/settings';
import { createGenerationToken } from '@/core/stores/generationToken';
import type { LiveStoreDatabase } from '@/data/database/schema';
import { refreshTranslations } from '@/data/wiring/refreshTranslations';
import { languages } from '@/i18n/catalogues';
import { getSystemLocale } from '@/i18n/locale';

let newestChoice = createGenerationToken();

/**
 * Changes the language of the interface, once the talks' texts in it are there or cannot be had. It goes on when the
 * page that asked is gone; a later choice takes its place. `setting` is "system" or a locale.
 */
export async function chooseAppLanguage(database: LiveStoreDatabase | null, setting: string): Promise<void> {
  newestChoice.invalidate();
  const choice = createGenerationToken();
  newestChoice = choice;
  const locale = setting === 'system' ? getSystemLocale() : setting;
  const isLoaded = languages.load(locale);
  if (database) await refreshTranslations(database, locale);
  await isLoaded;
  if (choice.isCurrent()) useUserSettingsStore.getState().appLocaleSet(setting);
}
