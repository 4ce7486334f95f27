/*
 * Lists the languages of the app below a row for the system's own, and applies the one that is
 * pressed. The rows are read from the database by the codes in appLocales, while the mark comes
 * from the stored setting. A press goes to `choose`, which raises the overlay, waits for
 * chooseAppLanguage and lowers it again.
 */
import { useState } from 'react';
import { useUserSettingsStore } from '@/account/stores/settings';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { toError } from '@/core/toError';
import { findLanguagesByCodes, type LanguageRecord, toRecord } from '@/data/queries/languages';
import { useDatabase, useDatabaseQuery } from '@/data/queries/useDatabaseQuery';
import { appLocales } from '@/i18n/appLocales';
import { resolveAppLocale, useTranslate } from '@/i18n/LocaleProvider';
import { GatheringOverlay } from '@/ui/GatheringOverlay';
import type { ListItemData } from '@/ui/ListInner/ListInner';
import { chooseAppLanguage } from './appLanguage';
import { ListPage } from './ListPage';

/**
 * One array for all renders, so the default keeps its identity while the query has no data.
 */
const NONE: readonly LanguageRecord[] = [];

/** The language of the app itself. */
export function UserAppLanguageConnected() {
  const t = useTranslate();
  const setting = useUserSettingsStore((settings) => settings.appLocale);
  const { data: languages = NONE } = useDatabaseQuery(['languages', 'appLocales', appLocales], (database) =>
    findLanguagesByCodes(database, appLocales),
  );
  const { isWaiting, choose } = useChoice();

  // `choose` reads the listKey, so it is this "system" that reaches chooseAppLanguage as the
  // locale. The row doesn't wait for the query and stands alone until the languages are read.
  const system: ListItemData = {
    id: 'system',
    value: 'system',
    listKey: 'system',
    label: t('appLanguage.defaultOption'),
    testID: 'AppLanguage_System',
  };
  const rows = languages
    .map(toRecord)
    .map(({ label, value, listKey }): ListItemData => ({ label, value, listKey, testID: `AppLanguage_${listKey}` }));
  return (
    <>
      <ListPage
        name="Settings_UserAppLanguage"
        title={t('appLanguage.title')}
        subtitle={t('appLanguage.subtitle')}
        data={[system, ...rows]}
        isCheck
        // Until a language is chosen here, none is marked.
        defaultValue={setting === 'off' || setting === 'system' ? setting : resolveAppLocale(setting)}
        onPress={choose}
      />
      <GatheringOverlay isGathering={isWaiting} />
    </>
  );
}

/** Covers the page from a choice until it holds, also where it is the one that held before. */
function useChoice() {
  const database = useDatabase();
  const [isWaiting, setWaiting] = useState(false);
  const choose = async ({ listKey }: ListItemData) => {
    const locale = String(listKey);
    // Without a database the choice is still passed on, with null, but no overlay is raised.
    setWaiting(database !== null);
    try {
      await chooseAppLanguage(database, locale);
    } catch (error) {
      // Caught and not thrown again, so the line below runs after a failure too and the page
      // doesn't stay covered.
      ErrorTracker.logError(toError(error), {
        context: { screen: 'UserAppLanguage', locale },
      });
    }
    setWaiting(false);
  };
  return { isWaiting, choose };
}
