/*
 * Draws a pill with a scrim behind it over the top of home, and animates both in and out. The
 * exported component keeps the layers mounted for the length of the exit after `visible` falls,
 * then removes them. The layers take their colours from the theme and their place from the header
 * band. Their motion comes from two tables of frames, which one effect turns into animations on
 * shared values whenever `visible` changes.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Reanimated, {
  type AnimatableValue,
  Easing,
  ReduceMotion,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';
import { useTranslate } from '@/i18n/LocaleProvider';
import { getCurrentLocale, isRtlCode } from '@/i18n/locale';
import { layoutDirection } from '@/platform/layoutDirection';
import { screen } from '@/platform/screen';
import { useObservable } from '@/platform/useObservable';
import { colors } from '@/ui/colors';
import { fillParent } from '@/ui/fillParent';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { useRouteAppTheme } from '@/ui/theme';
import { useHomeHeaderBand } from '../headerBand';
import {
  PILL_ENTER_DURATION_MS,
  PILL_EXIT_DURATION_MS,
  SCRIM_FADE_IN_DELAY_MS,
  SCRIM_FADE_IN_DURATION_MS,
  SCRIM_FADE_OUT_DURATION_MS,
} from './timing';

interface Props {
  readonly visible: boolean;
  readonly onPress: () => void;
  /** The status bar is away: the scrim begins at the very top. */
  readonly extendScrimToTop?: boolean;
}

/** Drops in over the top of home and says that pulling brings newer talks. */
export function PullToRefreshPill({ visible, ...props }: Props) {
  const [isDrawn, setDrawn] = useState(visible);
  useEffect(() => {
    if (visible) return setDrawn(true);
    // The layers must outlive `visible` for the exit to be seen. If it rises again in time, the
    // cleanup stops the timer and they stay mounted. A scrim fade longer than this would be cut
    // short.
    const timer = setTimeout(() => setDrawn(false), PILL_EXIT_DURATION_MS);
    return () => clearTimeout(timer);
  }, [visible]);
  return isDrawn ? <Layers {...props} visible={visible} /> : null;
}

function Layers({ visible, onPress, extendScrimToTop = false }: Props) {
  const t = useTranslate();
  const { start, width } = useHomeHeaderBand();
  // Whatever theme is not 'light' gets the dark scrim.
  const scrim = SCRIMS[useRouteAppTheme() === 'light' ? 'light' : 'dark'];
  const { pillStyle, scrimStyle } = useMotion(visible);
  const band = Math.max(0, width);
  // Without a status bar nothing stands above it, and its edge would cut through the wordmark.
  const { insets } = useObservable(screen);
  const isToTop = extendScrimToTop || insets.top === 0;
  // A row already follows the direction of the layout, so it is reversed only where the language
  // differs from that. Arabic in a left-to-right layout gives true !== false: the arrow moves to
  // the right of the text.
  const isTurned = isRtlCode(getCurrentLocale()) !== layoutDirection.isRtl();
  const label = t('home.pullToRefresh');
  // The minimum width is held to the band, as it would otherwise win over the maximum: a band of
  // 100 gives 100, not 132. Text may grow by band / 189, so twice at 378, and never has a limit
  // below 1. While leaving, the pill takes no more presses.
  return (
    <View style={styles.overlay} testID="PullToRefreshPillOverlay">
      <Reanimated.View style={[styles.scrim, isToTop && styles.scrimToTop, scrimStyle]} testID="PullToRefreshPillScrim">
        <LinearGradient {...scrim} style={styles.gradient} />
      </Reanimated.View>
      <View style={[styles.band, { start, width: band }]}>
        <Reanimated.View style={[pillStyle, !visible && styles.leaving]}>
          <Touchable
            onPress={onPress}
            accessibilityLabel={label}
            hitSlop={8}
            style={[
              styles.pill,
              { maxWidth: band, minWidth: Math.min(PILL_MIN_WIDTH, band) },
              isTurned && styles.turned,
            ]}
            testID="PullToRefreshPill"
          >
            <ArrowDown testID="PullToRefreshPillArrow" />
            <Typography
              type="label1"
              weight="semibold"
              color={colors.white1}
              numberOfLines={3}
              maxFontSizeMultiplier={Math.max(1, band / NARROWEST_BAND)}
              style={styles.text}
            >
              {label}
            </Typography>
          </Touchable>
        </Reanimated.View>
      </View>
    </View>
  );
}

/**
 * A pose to arrive at, not one to start from. Frames stand in rising order of `at`, and the last
 * has 1, so that the steps fill the whole duration.
 */
interface Frame {
  /** Share of the whole time. */
  readonly at: number;
  readonly opacity: number;
  /** Points below its resting place. */
  readonly y: number;
  readonly scale: number;
}

/**
 * The first frame takes no time and sets the starting pose. The pill then comes down unseen to
 * -40, appears on the way to 7, and swings through -3 and 2 to rest.
 */
const ENTER: readonly Frame[] = [
  { at: 0, opacity: 0, y: -140, scale: 0.9 },
  { at: 0.48, opacity: 0, y: -40, scale: 0.9 },
  { at: 0.6, opacity: 1, y: 7, scale: 1 },
  { at: 0.75, opacity: 1, y: -3, scale: 1 },
  { at: 0.88, opacity: 1, y: 2, scale: 1 },
  { at: 1, opacity: 1, y: 0, scale: 1 },
];
/** From wherever it is: a pill that is called off before anybody saw it goes unseen. */
const EXIT: readonly Frame[] = [
  { at: 0.29, opacity: 0, y: -40, scale: 0.9 },
  { at: 1, opacity: 0, y: -140, scale: 0.9 },
];
/**
 * Applied to each step by itself, not to the motion as a whole.
 */
