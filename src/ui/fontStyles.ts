/*
 * Builds the app's type scale and registers the fonts when the module loads. One helper makes
 * styles whose letter spacing is computed from a percentage, another makes styles without spacing;
 * the light variants are then derived from the finished dark ones. Both sets are merged and
 * exported as plain objects and as a style sheet with the same names.
 */
import { StyleSheet, type TextStyle } from 'react-native';
import { registerFonts } from '@/platform/fonts';
import { colors } from './colors';

// Runs as a side effect of the import, so any module that uses these styles has triggered the
// registration first.
registerFonts();

/**
 * Spread first by the helpers below, so that their own weight can replace the 400.
 */
const baseStyle = { fontFamily: 'Inter', fontWeight: '400' } as const satisfies TextStyle;
const baseStyleLightMode = { color: colors.black1 } as const satisfies TextStyle;

/** Letter spacing in percent of the font size. */
export const LETTER_SPACING_PERCENT = {
  display1: -5.5,
  link1: -2,
  link2: -2,
  label1: 1,
  label2: 4,
  h1: -5,
  h2: -4,
  h3: -4,
  h4: -3,
  subHeader1: -2,
  subHeader2: -2,
  subHeader3: -1.5,
  caption: -0.35,
  body1: -1.5,
  body2: -1.5,
} as const;

/** Rounded to three decimals, halves away from zero. */
function letterSpacing(percent: number, fontSize: number): number {
  // The spacing in thousandths of a unit: -5.5 percent of 50 gives -2750, which is returned as
  // -2.75. The sign is set apart because Math.round takes negative halves upwards: -0.35 percent
  // of 15 is -52.5, which has to become -0.053 and not -0.052.
  const thousandths = (percent * fontSize * 1000) / 100;
  // The product of two decimals can fall just short of the half that it stands for.
  return (Math.sign(thousandths) * Math.round(Math.abs(thousandths) + 1e-9)) / 1000;
}

/**
 * The spacing is worked out for this one font size. Whoever overrides `fontSize` on the result
 * keeps the old spacing and has to compute it again.
 */
function spaced(
  name: keyof typeof LETTER_SPACING_PERCENT,
  fontSize: number,
  lineHeight?: number,
  fontWeight: TextStyle['fontWeight'] = '400',
): TextStyle {
  // The line height is left out rather than set to undefined, since an undefined key would still
  // overwrite an earlier value when the style is spread. `h1` is one style without it.
  return {
    ...baseStyle,
    fontWeight,
    fontSize,
    ...(lineHeight !== undefined && { lineHeight }),
    letterSpacing: letterSpacing(LETTER_SPACING_PERCENT[name], fontSize),
  };
}

/**
 * `more` comes last, so it can replace anything before it: `h5` gets weight 500 in place of the
 * base 400.
 */
function plain(fontSize: number, lineHeight: number | undefined, more: TextStyle = {}): TextStyle {
  return { ...baseStyle, fontSize, ...(lineHeight !== undefined && { lineHeight }), ...more };
}

/**
 * Size and line height alone, with no font family; `note` and `noteItalic` add the base style
 * themselves.
 */
const noteBase = { fontSize: 15, lineHeight: 16 } as const satisfies TextStyle;

/**
 * Styles made by `spaced` carry no colour, so the text using them must get one elsewhere. Many of
 * the `plain` ones do fix a gray or white, which the light variants below have to replace.
 */
