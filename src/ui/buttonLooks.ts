/*
 * Defines the appearances a button can have and picks one from its flags and the screen's theme.
 * The styles are built by spreading at load time, each look on top of a shared base, so a later
 * spread wins. `chooseLook` returns a key of `LOOKS`; the look behind it holds complete container
 * styles for both states and the label's colour.
 */
import type { TextStyle, ViewStyle } from 'react-native';
import { colors } from './colors';
import { BUTTON_BASE_HEIGHT, BUTTON_MIN_WIDTH, GUTTER_HORIZONTAL_SMALL, isTabletDevice } from './metrics';

export interface LookFlags {
  /** Centred, and as wide as its parent on a phone. */
  readonly block?: boolean;
  readonly blue?: boolean;
  /** Only together with `block`. */
  readonly white?: boolean;
  /** Outlined on a dark screen, blue on a light one. */
  readonly ghost?: boolean;
  /** Outlined on every screen. */
  readonly ghostOnly?: boolean;
  /** Outlined in white, with a white label. */
  readonly ghostWhite?: boolean;
  readonly link?: boolean;
}

const baseButton: ViewStyle = {
  borderRadius: 3,
  borderWidth: 0,
  flexGrow: 0,
  flexShrink: 0,
  minWidth: BUTTON_MIN_WIDTH,
  maxWidth: '100%',
  paddingHorizontal: GUTTER_HORIZONTAL_SMALL,
  minHeight: BUTTON_BASE_HEIGHT,
  paddingVertical: 10,
  alignSelf: 'flex-start',
  flexDirection: 'row',
  alignItems: 'center',
  justifyContent: 'center',
};
/**
 * On a tablet the block is only centred and keeps its own width; elsewhere it also fills its
 * parent.
 */
const baseBlock: ViewStyle = { alignSelf: 'center', ...(!isTabletDevice && { width: '100%' }) };
const baseDisabled: ViewStyle = { opacity: 0.21 };
const filled = (color: string): ViewStyle => ({ backgroundColor: color, borderColor: color });

const red: ViewStyle = { ...baseButton, ...filled(colors.red1) };
const blue: ViewStyle = { ...baseButton, ...filled(colors.blue1) };
/**
 * Contains the block layout already, so the looks derived from it, `ghostWhite` and `link`, are
 * centred too, whether or not `block` is set.
 */
const ghost: ViewStyle = {
  ...baseButton,
  backgroundColor: colors.transparent,
  borderWidth: 1,
  borderColor: colors.gray2,
  ...baseBlock,
};

/**
 * Both container styles are complete: use one or the other, not the two layered. Without a `label`
 * the look sets no text colour.
 */
export interface Look {
  readonly enabled: ViewStyle;
  readonly disabled: ViewStyle;
  readonly label?: TextStyle;
}

/**
 * Lays the disabled changes over the enabled style. By default that only lowers the opacity to
 * 0.21; `redBlock` instead turns gray at full opacity.
 */
function look(enabled: ViewStyle, labelColor: string | undefined, disabled: ViewStyle = baseDisabled): Look {
  return { enabled, disabled: { ...enabled, ...disabled }, label: labelColor ? { color: labelColor } : undefined };
}

export const LOOKS = {
  red: look(red, colors.white1),
  redBlock: look({ ...red, ...baseBlock }, colors.white1, { ...filled(colors.gray4), opacity: 1 }),
  whiteBlock: look({ ...baseButton, ...filled(colors.white1), ...baseBlock }, colors.blue1),
  // Without an opacity of its own it shows at that of the inert touchable.
  blue: look(blue, colors.white1, {}),
  blueBlock: look({ ...blue, ...baseBlock }, colors.white1),
  ghost: look(ghost, undefined),
  ghostWhite: look({ ...ghost, borderColor: colors.white1 }, colors.white1),
  link: look({ ...ghost, borderWidth: 0 }, colors.gray1),
} as const satisfies Record<string, Look>;

/**
 * The order of the checks is the precedence when several flags are set. For example, `ghost` with
 * `block` gives 'ghost' on a dark screen and 'blueBlock' on a light one.
 */
export function chooseLook(flags: LookFlags, isLight: boolean): keyof typeof LOOKS {
  const { block, white, ghost: isGhost, ghostOnly, ghostWhite, link } = flags;
  const isBlue = flags.blue || (isGhost && !ghostOnly && isLight);
  if (ghostWhite) return 'ghostWhite';
  if (ghostOnly || (isGhost && !isLight)) return 'ghost';
  if (link) return 'link';
  // `white` without `block` falls through to blue or red.
  if (white && block) return 'whiteBlock';
  if (isBlue) return block ? 'blueBlock' : 'blue';
  return block ? 'redBlock' : 'red';
}
