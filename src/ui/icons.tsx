/*
 * Draws the app's icons as SVG strokes, plus a spinner, and picks their colours by theme. The line
 * icons hand their points to one shared drawing component, which scales and turns them. The plain
 * variants take a colour from the caller, while the themed ones pass through a wrapper that works
 * out the colour first. The gear stands apart: it chooses its own colour and draws its own shapes.
 */
import type { ComponentProps, ComponentType } from 'react';
import { ActivityIndicator, type ColorValue, StyleSheet, View } from 'react-native';
import Svg, { Circle, G, Path, Polyline } from 'react-native-svg';
import { useTranslate } from '@/i18n/LocaleProvider';
import { colors } from './colors';
import { ICON_SIZE, ICON_STROKE } from './metrics';
import { type AppTheme, useAppTheme, useRouteAppTheme } from './theme';

export interface IconProps {
  readonly size?: number;
  readonly color?: ColorValue;
  readonly testID?: string;
}

/**
 * Drops the icon's own `color` and declares it again as optional, so that a themed icon can be
 * used without one.
 */
type ThemedProps<P> = Omit<P, 'color'> & {
  /** Takes the place of the theme's colour. */
  readonly color?: ColorValue;
  readonly colorLight?: ColorValue;
  readonly colorDark?: ColorValue;
  /** Takes the place of the screen's theme. */
  readonly appTheme?: AppTheme;
};

/** Draws `Icon` in the colour of the theme. */
export function IconThemed<P extends { readonly color?: ColorValue }>({
  Icon,
  color,
  colorLight = colors.black1,
  colorDark = colors.white1,
  appTheme,
  ...props
}: ThemedProps<P> & { readonly Icon: ComponentType<P> }) {
  // Read even when `appTheme` is given, since a hook must run on each drawing.
  const routeTheme = useRouteAppTheme();
  // Precedence runs from `color` to `appTheme` to the route's theme: with `appTheme` set to light
  // on a dark screen, `colorLight` wins unless `color` is given.
  const themeColor = (appTheme || routeTheme) === 'light' ? colorLight : colorDark;
  // The cast is needed because TypeScript can't prove that the remaining props plus a colour make
  // up P again.
  return <Icon {...(props as unknown as P)} color={color ?? themeColor} />;
}

/**
 * The limit itself still counts as small: 48 gives the small spinner, 49 the large one.
 */
const LARGE_SPINNER_FROM = 48;

/**
 * The spinner has just two sizes here, so the box around it takes the exact size asked for and
 * keeps the layout the same as with any other icon of that size.
 */
export function IconLoading({ size = ICON_SIZE, color, testID }: IconProps) {
  const t = useTranslate();
  return (
    <View style={[styles.loading, { width: size, height: size }]}>
      <ActivityIndicator
        accessibilityLabel={t('a11y.contentLoading')}
        color={color}
        size={size > LARGE_SPINNER_FROM ? 'large' : 'small'}
        testID={testID}
      />
    </View>
  );
}

export function IconLoadingThemed(props: ThemedProps<IconProps>) {
  return <IconThemed Icon={IconLoading} {...props} />;
}

const CENTER = ICON_SIZE / 2;

interface StrokeProps extends IconProps {
  /** Points in a box of 24 by 24. */
  readonly lines: readonly string[];
  /**
   * Clockwise, around the middle of the box; negative values turn the other way.
   */
  readonly degrees?: number;
}

/** The drawn line is equally thin at every size. */
function StrokeIcon({ lines, degrees = 0, size = ICON_SIZE, color = colors.white1, testID }: StrokeProps) {
  // The view box scales the drawing by size / 24, so the stroke is divided by the same factor: at
  // size 48 it is 1.5 / 2 = 0.75 units, drawn twice as large, which makes 1.5 again. The points
  // serve as React keys, so no two lines of an icon may be equal. Screen readers skip the icon; a
  // button around it needs its own label.
  return (
    <Svg
      aria-hidden
      width={size}
      height={size}
      viewBox={`0 0 ${ICON_SIZE} ${ICON_SIZE}`}
      fill="none"
      stroke={color}
      strokeWidth={ICON_STROKE / (size / ICON_SIZE)}
      strokeLinecap="round"
      strokeLinejoin="round"
      testID={testID}
    >
      <G transform={`rotate(${degrees} ${CENTER} ${CENTER})`}>
        {lines.map((points) => (
          <Polyline key={points} points={points} />
        ))}
      </G>
    </Svg>
  );
}

