/*
 * Puts the engagement buttons and the transcript button side by side on a tablet and below each
 * other on a phone. Three things decide about the transcript button: whether it has room, whether
 * it is visible, and whether it can be pressed. A talk that may have a transcript gives it room, a
 * known transcript and a known connection make it visible, and the player must also leave space
 * for the drawer before a press counts. The press then opens the drawer through the ref that the
 * page shares with it.
 */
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
import { KeptRoom } from '@/ui/KeptRoom';
import { BUTTON_MIN_WIDTH, GUTTER_HORIZONTAL, GUTTER_VERTICAL_SMALL } from '@/ui/metrics';
import { useIsTablet } from '@/ui/tablet';

interface Props {
  readonly video: VideoRecord;
  readonly isConnected: boolean | undefined;
  /** Undefined until it is known. */
  readonly hasTranscript: boolean | undefined;
  /** Keeps its button's room. */
  readonly mayHaveTranscript: boolean | undefined;
  /** Not while the player lies in its bar, where the transcript would open. */
  readonly canReadTranscript: boolean;
  readonly bottomSheetRef: RefObject<TranscriptDrawerHandle | null>;
}

/** What can be done with the talk, and the way to its transcript. */
export const EngagementAndTranscriptButton = memo(function EngagementAndTranscriptButton({
  video,
  isConnected,
  hasTranscript,
  mayHaveTranscript,
  canReadTranscript,
  bottomSheetRef,
}: Props) {
  const t = useTranslate();
  const isTablet = useIsTablet();
  const { showNewBadge } = useNewFeatureBadge();
  // Undefined counts as no in both, so the button stays unseen until both are known. The room is
  // judged more loosely: an undefined connection keeps it, and only false gives it up.
  const canRead = hasTranscript === true && isConnected === true;
  const readTranscript = () => {
    // The store is read at the moment of the press, which needs no subscription here. The result
    // is dropped, so the drawer opens without waiting for the report.
    void useUserStore.getState().handleEngagement(video.id, ENGAGEMENT_TYPES.TALK_READ_TRANSCRIPT, {});
    // The ref is null while no drawer is mounted, and the call then does nothing.
    bottomSheetRef.current?.expand();
  };
  return (
    <View style={[styles.block, isTablet && styles.row]}>
      <View style={isTablet && styles.bar}>
        <EngagementBar video={video} />
      </View>
      {/* The button has its room before it comes, and where it has been also while there is no network to read with. */}
      <KeptRoom key={video.id} usualHeight={0} isKnown={hasTranscript !== undefined}>
        {mayHaveTranscript && isConnected !== false && (
          <View
            style={[isTablet ? styles.buttonBeside : styles.buttonBelow, !canRead && styles.unseen]}
            aria-hidden={!canRead}
          >
            <Button
              ghost
              block
              text={t('transcript.readTranscript')}
              hasNewFeatureBadge={showNewBadge}
              enabled={canReadTranscript && canRead}
              onPress={readTranscript}
              testID={canRead ? 'VideoScreen_ReadTranscriptButton' : undefined}
            />
          </View>
        )}
      </KeptRoom>
    </View>
  );
});

/**
 * Padding counts as part of a view's width, so both limits of buttonBeside include the small
 * gutter: at the greatest width, 300 remain for the button itself.
 */
const styles = StyleSheet.create({
  block: { paddingHorizontal: GUTTER_HORIZONTAL },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  bar: { flexShrink: 1 },
  unseen: { opacity: 0 },
  buttonBelow: { paddingTop: GUTTER_VERTICAL_SMALL },
  buttonBeside: {
    minWidth: BUTTON_MIN_WIDTH + GUTTER_HORIZONTAL + GUTTER_VERTICAL_SMALL,
    maxWidth: 300 + GUTTER_VERTICAL_SMALL,
    paddingStart: GUTTER_VERTICAL_SMALL,
  },
});
