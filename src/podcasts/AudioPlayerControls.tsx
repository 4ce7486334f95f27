/*
 * Shows the podcast player over the app while the session has a source, and nothing otherwise. The
 * session's mode decides between bar and page, which share one moving layer: an animation sets the
 * layer's height on the screen, and a swipe drags the part inside it. The same swipe hands the
 * page two setters through which it reports seeking and scrolling. The back button turns the page
 * into the bar.
 */
import { useEffect } from 'react';
import { Animated, StyleSheet, type ViewStyle } from 'react-native';
import { backButton } from '@/platform/backButton';
import { useAudioSession } from '@/player/audioPlayerContext';
import { PLAYER_MODE } from '@/player/playerMode';
import { colors } from '@/ui/colors';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { useBehind } from '@/ui/navigation/Background';
import { useScreenDimensions } from '@/ui/navigation/navDimensions';
import { useTabletMetrics } from '@/ui/tablet';
import { useAppTheme } from '@/ui/theme';
import { AudioMiniBar } from './AudioMiniBar';
import { AudioPage } from './AudioPage';
import { useAudioMiniSwipe, useAudioPlayerAnimation } from './audioPageMotion';
import type { AudioPlayerControlsProps } from './audioPlayerControlsProps';

/** The podcast player as one sees it, above every screen: a page to listen on, or a bar above the tabs. */
export function AudioPlayerControls(props: AudioPlayerControlsProps) {
  // Reduced to a boolean, so a change from one source to another keeps the layer mounted, with its
  // animation and swipe.
  const hasSource = useAudioSession(({ source }) => Boolean(source));
  return hasSource ? <PlayerLayer {...props} /> : null;
}

function PlayerLayer(props: AudioPlayerControlsProps) {
  const { playerMode, isOnAuthScreen, isPickerOpen } = useAudioSession((session) => ({
    playerMode: session.playerMode,
    isOnAuthScreen: session.isOnAuthScreen,
    isPickerOpen: session.showPlaybackSpeedPicker,
  }));
  // Whatever mode isn't the mini one is drawn as the page.
  const isMini = playerMode === PLAYER_MODE.MINI;
  const { topAnim, distanceAnim } = useAudioPlayerAnimation(playerMode);
  const { panHandlers, dragStyle, pageDragStyle, setSeeking, setPageScrollAtTop } = useAudioMiniSwipe();
  // The layer has no bottom edge to stretch to, so the page needs its height in numbers.
  const { height } = useScreenDimensions();
  const { audioMiniPlayerHeight } = useTabletMetrics();
  const background = useAppTheme() === 'light' ? styles.light : styles.dark;
  // On the sign-in screen the player lies behind, so the back button is left to that screen.
  useBackMinimizes(!isMini && !isOnAuthScreen);

  return (
    <Animated.View
      {...useBehind(isOnAuthScreen || isPickerOpen)}
      style={[styles.layer, isOnAuthScreen && styles.behind, { transform: [{ translateY: topAnim }] }]}
      pointerEvents="box-none"
    >
      {isMini && (
        // The page sinks behind its bar and is gone when the bar has come to rest.
        <Animated.View
          style={[{ height }, background, styles.sinking, { opacity: distanceAnim }]}
          pointerEvents="none"
        />
      )}
      <Animated.View
        {...panHandlers}
        style={[
          styles.player,
          background,
          isMini ? [{ height: audioMiniPlayerHeight }, dragStyle] : [{ height }, styles.page, pageDragStyle],
        ]}
        testID={isMini ? 'AudioPlayerMini' : 'AudioPlayer'}
      >
        {isMini ? (
          <AudioMiniBar {...props} />
        ) : (
          <AudioPage {...props} setSeeking={setSeeking} setPageScrollAtTop={setPageScrollAtTop} />
        )}
      </Animated.View>
    </Animated.View>
  );
}

/** The page covers the screens: a press of the back button must not change them unseen. */
function useBackMinimizes(isPage: boolean): void {
  const { setPlayerMode, isPickerOpen } = useAudioSession((session) => ({
    setPlayerMode: session.setPlayerMode,
    isPickerOpen: session.showPlaybackSpeedPicker,
  }));
  useEffect(() => {
    // As a bar, the player doesn't listen for the button at all.
    if (!isPage) return;
    return backButton.subscribe(() => {
      // With the speed picker open the page stays as it is, but the press is still answered with
      // `true`.
      if (!isPickerOpen) setPlayerMode(PLAYER_MODE.MINI);
      return true;
    });
  }, [isPage, isPickerOpen, setPlayerMode]);
}

/**
 * A `zIndex` of 50 lifts the layer over the screens and -1 puts it beneath them. The sinking page
 * is placed absolutely, so it starts at the bar's top edge without pushing the bar down.
 */
const styles = StyleSheet.create({
  layer: { position: 'absolute', top: 0, left: 0, right: 0, zIndex: 50 },
  behind: { zIndex: -1 },
  sinking: { position: 'absolute', top: 0, left: 0, right: 0 },
  // A browser would scroll the page by the same finger.
  player: { touchAction: 'none', userSelect: 'none' } as ViewStyle,
  page: { justifyContent: 'space-between', paddingHorizontal: GUTTER_HORIZONTAL },
  light: { backgroundColor: colors.white1 },
  dark: { backgroundColor: colors.black1 },
});
