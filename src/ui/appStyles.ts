/*
 * Holds style objects for inputs, screens, tabs and a few text tweaks, with dark and light
 * variants built by spreading one base and replacing its colours. They are exported twice under
 * the same keys: as plain objects, which other styles can spread or flatten, and as a registered
 * style sheet.
 */
import { StyleSheet, type TextStyle } from 'react-native';
import { colors } from './colors';
import { fontStyles } from './fontStyles';
import { INPUT_HEIGHT, select } from './metrics';

/**
 * Order matters: the entries after the spread win over the base font style, and the light variant
 * is this object with two colours replaced.
 */
const input = {
  ...fontStyles.baseStyle,
  padding: 0,
  paddingStart: 2,
  ...select<TextStyle>({ android: { paddingBottom: 2 } }),
  // Least heights, here and below: large text needs more.
  minHeight: INPUT_HEIGHT,
  fontSize: 17,
  textAlignVertical: 'center',
  fontWeight: '400',
  backgroundColor: colors.black3,
  color: colors.white1,
} satisfies TextStyle;

/**
 * Takes the height and the background out, because `paddedInputView` brings its own: a least
 * height of 50 and the box colour. The two underscored names exist only to leave those keys
 * behind.
 */
const { minHeight: _height, backgroundColor: _background, ...unboxedInput } = input;
const paddedInput = { ...unboxedInput, paddingStart: 17, width: '92%' } satisfies TextStyle;

const screen = { flex: 1 } as const;

/** Styles that more than one screen shares. */
export const appStyles = {
  input,
  inputLightMode: { ...input, backgroundColor: colors.white3, color: colors.black1 },
  paddedInputView: {
    backgroundColor: colors.black3,
    width: '100%',
    borderRadius: 3,
    minHeight: 50,
    flexDirection: 'row',
    alignItems: 'center',
  },
  paddedInput,
  paddedInputLightMode: { ...paddedInput, color: colors.black1 },
  screen,
  screenDarkMode: { ...screen, backgroundColor: colors.black1 },
  screenLightMode: { ...screen, backgroundColor: colors.white1 },
  backgroundDarkMode: { backgroundColor: colors.black1 },
  backgroundLightMode: { backgroundColor: colors.white1 },
  tabsDarkMode: { backgroundColor: colors.black3, borderColor: colors.black3 },
  tabsLightMode: { backgroundColor: colors.white2, borderColor: colors.white3 },
  contentCenter: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  weightBold: { fontWeight: '700' },
  textCenter: { textAlign: 'center' },
} as const satisfies Record<string, TextStyle>;

export const appStylesheet = StyleSheet.create(appStyles);
