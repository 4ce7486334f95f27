import { useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useUserStore } from '@/account/stores/user';
import { ENGAGEMENT_TYPES } from '@/core/enums';
import { isDownloadDisabledForDub, useVideoHasDubbedStreams } from '@/data/dubbing/dubbedTalk';
import type { VideoRecord } from '@/data/queries/videos';
import { useTranslate } from '@/i18n/LocaleProvider';
import type { TextKey } from '@/i18n/textKeys';
import { DownloadVocariTooltip, useDownloadVocariTooltip } from '@/player/dubbing/DownloadVocariTooltip';
import { useIsVocariOnboardingPending } from '@/player/dubbing/useIsVocariOnboardingPending';
import { useVideoSession } from '@/player/videoPlayerContext';
import { EngagementButton } from '../../../talks/engagement/EngagementButton';
import { canOfferDownload, useDownloadPress } from '../../../talks/engagement/EngagementDialogs';
import { type EngagementState, isDownloading, useEngagement } from '../../../talks/engagement/useEngagement';

function downloadLabel(engagement: EngagementState): TextKey {
  if (engagement.isDownloaded) return 'engagement.labels.downloaded';
  return isDownloading(engagement) ? 'engagement.labels.downloading' : 'engagement.labels.download';
}

/** Everything that can be done with the talk of a page, in one row. */
export function EngagementBar({ video }: { readonly video: VideoRecord }) {
  const t = useTranslate();
  const isAuthenticated = useUserStore((user) => user.isAuthenticated);
  const engagement = useEngagement(video, isAuthenticated);
  const { pressDownload, dialogs } = useDownloadPress(engagement);
  const isVocariFeatureTooltipOpen = useVideoSession((session) => session.isVocariFeatureTooltipOpen);
  const isOnboardingPending = useIsVocariOnboardingPending();
  const hasDubbedStreams = useVideoHasDubbedStreams(video.id);
  const tooltip = useDownloadVocariTooltip();
  const downloadButton = useRef<View>(null);
  if (!engagement) return null;

  const { isFavorite, isSaved, isDownloadable, isDownloaded, downloadProgress } = engagement;
  const isDisabledForDub = isDownloadDisabledForDub({
    hasDubbedStreams,
    isDownloaded,
    isDownloading: isDownloading(engagement),
  });
  const explainDub = () => {
    // One tooltip at a time.
    if (isVocariFeatureTooltipOpen || isOnboardingPending) return;
    downloadButton.current?.measureInWindow((x, y, width, height) => tooltip.show({ x, y, width, height }));
  };
  return (
    <View>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={styles.row}
        testID="EngagementBar"
      >
        <EngagementButton
          type={ENGAGEMENT_TYPES.SHARE}
          label={t('engagement.labels.share')}
          onPress={engagement.onPressShare}
          testID="ShareEngagementButton"
        />
        <EngagementButton
          type={ENGAGEMENT_TYPES.LIKE}
          active={isFavorite}
          label={t(isFavorite ? 'engagement.labels.liked' : 'engagement.labels.like')}
          onPress={engagement.onPressLike}
          testID="LikeEngagementButton"
        />
        <EngagementButton
          type={ENGAGEMENT_TYPES.SAVE}
          active={isSaved}
          label={t(isSaved ? 'engagement.labels.saved' : 'engagement.labels.save')}
          onPress={engagement.onPressSave}
          testID="QueueEngagementButton"
        />
        {(isDownloadable || isDisabledForDub) && canOfferDownload(video) && (
          <View ref={downloadButton} collapsable={false}>
            <EngagementButton
              type={ENGAGEMENT_TYPES.DOWNLOAD}
              active={isDownloaded}
              value={downloadProgress}
              disabled={isDisabledForDub}
              label={t(downloadLabel(engagement))}
              onPress={isDisabledForDub ? explainDub : pressDownload}
              testID="DownloadEngagementButton"
            />
          </View>
        )}
      </ScrollView>
      {dialogs}
      <DownloadVocariTooltip visible={tooltip.visible} anchor={tooltip.anchor} onDismiss={tooltip.dismiss} />
    </View>
  );
}

const styles = StyleSheet.create({ row: { gap: 8, alignItems: 'center' } });
