import { memo, type RefObject } from 'react';
import { StyleSheet, View } from 'react-native';
import { useUserStore } from '@/account/stores/user';
import { useNewFeatureBadge } from '@/analytics/useGrowthbookFlags';
import { ENGAGEMENT_TYPES } from '@/core/enums';
import type { VideoRecord } from '@/data/queries/videos';
import { EngagementBar } from '@/discover/talk/sections/EngagementBar';
import { useTranslate } from '@/i18n/LocaleProvider';
import type { TranscriptDrawerHandle } from '@/player/transcript/TranscriptDrawer';
import { Button } from '@/ui/Button';
import { BUTTON_MIN_WIDTH, GUTTER_HORIZONTAL, GUTTER_VERTICAL_SMALL } from '@/ui/metrics';
import { useIsTablet } from '@/ui/tablet';

interface Props {
  readonly video: VideoRecord;
  readonly isConnected: boolean | undefined;
  /** Undefined until it is known: its button's room is kept, so that nothing moves below a finger. */
  readonly hasTranscript: boolean | undefined;
  /** Not while the player lies in its bar, where the transcript would open. */
  readonly canReadTranscript: boolean;
  readonly bottomSheetRef: RefObject<TranscriptDrawerHandle | null>;
}

/** What can be done with the talk, and the way to its transcript. */
export const EngagementAndTranscriptButton = memo(function EngagementAndTranscriptButton({
  video,
  isConnected,
  hasTranscript,
  canReadTranscript,
  bottomSheetRef,
}: Props) {
  const t = useTranslate();
  const isTablet = useIsTablet();
  const { showNewBadge } = useNewFeatureBadge();
  const readTranscript = () => {
    void useUserStore.getState().handleEngagement(video.id, ENGAGEMENT_TYPES.TALK_READ_TRANSCRIPT, {});
    bottomSheetRef.current?.expand();
  };
  return (
    <View style={[styles.block, isTablet && styles.row]}>
      <View style={isTablet && styles.bar}>
        <EngagementBar video={video} />
      </View>
      {hasTranscript !== false && isConnected && (
        <View style={[isTablet && styles.buttonBeside, !hasTranscript && styles.unseen]} aria-hidden={!hasTranscript}>
          <Button
            ghost
            block
            text={t('transcript.readTranscript')}
            hasNewFeatureBadge={showNewBadge}
            enabled={canReadTranscript && hasTranscript === true}
            onPress={readTranscript}
            testID={hasTranscript ? 'VideoScreen_ReadTranscriptButton' : undefined}
          />
        </View>
      )}
    </View>
  );
});

const styles = StyleSheet.create({
  block: { paddingHorizontal: GUTTER_HORIZONTAL, gap: GUTTER_VERTICAL_SMALL },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  bar: { flexShrink: 1 },
  unseen: { opacity: 0 },
  buttonBeside: { minWidth: BUTTON_MIN_WIDTH + GUTTER_HORIZONTAL, maxWidth: 300 },
});
