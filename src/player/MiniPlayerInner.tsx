import { memo, type ReactNode, useEffect, useRef } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Reanimated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { backButton } from '@/platform/backButton';
import { VocariFeatureTooltipCard } from '@/player/dubbing/VocariFeatureTooltipCard';
import { VocariLanguagePicker } from '@/player/dubbing/VocariLanguagePicker';
import { appStyles } from '@/ui/appStyles';
import { fillParent } from '@/ui/fillParent';
import { useScreenDimensions } from '@/ui/navigation/navDimensions';
import { useAppTheme } from '@/ui/theme';
import { fadeOf, type MorphFrames } from './controls/swipeGeometry';
import { useFullscreenExitSettle } from './fullscreenTransition';
import { MiniProgressLine } from './MiniBar';
import { useBarStyle } from './MiniBarLayer';
import { PlayerLayer } from './PlayerLayer';
import { PLAYER_MODE } from './playerMode';
import { PlaybackSpeedPicker } from './sheets/PlaybackSpeedPicker';
import { SubtitlePicker } from './sheets/SubtitlePicker';
import type { PlayerMotion } from './usePlayerSwipeGesture';
import { closePickers } from './videoPickerStore';
import { pick, useVideoSession } from './videoPlayerContext';

interface Props {
  readonly motion: PlayerMotion;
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

/** The picture above all screens: in its page, on the way to the bar, and in full screen. */
export default memo(function MiniPlayerInner(props: Props) {
  // YouTube's player has no small form: in the bar it would only go on unseen.
  const isShown = useVideoSession(
    ({ source, videoData, playerMode }) =>
      Boolean(source) && !(videoData?.youtubeIdentifier && playerMode === PLAYER_MODE.MINI),
  );
  return isShown ? <Picture {...props} /> : null;
});

function Picture({ motion, children }: Props) {
  const { playerMode, setPlayerMode } = useVideoSession(pick('playerMode', 'setPlayerMode'));
  const { pictureGesture, morph, dragX, frames, onLayout } = motion;
  const isFull = playerMode === PLAYER_MODE.FULL;
  const isMini = playerMode === PLAYER_MODE.MINI;
  const isFillingScreen = useFillsScreen(isFull, useScreenDimensions().width);

  useEffect(() => {
    if (!isFull) return;
    return backButton.subscribe(() => {
      setPlayerMode(PLAYER_MODE.NORMAL);
      return true;
    });
  }, [isFull, setPlayerMode]);

  // A link from outside sends the player into its bar. An open list of its subtitles would hide the page of the link.
  useEffect(() => {
    if (isMini) closePickers();
  }, [isMini]);

  const { inline, mini } = frames;
  const pictureStyle = usePictureStyle(frames, morph, dragX, isFillingScreen);
  const lineStyle = useBarStyle(motion);
  const place = { left: inline.x, top: inline.y, width: inline.width, height: inline.height };

  return (
    <>
      <PlayerLayer zIndex={isFull ? 2000 : 51} isFull={isFull} onLayout={onLayout} testID="MiniPlayer">
        {!isFull && inline.x > 0 && <Sides motion={motion} isTouchable={!isMini} />}
        <GestureDetector gesture={pictureGesture}>
          <Reanimated.View
            style={[styles.picture, isFillingScreen ? fillParent : place, pictureStyle]}
            testID="MiniPlayer_Video"
          >
            <View
              style={fillParent}
              pointerEvents={isMini ? 'box-only' : 'box-none'}
              aria-hidden={isMini}
              importantForAccessibility={isMini ? 'no-hide-descendants' : 'auto'}
            >
              {children}
            </View>
          </Reanimated.View>
        </GestureDetector>
        {!isFull && (
          <>
            <Reanimated.View style={[styles.line, { top: mini.y }, lineStyle]} pointerEvents="none">
              <MiniProgressLine />
            </Reanimated.View>
            <VocariFeatureTooltipCard frame={inline} tabsTop={mini.y + mini.height} />
          </>
        )}
      </PlayerLayer>
      <PlaybackSpeedPicker />
      <SubtitlePicker />
      <VocariLanguagePicker />
    </>
  );
}

/** Beside a picture that is narrower than the window: its page scrolls below it, and must not be seen to. */
function Sides({ motion, isTouchable }: { readonly motion: PlayerMotion; readonly isTouchable: boolean }) {
  const { morph, frames } = motion;
  const { x: width, y: top, height } = frames.inline;
  const background = useAppTheme() === 'light' ? appStyles.backgroundLightMode : appStyles.backgroundDarkMode;
  const fading = useAnimatedStyle(() => ({ opacity: 1 - morph.value }));
  const style = [styles.side, background, { top, width, height }, fading];
  const pointerEvents = isTouchable ? 'auto' : 'none';
  return (
    <>
      <Reanimated.View style={[style, { left: 0 }]} pointerEvents={pointerEvents} />
      <Reanimated.View style={[style, { right: 0 }]} pointerEvents={pointerEvents} />
    </>
  );
}

const styles = StyleSheet.create({
  line: { position: 'absolute', left: 0, right: 0 },
  side: { position: 'absolute' },
  // A browser would scroll the page by the same finger.
  picture: { position: 'absolute', touchAction: 'none' } as ViewStyle,
});
