import { useCallback, useEffect, useRef, useState } from 'react';
import { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

const AUTO_HIDE_MS = 3_500;
const FADE_MS = 200;
const FADE_IN_PAUSED_MS = 150;

/**
 * When the controls stand over the picture: for a while after a tap, and for as long as the talk is paused. They count
 * as visible until they have faded out, and a fade that another one takes over changes nothing.
 */
export function useControlsVisibility(isPaused: boolean) {
  const [areVisible, setVisible] = useState(false);
  const [hasInteracted, setInteracted] = useState(false);
  const opacity = useSharedValue(0);
  const timer = useRef<ReturnType<typeof setTimeout> | undefined>(undefined);

  const hide = useCallback(() => {
    clearTimeout(timer.current);
    opacity.value = withTiming(0, { duration: FADE_MS }, (isFinished) => {
      if (isFinished) scheduleOnRN(setVisible, false);
    });
  }, [opacity]);

  const show = useCallback(() => {
    setInteracted(true);
    setVisible(true);
    opacity.value = withTiming(1, { duration: FADE_MS });
  }, [opacity]);

  useEffect(() => {
    if (isPaused) {
      setVisible(true);
      opacity.value = withTiming(1, { duration: FADE_IN_PAUSED_MS });
    } else if (areVisible) {
      timer.current = setTimeout(hide, AUTO_HIDE_MS);
    }
    return () => clearTimeout(timer.current);
  }, [isPaused, areVisible, opacity, hide]);

  const style = useAnimatedStyle(() => ({ opacity: opacity.value }));
  return { areVisible, hasInteracted, style, show, hide };
}
