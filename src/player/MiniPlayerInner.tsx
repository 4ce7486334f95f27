import { memo, type ReactNode, useEffect, useRef, useState } from 'react';
import { Animated, StyleSheet, View, type ViewStyle } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Reanimated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { backButton } from '@/platform/backButton';
import { VocariFeatureTooltipCard } from '@/player/dubbing/VocariFeatureTooltipCard';
import { VocariLanguagePicker } from '@/player/dubbing/VocariLanguagePicker';
import { fillParent } from '@/ui/fillParent';
import { useScreenDimensions } from '@/ui/navigation/navDimensions';
import { useOfflineLift } from '@/ui/OfflineToaster';
import type { MorphFrames } from './controls/swipeGeometry';
import { useFullscreenExitSettle } from './fullscreenTransition';
import { MiniBar, MiniProgressLine } from './MiniBar';
import { PLAYER_MODE } from './playerMode';
import { PlaybackSpeedPicker } from './sheets/PlaybackSpeedPicker';
import { SubtitlePicker } from './sheets/SubtitlePicker';
import { usePlayerSwipeGesture } from './usePlayerSwipeGesture';
import { pick, useVideoSession } from './videoPlayerContext';

interface Props {
  /** The player itself; it fills whatever frame it gets. */
  readonly children: ReactNode;
}

const TURN_MS = 1_000; // at most, for a device to turn back from full screen

/** In full screen, and after it while the device turns back. One that had not turned shows its page at once. */
function useFillsScreen(isFull: boolean, width: number): boolean {
  const isSettling = useFullscreenExitSettle(isFull, TURN_MS);
  const widthBefore = useRef(width);
  useEffect(() => {
    if (!isSettling) widthBefore.current = width;
  }, [isSettling, width]);
  return isFull || (isSettling && width !== widthBefore.current);
}

const centreOf = (start: number, length: number) => start + length / 2;

/** Moves and shrinks the picture from its place in the page to its place in the bar, and along with the finger. */
function usePictureStyle(
  { inline, mini }: MorphFrames,
  morph: SharedValue<number>,
  dragX: SharedValue<number>,
  isFillingScreen: boolean,
) {
  const wayX = centreOf(mini.x, mini.width) - centreOf(inline.x, inline.width);
  const wayY = centreOf(mini.y, mini.height) - centreOf(inline.y, inline.height);
  const shrinkage = mini.width / inline.width - 1;
  return useAnimatedStyle(() => {
    const part = isFillingScreen ? 0 : morph.value;
    return {
      opacity: isFillingScreen ? 1 : fadeOf(dragX.value),
      transform: [
        { translateX: wayX * part + (isFillingScreen ? 0 : dragX.value) },
        { translateY: wayY * part },
        { scale: 1 + shrinkage * part },
      ],
    };
  }, [wayX, wayY, shrinkage, isFillingScreen]);
}

/** Pales with the way it was dragged aside, down to 0.6. */
function fadeOf(dragX: number): number {
  'worklet';
  return 1 - Math.min(Math.abs(dragX) / 400, 0.4);
}

/** The layer above all screens in which the one video player moves between its page, the bar and full screen. */
export default memo(function MiniPlayerInner({ children }: Props) {
  const isOpen = useVideoSession(({ source }) => Boolean(source));
  return isOpen ? <PlayerLayer>{children}</PlayerLayer> : null;
});

function PlayerLayer({ children }: Props) {
  const { playerMode, isOnAuthScreen, setPlayerMode } = useVideoSession(
    pick('playerMode', 'isOnAuthScreen', 'setPlayerMode'),
  );
  const window = useScreenDimensions();
  const lift = useOfflineLift();
  // Less than the window while the notice of a lost connection lifts the app.
  const [height, setHeight] = useState<number>();
  const { pictureGesture, barGesture, morph, dragX, frames } = usePlayerSwipeGesture({
    width: window.width,
    height: height ?? window.height,
  });
  const isFull = playerMode === PLAYER_MODE.FULL;
  const isMini = playerMode === PLAYER_MODE.MINI;
  const isFillingScreen = useFillsScreen(isFull, window.width);

  useEffect(() => {
    if (!isFull) return;
    return backButton.subscribe(() => {
      setPlayerMode(PLAYER_MODE.NORMAL);
      return true;
    });
  }, [isFull, setPlayerMode]);

  const { inline, mini } = frames;
  const pictureStyle = usePictureStyle(frames, morph, dragX, isFillingScreen);
  const barStyle = useAnimatedStyle(() => ({
    opacity: morph.value * fadeOf(dragX.value),
    transform: [{ translateX: dragX.value }],
  }));
  const place = { left: inline.x, top: inline.y, width: inline.width, height: inline.height };

  return (
    <>
      <Animated.View
        style={[fillParent, { zIndex: isFull ? 2000 : isOnAuthScreen ? -1 : 50, bottom: isFull ? 0 : lift }]}
        pointerEvents={isFull ? 'auto' : 'box-none'}
        onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
        testID="MiniPlayer"
      >
        {!isFull && (
          <GestureDetector gesture={barGesture}>
            <Reanimated.View
              style={[styles.bar, { top: mini.y, height: mini.height }, barStyle]}
              pointerEvents={isMini ? 'auto' : 'none'}
              testID="MiniPlayer_Bar"
            >
              <MiniBar />
            </Reanimated.View>
          </GestureDetector>
        )}
        <GestureDetector gesture={pictureGesture}>
          <Reanimated.View
            style={[styles.picture, isFillingScreen ? fillParent : place, pictureStyle]}
            testID="MiniPlayer_Video"
          >
            <View style={fillParent} pointerEvents={isMini ? 'box-only' : 'box-none'}>
              {children}
            </View>
          </Reanimated.View>
        </GestureDetector>
        {!isFull && (
          <>
            <Reanimated.View style={[styles.bar, { top: mini.y }, barStyle]} pointerEvents="none">
              <MiniProgressLine />
            </Reanimated.View>
            <VocariFeatureTooltipCard frame={inline} />
          </>
        )}
      </Animated.View>
      <PlaybackSpeedPicker />
      <SubtitlePicker />
      <VocariLanguagePicker />
    </>
  );
}

const styles = StyleSheet.create({
  bar: { position: 'absolute', left: 0, right: 0 },
  // A browser would scroll the page by the same finger.
  picture: { position: 'absolute', touchAction: 'none' } as ViewStyle,
});
