/*
 * Lays out two or three equal slots for the engagement buttons of one talk. What the buttons do
 * and whether they are active comes from `useEngagement`; its result also goes into
 * `useDownloadButton`, which supplies the third button and overlays that are drawn beside the row,
 * not in it. Nothing appears until there is an engagement.
 */
import { StyleSheet, View } from 'react-native';
import { useUserStore } from '@/account/stores/user';
import { ENGAGEMENT_TYPES } from '@/core/enums';
import type { VideoRecord } from '@/data/queries/videos';
import { useTranslate } from '@/i18n/LocaleProvider';
import { EngagementButton } from '@/talks/engagement/EngagementButton';
import { canOfferDownload } from '@/talks/engagement/EngagementDialogs';
import { useEngagement } from '@/talks/engagement/useEngagement';
import { useDownloadButton } from '../../useDownloadButton';

interface Props {
  readonly video: VideoRecord;
  /** The outer buttons keep to the middle one instead of spreading over a wide page. */
  readonly gatheredContent?: boolean;
}

const LOOK = { isBackgroundTransparent: true, iconSize: 24 } as const;

/** Save, share and download the surprise, without words. */
export function SurpriseMeEngagementBar({ video, gatheredContent = false }: Props) {
  const t = useTranslate();
  const isAuthenticated = useUserStore((user) => user.isAuthenticated);
  const engagement = useEngagement(video, isAuthenticated);
  const download = useDownloadButton(video, engagement);
  // Must stay below the hooks, which have to run on every render, even while there is no
  // engagement.
  if (!engagement) return null;

  // Kept until the service has said whether there is a file.
  const mayHaveDownload = engagement.isDownloadable === undefined && canOfferDownload(video);
  // While the answer is out, the slot is held empty, so the other two don't shift when the button
  // arrives. Once `isDownloadable` is known and there is no button, it goes and they share the
  // row.
  const hasDownloadSlot = download.button !== undefined || mayHaveDownload;
  // Gathering needs three slots: with two there is no middle one. In a row 960 wide, Save moves
  // from the centre of its 320 to the end.
  const isGathered = gatheredContent && hasDownloadSlot;
  return (
    <>
      <View style={styles.bar} testID="SurpriseMeEngagementBar">
        <View style={[styles.slot, isGathered && styles.toEnd]}>
          <EngagementButton
            {...LOOK}
            type={ENGAGEMENT_TYPES.SAVE}
            active={engagement.isSaved}
            accessibilityLabel={t('a11y.content.save')}
            onPress={engagement.onPressSave}
            testID="QueueEngagementButton"
          />
        </View>
        <View style={styles.slot}>
          <EngagementButton
            {...LOOK}
            type={ENGAGEMENT_TYPES.SHARE}
            accessibilityLabel={t('a11y.content.share')}
            onPress={engagement.onPressShare}
            testID="ShareEngagementButton"
          />
        </View>
        {hasDownloadSlot && (
          <View style={[styles.slot, isGathered && styles.toStart]}>
            {download.button?.({ ...LOOK, accessibilityLabel: t('a11y.content.download') })}
          </View>
        )}
      </View>
      {download.overlays}
    </>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center' },
  slot: { flex: 1, alignItems: 'center' },
  toEnd: { alignItems: 'flex-end' },
  toStart: { alignItems: 'flex-start' },
});
