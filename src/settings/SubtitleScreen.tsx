/*
 * Lets the user choose the language in which subtitles start, or none. The available languages
 * come from the wrapping component, and a row for "off" is put before them. A press logs the code
 * and stores it as the preference.
 */
import { useUserSettingsStore } from '@/account/stores/settings';
import { Analytics } from '@/analytics/Analytics';
import { type AppLanguagesProps, withAppLanguages } from '@/discover/filters/withAppLanguages';
import { useTranslate } from '@/i18n/LocaleProvider';
import { type ListItemData, listItemKeyExtractor } from '@/ui/ListInner/ListInner';
import { ListPage } from './ListPage';

function choose(row: ListItemData): void {
  // The code is whatever key the list derives from the row, and an empty key becomes "off". The
  // event and the store get the same string.
  const code = String(listItemKeyExtractor(row) || 'off');
  void Analytics.logEvent('subtitle_language_setting', { subtitle_language: code });
  useUserSettingsStore.getState().setPreferredSubtitleLanguage(code);
}

/** In which language talks begin with subtitles. */
export const UserSubtitlesConnected = withAppLanguages(function UserSubtitles({ languages }: AppLanguagesProps) {
  const t = useTranslate();
  const preferred = useUserSettingsStore((settings) => settings.preferredSubtitleLanguage);
  // Carries "off" as its key to match the fallback used when no preference is set, so this row is
  // the default selection.
  const off: ListItemData = { id: 'off', key: 'off', label: t('subtitles.defaultOption'), testID: 'Subtitles_Off' };
  const rows = languages.map(
    ({ label, value, listKey }): ListItemData => ({ label, value, listKey, testID: `Subtitles_${listKey}` }),
  );
  return (
    <ListPage
      name="Settings_UserSubtitles"
      title={t('subtitles.title')}
      subtitle={t('subtitles.subtitle')}
      data={[off, ...rows]}
      isCheck
      defaultValue={preferred || 'off'}
      onPress={choose}
    />
  );
});
