/*
 * Draws a header row: the logo or its name as text, then an optional title, then whatever children
 * the caller adds. The drawing can also be used alone and scales from its height.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { G, Path } from 'react-native-svg';
import { colors } from './colors';
import { Typography } from './Typography';

interface LogoProps {
  /** White instead of red. */
  readonly alt?: boolean;
  /**
   * Height of the drawing. Left undefined, also when the row passes it on, it becomes HEIGHT.
   */
  readonly size?: number;
}

const WIDTH = 74;
const HEIGHT = 25;
const WORDMARK =
  'M0 0h8l4 14 4-14h8l-8 25H8zM25 0h8.3l4.2 8.2L41.7 0H50l-9 15.6V25h-7v-9.4zM52.5 0h7v9.6L66.2 0H74l-8.6 11.9L74 25h-8.3l-6.2-9.8V25h-7z';

/**
 * The width follows from the 74 to 25 proportion of the view box: a size of 50 gives a width of
 * 148.
 */
export function VykLogo({ alt = false, size = HEIGHT }: LogoProps) {
  return (
    <Svg
      accessibilityRole="image"
      accessibilityLabel="VYK"
      height={size}
      width={(size * WIDTH) / HEIGHT}
      viewBox={`0 0 ${WIDTH} ${HEIGHT}`}
    >
      <G>
        <Path clipRule="evenodd" fillRule="evenodd" d={WORDMARK} fill={alt ? colors.white1 : colors.red1} />
      </G>
    </Svg>
  );
}

interface Props extends LogoProps {
  readonly title?: string;
  /** The name as text in place of the drawing. */
  readonly asText?: boolean;
  readonly children?: ReactNode;
}

/** The row at the top of a tab. */
export function VykHeaderLogo({ title, alt, size, asText = false, children }: Props) {
  // The space before the title parts it from the name or from the drawing: "VYK Talks" as text, "
  // Talks" beside the logo. With neither name nor title this is an empty string.
  const text = `${asText ? 'VYK' : ''}${title ? ` ${title}` : ''}`;
  return (
    <View style={styles.row}>
      {!asText && <VykLogo alt={alt} size={size} />}
      <Typography type="h3" weight="semibold" hideIfEmpty>
        {text}
      </Typography>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ row: { flexDirection: 'row', alignItems: 'center' } });
