import { useCallback, useEffect, useRef, useState } from 'react';
import { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { type PillCircumstances, type PillPhase, resolvePillLook } from './pillLook';

const FULL_WINDOW_MS = 10_000;
const HIDE_WINDOW_MS = 60_000;
const PILL_FADE_MS = 200;

/** How the pill shows: whole for a while with each talk, then its wordmark, then nothing. */
export function useVocariPillLifecycle(circumstances: PillCircumstances) {
  const { enabled, playbackReady, userInteracted } = circumstances;
  const [phase, setPhase] = useState<PillPhase>('full');
  useEffect(() => {
    if (!enabled || !playbackReady || userInteracted) return;
    setPhase('full');
    const collapse = setTimeout(() => setPhase('collapsed'), FULL_WINDOW_MS);
    const hide = setTimeout(() => setPhase('hidden'), HIDE_WINDOW_MS);
    return () => {
      clearTimeout(collapse);
      clearTimeout(hide);
    };
  }, [enabled, playbackReady, userInteracted]);

  const [isExpandedByUser, setExpandedByUser] = useState(false);
  const shrinking = useRef<ReturnType<typeof setTimeout>>(undefined);
  const expand = useCallback(() => {
    clearTimeout(shrinking.current);
    setExpandedByUser(true);
    shrinking.current = setTimeout(() => setExpandedByUser(false), FULL_WINDOW_MS);
  }, []);
  useEffect(() => {
    if (!enabled) return;
    return () => {
      clearTimeout(shrinking.current);
      setExpandedByUser(false);
    };
  }, [enabled]);

  const look = resolvePillLook(circumstances, phase, isExpandedByUser);
  const { visible } = look;
  const opacity = useSharedValue(0);
  // Once it has faded nothing is left of it: neither a touch nor the focus would find it.
  const [isGone, setGone] = useState(!visible);
  if (visible && isGone) setGone(false);
  useEffect(() => {
    opacity.value = withTiming(visible ? 1 : 0, { duration: PILL_FADE_MS }, (isFinished) => {
      'worklet';
      if (isFinished && !visible) scheduleOnRN(setGone, true);
    });
  }, [visible, opacity]);
  const animatedStyle = useAnimatedStyle(() => ({ opacity: opacity.value }));
  return { ...look, isGone, expand, animatedStyle };
}
