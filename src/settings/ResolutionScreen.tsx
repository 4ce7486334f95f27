/*
 * Offers two video resolutions for downloads and ticks the one in the settings store. A press logs
 * the choice and writes it to the store, whose subscription then moves the tick.
 */
import { useUserSettingsStore } from '@/account/stores/settings';
import { Analytics } from '@/analytics/Analytics';
import { useTranslate } from '@/i18n/LocaleProvider';
import type { ListItemData } from '@/ui/ListInner/ListInner';
import { ListPage } from './ListPage';

/** The same in every language. */
const RESOLUTIONS: readonly ListItemData[] = [
  { id: 'isCheckedIfHD', label: 'HD', value: 'HD', testID: 'Resolution_HD' },
  { id: 'isCheckedIfSD', label: 'SD', value: 'SD', testID: 'Resolution_SD' },
];

/**
 * The row's value is what gets stored, so it must be the same text the page compares with to place
 * the tick. The id plays no part in the choice.
 */
function choose({ value }: ListItemData): void {
  void Analytics.logEvent(value === 'HD' ? 'video_resolution_hd' : 'video_resolution_sd');
  useUserSettingsStore.getState().setVideoResolution(String(value));
}

/** How large downloaded talks are. */
export function UserVideoResolutionWithSettings() {
  const t = useTranslate();
  const resolution = useUserSettingsStore((settings) => settings.videoResolution);
  return (
    <ListPage
      name="Settings_UserVideoResolution"
      title={t('resolution.title')}
      subtitle={t('resolution.subtitle')}
      data={RESOLUTIONS}
      isCheck
      value={resolution}
      onPress={choose}
    />
  );
}
