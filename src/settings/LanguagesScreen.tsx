/*
 * Shows the chosen subtitle language and app language, and opens the page where each can be
 * changed. The settings store only codes, so each code is looked up in the database to get a
 * readable name. Until a name is found, the row shows the translated default instead.
 */
import { StyleSheet, View } from 'react-native';
import { useUserSettingsStore } from '@/account/stores/settings';
import { NavigationService } from '@/core/navigation/NavigationService';
import type { ScreenName } from '@/core/navigation/routes';
import { findLanguageByCode, toRecord } from '@/data/queries/languages';
import { useDatabaseQuery } from '@/data/queries/useDatabaseQuery';
import { useTranslate } from '@/i18n/LocaleProvider';
import type { ListItemData } from '@/ui/ListInner/ListInner';
import { GUTTER_HORIZONTAL, GUTTER_VERTICAL } from '@/ui/metrics';
import { ListPage } from './ListPage';

/**
 * The path is required here, so each row leads somewhere and the press handler needs no check.
 */
type Row = ListItemData & { readonly path: ScreenName };

const openPage = ({ path }: Row) => NavigationService.navigate(path);

/** The name of the language that a setting stands for; none for "off" and "system". */
function useLanguageName(setting: string): string | undefined {
  // The setting is part of the query key, so a new code is a new query and doesn't reuse the name
  // of the previous one. An empty setting is not looked up at all.
  const { data } = useDatabaseQuery(
    ['language', 'code', setting],
    (database) => findLanguageByCode(database, setting),
    { enabled: setting !== '' },
  );
  // No data gives undefined, which covers a running lookup, a code without a match and a query
  // that is turned off.
  return data ? toRecord(data).label : undefined;
}

/** The two languages that can be chosen, and the way to each choice. */
export function UserLanguages() {
  const t = useTranslate();
  const subtitles = useLanguageName(useUserSettingsStore((settings) => settings.preferredSubtitleLanguage));
  const app = useLanguageName(useUserSettingsStore((settings) => settings.appLocale));
  // The notes fall back on an empty label too, not just on a missing one. A subtitle code of "off"
  // is still queried, and since it has no language it ends up with the default text.
  const rows: readonly Row[] = [
    {
      label: t('settings.subtitleLanguage'),
      note: subtitles || t('subtitles.defaultOption'),
      path: 'UserSubtitleScreen',
      showArrow: true,
      testID: 'UserSubtitleLanguage',
    },
    {
      label: t('settings.appLanguage'),
      note: app || t('appLanguage.defaultOption'),
      path: 'UserAppLanguageScreen',
      showArrow: true,
      testID: 'UserAppLanguage',
    },
  ];
  return (
    <ListPage
      name="Settings_UserLanguages"
      listTestID="UserLanguages"
      title={t('settings.languages')}
      data={rows}
      onPress={openPage}
      ListFooterComponent={<View style={styles.footer} />}
    />
  );
}

/**
 * The footer view has no content; its margins only leave room below the last row.
 */
const styles = StyleSheet.create({ footer: { marginHorizontal: GUTTER_HORIZONTAL, marginVertical: GUTTER_VERTICAL } });
