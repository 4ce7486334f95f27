import { useEffect, useRef } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Reanimated from 'react-native-reanimated';
import { useE2EFlag } from '@/core/e2eFlags';
import { DEVICE_ORIENTATIONS } from '@/core/enums';
import { useTranslate } from '@/i18n/LocaleProvider';
import { VocariControlLayer } from '@/player/dubbing/pill/VocariControlLayer';
import { ControlsBottom, TIME_ROW_HEIGHT } from '@/player/transport/ControlsBottom';
import { ControlsMiddle, playButtonSize } from '@/player/transport/ControlsMiddle';
import { fillParent } from '@/ui/fillParent';
import { useIsNoticed } from '@/ui/ModalLayer';
import { GUTTER_HORIZONTAL, GUTTER_VERTICAL_SMALL } from '@/ui/metrics';
import { useNavHeights } from '@/ui/navigation/navDimensions';
import { PLAYER_MODE } from '../playerMode';
import { useVideoSession } from '../videoPlayerContext';
import { MediaPlayerControlsHeader } from './ControlsHeader';
import { ControlsTop, TOP_ROW_HEIGHT } from './ControlsTop';
import { controlsCover } from './controlsCover';
import type { PlayerControls } from './playerControls';
import { SixteenByNine } from './SixteenByNine';
import { useControlsVisibility } from './useControlsVisibility';

/** The height of the dubbed-audio pill until it has told its own. */
const PILL_HEIGHT = 34;

/** Keeps the time row above the pill. It only ever moves up: a row that jumps back under the finger would annoy. */
function useBottomPadding(): number {
  const hasDubbedStreams = useVideoSession((session) => session.hasDubbedStreams);
  const pillHeight = useVideoSession((session) => session.vocariPillFrame?.height ?? 0);
  const tallest = useRef(PILL_HEIGHT);
  tallest.current = Math.max(tallest.current, pillHeight);
  return GUTTER_VERTICAL_SMALL + (hasDubbedStreams ? tallest.current + GUTTER_VERTICAL_SMALL : 0);
}

/** The controls over the picture: a tap brings them, a tap or a while without one takes them away. */
export function MediaPlayerAdapterHLSControlsPlayback({
  media,
  isPaused = false,
  isPortrait,
  duration,
  progress,
  playerMode,
  playbackReady,
  onPressPlayPause,
  onPressSkipBackward,
  onPressSkipForward,
  onTimePickStart,
  onTimePickFinish,
  ...top
}: PlayerControls) {
  const t = useTranslate();
  const { orientation } = useNavHeights();
  const paddingBottom = useBottomPadding();
  const isPinned = useE2EFlag('pinVocariControls');
  const { areVisible, hasInteracted, style, show, hide } = useControlsVisibility(isPaused || isPinned);
  const canSeek = useIsNoticed(areVisible);
  const isUpright = isPortrait ?? orientation === DEVICE_ORIENTATIONS.PORTRAIT;
  const Content = isUpright ? View : SixteenByNine;
  const timeRow = paddingBottom + TIME_ROW_HEIGHT;
  const playButton = playButtonSize(isUpright);
  useEffect(() => {
    if (!areVisible) return;
    controlsCover.set({ topRow: TOP_ROW_HEIGHT, playButton, timeRow });
    return () => controlsCover.set(undefined);
  }, [areVisible, timeRow, playButton]);
  const isFull = playerMode === PLAYER_MODE.FULL;
  const header = <MediaPlayerControlsHeader media={media} isPortrait={isUpright} />;

  return (
    <View style={[styles.frame, !isUpright && styles.centred]} pointerEvents="box-none" testID="ControlsFrame">
      <Content style={isUpright && styles.content}>
        {/* Above the controls while they are hidden, so that none of them takes a tap unseen. No Touchable: whoever has
            brought the controls may press a button at once. */}
        {!areVisible && (
          <Pressable
            style={[fillParent, styles.above]}
            onPress={show}
            accessibilityLabel={t('a11y.player.showControls')}
            accessibilityRole="button"
            testID="Player_ControlsShow"
          />
        )}
        <Reanimated.View
          style={[styles.controls, style]}
          pointerEvents={areVisible ? 'box-none' : 'none'}
          // Whoever goes through the buttons by keyboard sees where they are.
          onFocus={areVisible ? undefined : show}
          testID="Player_Controls"
        >
          {areVisible && (
            <Pressable
              style={fillParent}
              onPress={isPinned ? undefined : hide}
              accessibilityLabel={t('a11y.player.hideControls')}
              accessibilityRole="button"
              testID="Player_ControlsHide"
            />
          )}
          <View style={styles.shade} pointerEvents="none" />
          {isFull && header}
          <SixteenByNine style={styles.rows} pointerEvents="box-none">
            <ControlsTop playerMode={playerMode} {...top} />
            <View style={styles.middle} pointerEvents="box-none">
              <ControlsMiddle
                duration={duration}
                progress={progress}
                isPaused={isPaused}
                isPortrait={isUpright}
                onPressPlayPause={onPressPlayPause}
                onPressSkipBackward={onPressSkipBackward}
                onPressSkipForward={onPressSkipForward}
              />
            </View>
            <View style={{ paddingBottom }} pointerEvents="box-none" testID="Player_ControlsBottomWrapper">
              <ControlsBottom
                duration={duration}
                progress={progress}
                canSeek={canSeek}
                onTimePickStart={onTimePickStart}
                onTimePickFinish={onTimePickFinish}
                appTheme="dark"
              />
            </View>
          </SixteenByNine>
          {/* As high as the header above the rows, so that they stay in the middle. */}
          {isFull && isUpright && <View style={styles.counterweight}>{header}</View>}
        </Reanimated.View>
        <SixteenByNine floating style={styles.pillLayer} pointerEvents="box-none">
          <View style={styles.pillRow} pointerEvents="box-none">
            <VocariControlLayer
              controlsVisible={areVisible}
              isPaused={isPaused}
              userInteracted={hasInteracted}
              playbackReady={playbackReady}
            />
          </View>
        </SixteenByNine>
      </Content>
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { ...fillParent, justifyContent: 'center' },
  centred: { alignItems: 'center' },
  content: { flex: 1, justifyContent: 'center' },
  controls: { ...fillParent, justifyContent: 'center' },
  shade: { ...fillParent, backgroundColor: 'rgba(0, 0, 0, 0.3)' },
  rows: { justifyContent: 'space-between' },
  // In a low picture these reach into the row above, which has its buttons at the end: the time row keeps its place.
  middle: { flexShrink: 1, justifyContent: 'center' },
  counterweight: { opacity: 0 },
  above: { zIndex: 1 },
  pillLayer: { justifyContent: 'flex-end', zIndex: 2 },
  pillRow: { flexDirection: 'row', paddingHorizontal: GUTTER_HORIZONTAL, paddingBottom: GUTTER_VERTICAL_SMALL },
});
