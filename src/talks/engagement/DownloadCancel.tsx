/*
 * Draws the cancel icon of a running download, with a ring that shows its progress. The ratio
 * becomes a percentage that glides to each new value, and each step of that animation is put into
 * state, from which the ring is drawn again.
 */
import { memo, useEffect, useRef, useState } from 'react';
import { Animated, type ColorValue, Easing } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import { ICON_HEIGHT_BIG_SCALED, ICON_WIDTH_BIG } from '@/ui/metrics';

interface Props {
  /** Of the cross. */
  readonly color?: ColorValue;
  /** Of the ring. */
  readonly altColor?: ColorValue;
  /** The part of the ring that is drawn, from 0 to 1. */
  readonly ratio?: number;
  readonly width?: number;
  readonly height?: number;
}

const STEP_MS = 150;
/**
 * The length of the ring: 2π times its radius of 12, about 75.4. It must change with the radius.
 * At 25 percent the dash is shifted by three quarters of it, about 56.5, which leaves a quarter of
 * the ring visible.
 */
const ROUND = 24 * Math.PI;

/** A cross in a ring that closes as the download goes on. */
export const DownloadCancel = memo(function DownloadCancel({
  color = '#ffffff',
  altColor = '#0000ff',
  ratio = 0,
  width = ICON_WIDTH_BIG,
  height = ICON_HEIGHT_BIG_SCALED,
}: Props) {
  const percent = useAnimatedPercent(ratio);
  return (
    <Svg aria-hidden width={width} height={height} viewBox="0 0 26 26" fill="none" strokeLinecap="round">
      <Path d="M9.8 9.8l6.4 6.4M16.2 9.8l-6.4 6.4" stroke={color} strokeWidth={1.75} />
      <Circle
        cx={13}
        cy={13}
        r={12}
        stroke={altColor}
        strokeWidth={2}
        strokeDasharray={`${ROUND} ${ROUND}`}
        strokeDashoffset={ROUND * (1 - percent / 100)}
        transform="rotate(-90 13 13)"
      />
    </Svg>
  );
});

function useAnimatedPercent(ratio: number): number {
  const [percent, setPercent] = useState(ratio * 100);
  const value = useRef(new Animated.Value(ratio * 100)).current;
  useEffect(() => {
    const listener = value.addListener((state) => setPercent(state.value));
    return () => value.removeListener(listener);
  }, [value]);
  useEffect(() => {
    const step = Animated.timing(value, {
      toValue: ratio * 100,
      duration: STEP_MS,
      easing: Easing.out(Easing.quad),
      useNativeDriver: false,
    });
    // A new ratio stops the running step first. The value stays where it had got to, so the next
    // step goes on from there without a jump.
    step.start();
    return () => step.stop();
  }, [value, ratio]);
  return percent;
}
