/*
 * Draws a faint ring with a coloured arc on it and turns the whole drawing without end. The arc is
 * a single dash of a circle's stroke, so the drawing stays fixed and only the rotation of the view
 * around it is animated.
 */
import { useEffect, useId } from 'react';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Circle, LinearGradient, Stop } from 'react-native-svg';

const RED = '#E62B1E';

interface Props {
  readonly size?: number;
  readonly strokeWidth?: number;
  /** Milliseconds a turn. */
  readonly speed?: number;
  readonly colorStart?: string;
  readonly colorEnd?: string;
  readonly backgroundColor?: string;
  /** In degrees. */
  readonly arcLength?: number;
}

export function SpinnerArc({
  size = 60,
  strokeWidth = 4,
  speed = 1000,
  colorStart = RED,
  colorEnd = RED,
  backgroundColor = 'rgba(255, 255, 255, 0.15)',
  arcLength = 90,
}: Props) {
  const turn = useSharedValue(0);
  useEffect(() => {
    // A repeat starts over from the value it began with. Were `speed` to change at 120 degrees,
    // each turn would otherwise run from 120 to 360 and jump.
    turn.value = 0;
    turn.value = withRepeat(withTiming(360, { duration: speed, easing: Easing.linear }), -1);
    return () => cancelAnimation(turn);
  }, [turn, speed]);
  const turning = useAnimatedStyle(() => ({ transform: [{ rotate: `${turn.value}deg` }] }), [turn]);

  // Each spinner needs its own id, as `url(#…)` looks the gradient up by name.
  const gradient = useId();
  // A stroke lies half outside its radius: size 60 and width 4 give 28, and 28 + 2 just reaches
  // the edge.
  const radius = (size - strokeWidth) / 2;
  // The circumference, about 175.9 for radius 28. An arc of 90 degrees is then a dash of about 44,
  // and the gap of a full round keeps a second dash from appearing.
  const round = 2 * Math.PI * radius;
  const ring = { cx: size / 2, cy: size / 2, r: radius, strokeWidth, fill: 'none' };
  return (
    <Animated.View style={[{ width: size, height: size }, turning]}>
      <Svg aria-hidden width={size} height={size}>
        <LinearGradient id={gradient} x1="0%" y1="0%" x2="100%" y2="100%">
          <Stop offset="0%" stopColor={colorStart} />
          <Stop offset="100%" stopColor={colorEnd} />
        </LinearGradient>
        <Circle {...ring} stroke={backgroundColor} />
        <Circle
          {...ring}
          stroke={`url(#${gradient})`}
          strokeLinecap="round"
          strokeDasharray={`${(arcLength / 360) * round} ${round}`}
        />
      </Svg>
    </Animated.View>
  );
}
