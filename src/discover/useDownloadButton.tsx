import { useRef } from 'react';
import { View } from 'react-native';
import { ENGAGEMENT_TYPES } from '@/core/enums';
import { isDownloadDisabledForDub, useVideoHasDubbedStreams } from '@/data/dubbing/dubbedTalk';
import type { VideoRecord } from '@/data/queries/videos';
import { DownloadVocariTooltip, useDownloadVocariTooltip } from '@/player/dubbing/DownloadVocariTooltip';
import { useIsVocariOnboardingPending } from '@/player/dubbing/featureTooltip';
import { useVideoSession } from '@/player/videoPlayerContext';
import { EngagementButton, type EngagementButtonProps } from '@/talks/engagement/EngagementButton';
import { canOfferDownload, useDownloadPress } from '@/talks/engagement/EngagementDialogs';
import { type EngagementState, isDownloading } from '@/talks/engagement/useEngagement';

type Look = Pick<EngagementButtonProps, 'label' | 'accessibilityLabel' | 'isBackgroundTransparent' | 'iconSize'>;

interface Page {
  /** The talk plays there, and its player presents dubbed voices before the button says a word about them. */
  readonly hasPlayer?: boolean;
}

/**
 * The button that downloads a talk, and what a press on it may open. A talk with several voices cannot be downloaded so
 * far: its button says so.
 */
export function useDownloadButton(
  video: VideoRecord,
  engagement: EngagementState | undefined,
  { hasPlayer = false }: Page = {},
) {
  const { pressDownload, dialogs } = useDownloadPress(engagement);
  const isVocariFeatureTooltipOpen = useVideoSession((session) => session.isVocariFeatureTooltipOpen);
  const isOnboardingPending = useIsVocariOnboardingPending();
  const hasDubbedStreams = useVideoHasDubbedStreams(video.id);
  const tooltip = useDownloadVocariTooltip();
  const place = useRef<View>(null);
  if (!engagement) return { button: undefined, overlays: undefined };

  const { isDownloadable, isDownloaded, downloadProgress } = engagement;
  const isDisabledForDub = isDownloadDisabledForDub({
    hasDubbedStreams,
    isDownloaded,
    isDownloading: isDownloading(engagement),
  });
  const explainDub = () => {
    // One tooltip at a time.
    if (isVocariFeatureTooltipOpen || (hasPlayer && isOnboardingPending)) return;
    place.current?.measure((_x, _y, width, height, x, y) => tooltip.show({ x, y, width, height }));
  };
  const isOffered = (isDownloadable || isDisabledForDub) && canOfferDownload(video);
  return {
    /** Absent where there is nothing to download. */
    button: isOffered
      ? (look: Look) => (
          <View ref={place} collapsable={false}>
            <EngagementButton
              {...look}
              type={ENGAGEMENT_TYPES.DOWNLOAD}
              active={isDownloaded}
              value={downloadProgress}
              disabled={isDisabledForDub}
              onPress={isDisabledForDub ? explainDub : pressDownload}
              testID="DownloadEngagementButton"
            />
          </View>
        )
      : undefined,
    overlays: (
      <>
        {dialogs}
        <DownloadVocariTooltip visible={tooltip.visible} anchor={tooltip.anchor} onDismiss={tooltip.dismiss} />
      </>
    ),
  };
}
