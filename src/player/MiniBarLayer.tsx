import { StyleSheet } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Reanimated, { useAnimatedStyle } from 'react-native-reanimated';
import { fadeOf } from './controls/swipeGeometry';
import { MiniBar } from './MiniBar';
import { PlayerLayer } from './PlayerLayer';
import { PLAYER_MODE } from './playerMode';
import type { PlayerMotion } from './usePlayerSwipeGesture';
import { isInBar, useVideoSession } from './videoPlayerContext';

interface Props {
  readonly motion: PlayerMotion;
}

/** The bar above the tabs, unseen until the picture comes its way. The picture lies upon it and is drawn apart. */
export function MiniBarLayer({ motion }: Props) {
  const isOpen = useVideoSession(
    ({ source, videoData, playerMode }) =>
      Boolean(source) && !videoData?.youtubeIdentifier && playerMode !== PLAYER_MODE.FULL,
  );
  return isOpen ? <Bar motion={motion} /> : null;
}

function Bar({ motion }: Props) {
  const isMini = useVideoSession(isInBar);
  const style = useBarStyle(motion);
  const { y: top, height } = motion.frames.mini;
  return (
    <PlayerLayer zIndex={50}>
      <GestureDetector gesture={motion.barGesture}>
        <Reanimated.View
          style={[styles.bar, { top, height }, style]}
          pointerEvents={isMini ? 'auto' : 'none'}
          testID="MiniPlayer_Bar"
        >
          <MiniBar />
        </Reanimated.View>
      </GestureDetector>
    </PlayerLayer>
  );
}

/** Comes and goes with the picture's way between its page and the bar, and along with the finger. */
export function useBarStyle({ morph, dragX }: PlayerMotion) {
  return useAnimatedStyle(() => ({
    opacity: morph.value * fadeOf(dragX.value),
    transform: [{ translateX: dragX.value }],
  }));
}

const styles = StyleSheet.create({ bar: { position: 'absolute', left: 0, right: 0 } });
