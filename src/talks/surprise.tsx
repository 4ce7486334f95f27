/** The way to a talk that nobody looked for: a button that always has the next one ready. */
import { useRoute } from '@react-navigation/native';
import { LinearGradient } from 'expo-linear-gradient';
import { memo, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { NavigationService } from '@/core/navigation/NavigationService';
import type { RouteParams } from '@/core/navigation/routes';
import { useDatabaseQuery } from '@/data/queries/useDatabaseQuery';
import { surpriseMeVideo as drawTalk } from '@/data/queries/videos';
import { useAppLocale, useTranslate } from '@/i18n/LocaleProvider';
import { Button } from '@/ui/Button';
import { colors } from '@/ui/colors';
import { BUTTON_BASE_HEIGHT, GUTTER_HORIZONTAL, GUTTER_VERTICAL } from '@/ui/metrics';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { useRouteAppTheme } from '@/ui/theme';

type ToggleState = 'on' | 'off';

/** Shared by all buttons: each of them opens the same next talk. */
const NEXT_TALK = ['surpriseMeVideo', 'next'] as const;

/** A talk drawn in advance, and the press that opens it and draws another. To be used on a screen. */
export function useSurpriseMeVideo(
  sourceContext = '',
  queryKey: readonly unknown[] = NEXT_TALK,
  toggleState?: ToggleState,
) {
  // Throws outside a screen, since useRoute needs a route around it.
  const params = useRoute().params as RouteParams | undefined;
  // Buttons with the same key share one drawn talk through the query cache. A caller that wants a
  // draw of its own passes another key.
  const { data, refetch: refetchSurpriseMe } = useDatabaseQuery(queryKey, drawTalk);
  const onPressSurpriseMe = () => {
    // Until a talk has been drawn, or when there is none to draw, a press does nothing.
    if (!data) return;
    // The caller's context comes before the page type of the route. A context of 'home' is sent as
    // 'home: [surprise-me]'.
    const context = sourceContext || (params?.contentDiscoveryPageType ?? '');
    NavigationService.navigateToSurpriseMe(data.id, {
      sourceContext: `${context}: [surprise-me]`,
      ...(toggleState && { toggleState }),
    });
    // Drawn after the navigation has been given its id, so the press opens the talk that was ready
    // and the new one waits for the next press.
    void refetchSurpriseMe();
  };
  return { surpriseMeVideo: data ?? undefined, onPressSurpriseMe, refetchSurpriseMe };
}

interface SurpriseMeButtonProps {
  readonly sourceContext?: string;
  readonly style?: StyleProp<ViewStyle>;
  /** Filled with a gradient instead of outlined. */
  readonly cottonCandy?: boolean;
  /**
   * Matters to the outlined button only; the gradient one ignores it.
   */
  readonly ghostOnly?: boolean;
  /**
   * Matters to the gradient button only, where it raises the minimum height to 80.
   */
  readonly isLarge?: boolean;
  /** In place of opening the talk. */
  readonly onPress?: () => void;
  readonly testID?: string;
  /**
   * Handed on with the navigation, so it has no effect where onPress replaces the opening of the
   * talk.
   */
  readonly toggleState?: ToggleState;
}

export function SurpriseMeButton({
  sourceContext,
  style,
  cottonCandy = false,
  ghostOnly,
  isLarge = false,
  onPress,
  testID = 'SurpriseMe_Button',
  toggleState,
}: SurpriseMeButtonProps) {
  const t = useTranslate();
  // Called even when onPress is given, because hooks have to run in the same order on every
  // render. Such a button therefore still has a talk drawn.
  const { onPressSurpriseMe } = useSurpriseMeVideo(sourceContext, NEXT_TALK, toggleState);
  const label = t('surpriseMe.button');
  // Both looks get the same press, label and test id from here, so they can't drift apart.
  const shared = { onPress: onPress ?? onPressSurpriseMe, accessibilityLabel: label, testID };
  if (!cottonCandy) return <Button {...shared} ghost block ghostOnly={ghostOnly} style={style} text={label} />;
  return (
    <Touchable {...shared} activeOpacity={PRESSED_OPACITY} style={[styles.button, isLarge && styles.large, style]}>
      <CottonCandy />
      <Typography type="subHeader1" weight="700" color={colors.white1} textAlign="center">
        {label}
      </Typography>
    </Touchable>
  );
}

const PRESSED_OPACITY = 0.8;
const GRADIENT = ['#802CA7', '#775DBF'] as const;
/**
 * Points to the lower right: 90 would run straight to the right and 180 straight down.
 */
const DEGREES = 130;

/** Fills its parent. */
function CottonCandy() {
  // The real size is known only after layout. Until then the line is worked out for a square, and
  // onLayout then corrects the angle for the true proportions.
  const [size, setSize] = useState({ width: 1, height: 1 });
  return (
    <LinearGradient
      colors={GRADIENT}
      {...gradientLine(DEGREES, size.width, size.height)}
      style={StyleSheet.absoluteFill}
      onLayout={({ nativeEvent: { layout } }) => setSize({ width: layout.width, height: layout.height })}
    />
  );
}

/** Both ends of a gradient at this angle, clockwise from upwards, so that it reaches the corners of the box. */
function gradientLine(degrees: number, width: number, height: number) {
  // A box of 200 by 80 at 130 degrees gives a direction of about (0.77, 0.64) and a half length of
  // (153.2 + 51.4) / 2 = 102.3. As fractions of the sides that is x = 0.39 and y = 0.82, so the
  // line runs from (0.11, -0.32) to (0.89, 1.32).
  const radians = (degrees * Math.PI) / 180;
  // The cosine is negated because y grows downwards on the screen: 0 degrees gives (0, -1), which
  // is up.
  const [right, down] = [Math.sin(radians), -Math.cos(radians)];
  // Half of the box's extent along that direction. With less, the corners would lie beyond the
  // ends of the line and show a flat colour.
  const half = (Math.abs(right) * width + Math.abs(down) * height) / 2;
  // LinearGradient takes its points as fractions of the box, hence the division by each side. A
  // side of 0 is divided by 1 instead, which keeps NaN out of the points.
  const [x, y] = [(right * half) / (width || 1), (down * half) / (height || 1)];
  // Both ends lie equally far from the centre at 0.5 and may fall outside 0 to 1.
  return { start: { x: 0.5 - x, y: 0.5 - y }, end: { x: 0.5 + x, y: 0.5 + y } };
}

/** The button as a part of home, set apart by two lines. */
export const SurpriseMeSection = memo(function SurpriseMeSection({
  toggleState,
}: {
  readonly toggleState?: ToggleState;
}) {
  // The heading is a fixed English text, so other languages get an empty space 24 high in its
  // place.
  const isEnglish = useAppLocale() === 'en';
  return (
    <View style={styles.section} testID="Home_SurpriseMeSection">
      <HorizontalRow style={styles.firstLine} />
      {isEnglish ? (
        <Typography type="h3" accessibilityRole="header" style={styles.heading}>
          Try something new.
        </Typography>
      ) : (
        <View style={styles.noHeading} />
      )}
      <SurpriseMeButton cottonCandy isLarge toggleState={toggleState} />
      <HorizontalRow style={styles.lastLine} />
    </View>
  );
});

/**
 * The passed style comes last, so a caller can add margins and also override the colour or the
 * height.
 */
export function HorizontalRow({ style }: { readonly style?: StyleProp<ViewStyle> }) {
  const backgroundColor = useRouteAppTheme() === 'light' ? colors.black1 : colors.white1;
  return <View style={[styles.line, { backgroundColor }, style]} />;
}

/**
 * The button has to clip its content: the gradient fills it as a child and would otherwise cover
 * the rounded corners.
 */
const styles = StyleSheet.create({
  button: {
    width: '100%',
    borderRadius: BUTTON_BASE_HEIGHT,
    minHeight: BUTTON_BASE_HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
  },
  large: { minHeight: 80 },
  section: { padding: GUTTER_HORIZONTAL, marginVertical: GUTTER_VERTICAL },
  firstLine: { marginBottom: 24 },
  heading: { marginBottom: 30 },
  noHeading: { height: 24 },
  lastLine: { marginTop: 48 },
  line: { height: 1, width: '100%' },
});
