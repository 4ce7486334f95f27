import type { ComponentType } from 'react';
import { ActivityIndicator, type ColorValue, StyleSheet, View } from 'react-native';
import Svg, { G, Polyline } from 'react-native-svg';
import { useTranslate } from '@/i18n/LocaleProvider';
import { colors } from './colors';
import { ICON_SIZE, ICON_STROKE } from './metrics';
import { type AppTheme, useRouteAppTheme } from './theme';

export interface IconProps {
  readonly size?: number;
  readonly color?: ColorValue;
  readonly testID?: string;
}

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
  const routeTheme = useRouteAppTheme();
  const themeColor = (appTheme || routeTheme) === 'light' ? colorLight : colorDark;
  return <Icon {...(props as unknown as P)} color={color ?? themeColor} />;
}

const LARGE_SPINNER_FROM = 48;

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
  readonly degrees?: number;
}

/** The drawn line is equally thin at every size. */
function StrokeIcon({ lines, degrees = 0, size = ICON_SIZE, color = colors.white1, testID }: StrokeProps) {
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
const CHEVRON = ['16.083,22.167 6,12.083 16.083,2'];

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