const EASING = Easing.bezier(0.22, 1, 0.36, 1);
/** The pill is a message, not an ornament: it moves for everyone. */
const reduceMotion = ReduceMotion.Never;

/**
 * Each step lasts the difference between two shares. Over 1000 ms ENTER gives 0, 480, 120, 150,
 * 130 and 120 ms; EXIT gives 290 and 710. The three values use the same frames and so keep in
 * step.
 */
function play(frames: readonly Frame[], durationMs: number, value: 'opacity' | 'y' | 'scale'): AnimatableValue {
  const steps = frames.map((frame, index) => {
    const duration = (frame.at - (frames[index - 1]?.at ?? 0)) * durationMs;
    return withTiming(frame[value], { duration, easing: EASING, reduceMotion });
  });
  return withSequence(reduceMotion, ...steps);
}

function useMotion(visible: boolean) {
  // Opacity begins at 0, so the resting place in `y` and `scale` is not seen before the effect
  // starts the entrance.
  const opacity = useSharedValue(0);
  const y = useSharedValue(0);
  const scale = useSharedValue(1);
  const scrim = useSharedValue(0);
  useEffect(() => {
    // New animations replace running ones. An exit goes on from the present pose, while an
    // entrance starts over from its first frame.
    const [frames, duration] = visible ? [ENTER, PILL_ENTER_DURATION_MS] : [EXIT, PILL_EXIT_DURATION_MS];
    opacity.value = play(frames, duration, 'opacity') as number;
    y.value = play(frames, duration, 'y') as number;
    scale.value = play(frames, duration, 'scale') as number;
    scrim.value = visible
      ? withDelay(
          SCRIM_FADE_IN_DELAY_MS,
          withTiming(1, { duration: SCRIM_FADE_IN_DURATION_MS, reduceMotion }),
          reduceMotion,
        )
      : withTiming(0, { duration: SCRIM_FADE_OUT_DURATION_MS, reduceMotion });
  }, [visible, opacity, y, scale, scrim]);
  // The shift comes before the scale, so -140 means 140 full points even at scale 0.9.
  return {
    pillStyle: useAnimatedStyle(() => ({
      opacity: opacity.value,
      transform: [{ translateY: y.value }, { scale: scale.value }],
    })),
    scrimStyle: useAnimatedStyle(() => ({ opacity: scrim.value })),
  };
}

interface ArrowProps {
  readonly size?: number;
  readonly color?: string;
  readonly testID?: string;
}

/**
 * The path is drawn on a 20 by 20 field, so `size` scales the line too: at 40 it is 3.6 thick.
 */
export function ArrowDown({ size = 20, color = colors.white1, testID }: ArrowProps) {
  return (
    <Svg aria-hidden width={size} height={size} viewBox="0 0 20 20" fill="none" style={[styles.arrow]} testID={testID}>
      <Path
        d="M10 3.5V16.5M4.5 11L10 16.5L15.5 11"
        stroke={color}
        strokeWidth={1.8}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Svg>
  );
}

/**
 * Colours and locations go in pairs. The last colour is the same tint at no opacity, so the fade
 * does not pass through another hue.
 */
const SCRIMS = {
  dark: {
    colors: ['rgba(18, 18, 18, 0.95)', 'rgba(18, 18, 18, 0.95)', 'rgba(18, 18, 18, 0.7)', 'rgba(18, 18, 18, 0)'],
    locations: [0, 0.3, 0.82, 1],
  },
  light: {
    colors: [
      'rgba(255, 255, 255, 0.9)',
      'rgba(255, 255, 255, 0.9)',
      'rgba(255, 255, 255, 0.6)',
      'rgba(255, 255, 255, 0)',
    ],
    locations: [0, 0.3, 0.61, 1],
  },
} as const;
const SCRIM_HEIGHT = 136;
/**
 * The gradient keeps its 136 points and hangs from the scrim's bottom edge. Starting at 45 only
 * cuts off its upper part and leaves 91, so the fade stays in the same place either way.
 */
const SCRIM_TOP = 45;
const PILL_MIN_WIDTH = 132;
/** Just wide enough for two lines in each language. In a wider one the text may grow as much. */
const NARROWEST_BAND = 189;

/**
 * The overlay and the band let touches through to the page around the pill, and the scrim takes
 * none.
 */
const styles = StyleSheet.create({
  overlay: { ...fillParent, zIndex: 10, pointerEvents: 'box-none' },
  scrim: {
    position: 'absolute',
    top: SCRIM_TOP,
    height: SCRIM_HEIGHT - SCRIM_TOP,
    start: 0,
    end: 0,
    overflow: 'hidden',
    pointerEvents: 'none',
  },
  scrimToTop: { top: 0, height: SCRIM_HEIGHT },
  gradient: { position: 'absolute', bottom: 0, start: 0, end: 0, height: SCRIM_HEIGHT },
  band: { position: 'absolute', top: 76, alignItems: 'center', pointerEvents: 'box-none' },
  leaving: { pointerEvents: 'none' },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    minHeight: 36,
    paddingHorizontal: 16,
    borderRadius: 18,
    backgroundColor: colors.light.tertiary,
  },
  turned: { flexDirection: 'row-reverse' },
  arrow: { flexShrink: 0 },
  text: { flexShrink: 1 },
});
