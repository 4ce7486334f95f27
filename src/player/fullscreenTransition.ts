import { useEffect, useRef, useState } from 'react';
import { Easing, useAnimatedStyle, useSharedValue, withSequence, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { createTurns } from '@/core/turns';
import { screen } from '@/platform/screen';
import { systemBars } from '@/platform/systemBars';
import { isTabletDevice } from '@/ui/metrics';
import { PLAYER_MODE, type PlayerMode } from './playerMode';

export interface FullscreenTransition {
  readonly showFullscreenOverlay: boolean;
  readonly keepFullscreenWrapper: boolean;
  /** For an `Animated.View` of react-native-reanimated. */
  readonly fullscreenOverlayStyle: ReturnType<typeof useAnimatedStyle<{ opacity: number }>>;
}

/** The player is back in its frame before the device turns. */
const TURN_BACK_DELAY_MS = 120;
const FLASH_IN_MS = 50;
const FLASH_OUT_MS = 220;
const DARKEST = 0.28;

/** One for the device, not for each player: the next player calls off what the last one left to do. */
const turns = createTurns();

function afterDelay(work: () => void): void {
  const isCurrent = turns.take();
  setTimeout(() => isCurrent() && work(), TURN_BACK_DELAY_MS);
}

function goFullscreen(): void {
  systemBars.setStatusBar({ hidden: true, animated: true });
  void screen.orientation.lock('landscape-left');
  void systemBars.setNavigationBar({ hidden: true });
}

function turnBack(): void {
  void screen.orientation.lock('portrait');
  void systemBars.setNavigationBar({ hidden: false });
}

/** Bars, orientation and the dark flash as the player enters and leaves full screen. */
export function useFullscreenTransition(playerMode: PlayerMode): FullscreenTransition {
  const isFull = playerMode === PLAYER_MODE.FULL;
  const wasFull = useRef(false);
  const veil = useSharedValue(0);
  const [isFlashing, setFlashing] = useState(false);

  // biome-ignore lint/correctness/useExhaustiveDependencies: also between the two modes outside full screen
  useEffect(() => {
    turns.take();
    if (isFull) {
      goFullscreen();
    } else {
      systemBars.setStatusBar({ hidden: false, animated: true });
      if (wasFull.current) afterDelay(turnBack);
      else turnBack();
    }
    wasFull.current = isFull;
  }, [playerMode, isFull]);

  // A player that closes in full screen would leave the app lying on its side, without bars.
  useEffect(
    () => () =>
      afterDelay(() => {
        systemBars.setStatusBar({ hidden: false, animated: true });
        turnBack();
        // A tablet is held as one likes.
        if (isTabletDevice) void screen.orientation.lock('all');
      }),
    [],
  );

  useEffect(() => {
    setFlashing(isFull);
    if (!isFull) {
      veil.value = 0;
      return;
    }
    veil.value = withSequence(
      withTiming(1, { duration: FLASH_IN_MS, easing: Easing.out(Easing.quad) }),
      withTiming(0, { duration: FLASH_OUT_MS, easing: Easing.inOut(Easing.quad) }, (isFinished) => {
        if (isFinished) scheduleOnRN(setFlashing, false);
      }),
    );
  }, [isFull, veil]);

  const fullscreenOverlayStyle = useAnimatedStyle(() => ({ opacity: veil.value * DARKEST }));
  const isCovering = isFull || isFlashing;
  return { showFullscreenOverlay: isCovering, keepFullscreenWrapper: isCovering, fullscreenOverlayStyle };
}

/** True while `isActive`, and for a while after: until what follows has settled. */
export function useFullscreenExitSettle(isActive: boolean, settleMs: number): boolean {
  const [isSettling, setSettling] = useState(isActive);
  useEffect(() => {
    if (isActive) {
      setSettling(true);
      return;
    }
    const timer = setTimeout(() => setSettling(false), settleMs);
    return () => clearTimeout(timer);
  }, [isActive, settleMs]);
  return isActive || isSettling;
}