const CLOSE = ['18,6 6,18', '6,6 18,18'];
const CHECK = ['20,6 9,17 4,12'];
/**
 * Points to the left. The other three directions are turns of this one shape: 90 degrees moves its
 * tip from the left to the top, 180 to the right.
 */
const CHEVRON = ['16.083,22.167 6,12.083 16.083,2'];

/**
 * `lines` comes after the spread, so a caller's props can't replace the shape.
 */
export const IconClose = (props: IconProps) => <StrokeIcon {...props} lines={CLOSE} />;
export const IconCheck = (props: IconProps) => <StrokeIcon {...props} lines={CHECK} />;
export const IconChevron = {
  Up: (props: IconProps) => <StrokeIcon {...props} lines={CHEVRON} degrees={90} />,
  Left: (props: IconProps) => <StrokeIcon {...props} lines={CHEVRON} />,
  Down: (props: IconProps) => <StrokeIcon {...props} lines={CHEVRON} degrees={-90} />,
  Right: (props: IconProps) => <StrokeIcon {...props} lines={CHEVRON} degrees={180} />,
};

type IconThemedProps = ThemedProps<IconProps>;

export const IconChevronThemed = {
  Up: (props: IconThemedProps) => <IconThemed Icon={IconChevron.Up} {...props} />,
  Left: (props: IconThemedProps) => <IconThemed Icon={IconChevron.Left} {...props} />,
  Down: (props: IconThemedProps) => <IconThemed Icon={IconChevron.Down} {...props} />,
  Right: (props: IconThemedProps) => <IconThemed Icon={IconChevron.Right} {...props} />,
};

const styles = StyleSheet.create({ loading: { justifyContent: 'center' } });

const GEAR =
  'M10.16 4.63L10.47 2.37A9.75 9.75 0 0 1 13.53 2.37L13.84 4.63A7.6 7.6 0 0 1 15.91 5.49L17.73 4.11A9.75 9.75 0 0 1 19.89 6.27L18.51 8.09A7.6 7.6 0 0 1 19.37 10.16L21.63 10.47A9.75 9.75 0 0 1 21.63 13.53L19.37 13.84A7.6 7.6 0 0 1 18.51 15.91L19.89 17.73A9.75 9.75 0 0 1 17.73 19.89L15.91 18.51A7.6 7.6 0 0 1 13.84 19.37L13.53 21.63A9.75 9.75 0 0 1 10.47 21.63L10.16 19.37A7.6 7.6 0 0 1 8.09 18.51L6.27 19.89A9.75 9.75 0 0 1 4.11 17.73L5.49 15.91A7.6 7.6 0 0 1 4.63 13.84L2.37 13.53A9.75 9.75 0 0 1 2.37 10.47L4.63 10.16A7.6 7.6 0 0 1 5.49 8.09L4.11 6.27A9.75 9.75 0 0 1 6.27 4.11L8.09 5.49A7.6 7.6 0 0 1 10.16 4.63Z';

/** Leads to the settings. */
export function GearIcon({ size = ICON_SIZE, ...props }: ComponentProps<typeof Svg> & { readonly size?: number }) {
  // Set on the shapes themselves, so a `stroke` passed to the gear reaches just the outer Svg and
  // doesn't recolour them. The width isn't divided by the scale as in the line icons: at size 48
  // this line is 3 thick.
  const stroke = {
    stroke: useAppTheme() === 'light' ? colors.black1 : colors.white1,
    strokeWidth: ICON_STROKE,
    strokeLinejoin: 'round',
  } as const;
  return (
    <Svg aria-hidden width={size} height={size} viewBox={`0 0 ${ICON_SIZE} ${ICON_SIZE}`} fill="none" {...props}>
      <Circle cx={12} cy={12} r={2.727} {...stroke} />
      <Path d={GEAR} {...stroke} />
    </Svg>
  );
}