const darkStyles = {
  display1: spaced('display1', 50, 50),
  link1: spaced('link1', 16, 21.6),
  link2: spaced('link2', 14, 18.9),
  label1: spaced('label1', 14, 18.9),
  label2: spaced('label2', 12, 18),
  h1: spaced('h1', 44),
  h2: spaced('h2', 30, 33),
  h3: spaced('h3', 24, 27.6),
  h4: spaced('h4', 20, 23),
  subHeader1: spaced('subHeader1', 18, 20.7),
  subHeader2: spaced('subHeader2', 16, 19.2),
  subHeader3: spaced('subHeader3', 14, 18.2, '600'),
  caption: spaced('caption', 12, 15),
  body1: spaced('body1', 16, 20.8),
  body2: spaced('body2', 14, 18.2),

  h5: plain(27, 33, { fontWeight: '500' }),
  h5grey: plain(27, 33, { fontWeight: '300', color: colors.gray1 }),
  h7: plain(19, 25),
  h7grey: plain(19, 25, { color: colors.gray1 }),
  h8: plain(13, 17, { fontWeight: '700', color: colors.gray1, textTransform: 'uppercase' }),
  h8regular: plain(13, 17, { fontWeight: '700', color: colors.gray1, textTransform: 'none' }),
  h8white: plain(13, 17, { color: colors.white1 }),
  h8whiteregular: plain(13, 17, { fontWeight: '700', color: colors.white1, textTransform: 'none' }),
  h9: plain(12, 20),
  h9greyish: plain(12, 20, { color: colors.gray1 }),
  body1style: plain(15, 19, { fontWeight: '500' }),
  body1bold: plain(15, 19, { fontWeight: '700' }),
  body2style: plain(17, 23, { fontWeight: '700' }),
  body3: plain(15, 21),
  body4: plain(14, 20, { color: colors.gray1 }),
  body4regular: plain(14, 20, { color: colors.white1 }),
  body4highlight: plain(14, 20, { fontWeight: '700', color: colors.white1 }),
  body6: plain(11, 13, { color: colors.white1 }),
  noteBase,
  note: { ...baseStyle, ...noteBase, color: colors.gray1 },
  noteItalic: { ...baseStyle, ...noteBase, color: colors.gray1, fontStyle: 'italic' },
  listening: plain(13, undefined),
  player1: plain(14, undefined, { fontWeight: '700' }),

  weightLight: { fontWeight: '300' },
  weightNormal: { fontWeight: '400' },
  weightMedium: { fontWeight: '500' },
  weightSemiBold: { fontWeight: '600' },
  weightBold: { fontWeight: '700' },
  weightBlack: { fontWeight: '900' },
} satisfies Record<string, TextStyle>;

/**
 * The black is spread last and replaces any colour of the style: the gray `body4` becomes black as
 * `body4light`.
 */
const inBlack = (style: TextStyle): TextStyle => ({ ...style, ...baseStyleLightMode });

/**
 * Not every dark style has a partner here: `h9`, `caption` and the links have none, so a name put
 * together with the suffix may not exist. `h7greylight` keeps its gray on purpose of contrast with
 * `h7light`, and `noteItalicLight` is spelled with a capital L. Changes to size or spacing belong
 * in the dark style, from which they carry over.
 */
const lightStyles = {
  h1light: inBlack(darkStyles.h1),
  h2light: inBlack(darkStyles.h2),
  h3light: inBlack(darkStyles.h3),
  h4light: inBlack(darkStyles.h4),
  h5light: inBlack(darkStyles.h5),
  h5greylight: inBlack(darkStyles.h5grey),
  h7light: inBlack(darkStyles.h7),
  h7greylight: darkStyles.h7grey,
  h8light: inBlack(darkStyles.h8),
  h8whitelight: inBlack(darkStyles.h8white),
  h8whiteregularlight: inBlack(darkStyles.h8whiteregular),
  h9greyishlight: inBlack(darkStyles.h9greyish),
  body1light: inBlack(darkStyles.body1),
  body2light: inBlack(darkStyles.body2),
  body3light: inBlack(darkStyles.body3),
  body4light: inBlack(darkStyles.body4),
  body4regularlight: inBlack(darkStyles.body4regular),
  body4highlightlight: inBlack(darkStyles.body4highlight),
  body6light: inBlack(darkStyles.body6),
  notelight: { ...darkStyles.note, color: colors.gray2 },
  noteItalicLight: { ...darkStyles.noteItalic, color: colors.gray2 },
  player1light: { ...darkStyles.player1, color: colors.black3 },
} satisfies Record<string, TextStyle>;

/**
 * On equal names the light style would silently win, so the two sets must keep their names apart.
 */
const styles = { ...darkStyles, ...lightStyles };

export type FontStyleName = keyof typeof styles;

/** The type scale. The light variant of a style carries the suffix `light`. */
export const fontStyles = { baseStyle, baseStyleLightMode, styles } as const;

/**
 * Typed by name, so that a lookup yields a general text style rather than the exact literal of one
 * entry.
 */
export const fontStylesheet = StyleSheet.create<Record<FontStyleName, TextStyle>>(styles);
