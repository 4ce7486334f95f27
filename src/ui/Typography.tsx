import { type ReactNode, type Ref, useMemo } from 'react';
import { StyleSheet, Text, type TextProps, type TextStyle } from 'react-native';
import { useLocaleVersion } from '@/i18n/LocaleProvider';
import { scaleText } from '@/platform/fonts';
import { layoutDirection } from '@/platform/layoutDirection';
import { colors } from './colors';
import { decodeHtmlEntities } from './decodeHtmlEntities';
import { type FontStyleName, fontStyles } from './fontStyles';
import { APP_WIDTH } from './metrics';
import { type AppTheme, useRouteAppTheme } from './theme';
import { useFontScale } from './useFontScale';

export { decodeHtmlEntities } from './decodeHtmlEntities';

/** Text follows the system's text size up to twice its own. */
export const MAX_FONT_SCALE = 2;
/** Headings grow no further than this, which the width of the phone allows for: their long words would be broken. */
const LARGEST_GROWN_SIZE = Math.min(40, Math.max(32, APP_WIDTH / 10.8));

const maxScaleOf = ({ fontSize = 0 }: TextStyle): number =>
  Math.min(MAX_FONT_SCALE, Math.max(1, LARGEST_GROWN_SIZE / fontSize));

const { styles } = fontStyles;

const WEIGHTS = {
  300: styles.weightLight,
  light: styles.weightLight,
  400: styles.weightNormal,
  regular: styles.weightNormal,
  normal: styles.weightNormal,
  500: styles.weightMedium,
  medium: styles.weightMedium,
  600: styles.weightSemiBold,
  semibold: styles.weightSemiBold,
  700: styles.weightBold,
  bold: styles.weightBold,
  900: styles.weightBlack,
  black: styles.weightBlack,
} as const satisfies Record<string, TextStyle>;

export type TypographyWeight = `${keyof typeof WEIGHTS}`;

interface Look {
  readonly type?: FontStyleName | '';
  readonly weight?: TypographyWeight;
  /** Takes the place of the theme's colour. */
  readonly color?: TextStyle['color'];
  /** Grey, as far as it can still be read: for what stands beside the main thing. */
  readonly quiet?: boolean;
  readonly textAlign?: TextStyle['textAlign'];
  readonly style?: TextProps['style'];
}

export interface TypographyProps extends Omit<TextProps, 'style'>, Look {
  /** Takes the place of the screen's theme. */
  readonly appTheme?: AppTheme;
  /** Draws nothing for an empty text. */
  readonly hideIfEmpty?: boolean;
  readonly children?: ReactNode;
  readonly ref?: Ref<Text>;
}

const COLORS = {
  dark: { plain: colors.white1, quiet: colors.gray1 },
  light: { plain: colors.black1, quiet: colors.light.tertiary },
} as const;

function typeStyle(type: string, theme: AppTheme): TextStyle | undefined {
  const named: Readonly<Record<string, TextStyle | undefined>> = styles;
  return named[type + theme] ?? named[type];
}

export function resolveTextStyle(look: Look, theme: AppTheme, isRtl: boolean): TextStyle {
  const { type, weight, color, quiet, textAlign, style } = look;
  return StyleSheet.flatten([
    type ? typeStyle(type, theme) : undefined,
    { writingDirection: isRtl ? 'rtl' : 'ltr' },
    weight && WEIGHTS[weight],
    { color: color ?? COLORS[theme === 'dark' ? 'dark' : 'light'][quiet ? 'quiet' : 'plain'] },
    textAlign && { textAlign },
    style,
    // Spacing tears joined letters apart.
    isRtl && { letterSpacing: 0 },
  ]);
}

/** Some translations have blanks around their line breaks, by which the next line would begin further in. */
const tidyLines = (content: ReactNode): ReactNode =>
  typeof content === 'string' && content.includes('\n') ? content.replace(/ *\n */g, '\n') : content;

/** Every text of the app. */
export function Typography({
  type = '',
  weight,
  color,
  quiet,
  textAlign,
  appTheme,
  hideIfEmpty,
  style,
  testID = 'Typography',
  children,
  maxFontSizeMultiplier,
  ...props
}: TypographyProps) {
  const routeTheme = useRouteAppTheme();
  const theme = appTheme || routeTheme;
  useLocaleVersion();
  const fontScale = useFontScale();
  const [textStyle, maxScale] = useMemo(() => {
    const look = resolveTextStyle({ type, weight, color, quiet, textAlign, style }, theme, layoutDirection.isRtl());
    const limit = Math.min(maxScaleOf(look), maxFontSizeMultiplier || MAX_FONT_SCALE);
    return [scaleText(look, Math.min(fontScale, limit)), limit];
  }, [type, weight, color, quiet, textAlign, style, theme, fontScale, maxFontSizeMultiplier]);
  if (hideIfEmpty && !children) return null;
  return (
    <Text
      {...props}
      // A run within another text grows as that one does.
      maxFontSizeMultiplier={maxFontSizeMultiplier === null ? null : maxScale}
      style={textStyle}
      testID={testID}
    >
      {tidyLines(decodeHtmlEntities(children))}
    </Text>
  );
}

/** A run of bold inside another text, whose family and size it takes. */
function TypographyBold(props: TypographyProps) {
  return <Typography {...props} type="weightBold" maxFontSizeMultiplier={null} />;
}

Typography.Bold = TypographyBold;

export default Typography;
