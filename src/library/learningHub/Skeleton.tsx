/*
 * Draws a grey block whose opacity swings between 0.3 and 0.7 for as long as it is mounted, in the
 * size and style the caller gives.
 */
import { useEffect } from 'react';
import type { DimensionValue, StyleProp, ViewStyle } from 'react-native';
import Reanimated, {
  cancelAnimation,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';

const PULSE_MS = 1_000;

interface Props {
  readonly height?: number;
  readonly width?: DimensionValue;
  readonly radius?: number;
  readonly style?: StyleProp<ViewStyle>;
  readonly testID?: string;
}

/** Holds the place of something that is on its way. */
export function Skeleton({ height = 20, width = '100%', radius = 0, style, testID }: Props) {
  const opacity = useSharedValue(0.3);
  useEffect(() => {
    // -1 repeats without end and true plays every second run backwards, so a full swing takes two
    // seconds without a jump.
    opacity.value = withRepeat(withTiming(0.7, { duration: PULSE_MS }), -1, true);
    return () => cancelAnimation(opacity);
  }, [opacity]);
  const pulse = useAnimatedStyle(() => ({ opacity: opacity.value }));
  return (
    <Reanimated.View
      style={[{ height, width, borderRadius: radius, backgroundColor: '#e5e7eb' }, style, pulse]}
      testID={testID}
    />
  );
}
