import { StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { colors } from './colors';
import { IconLoading } from './icons';
import {
  BUTTON_BASE_HEIGHT,
  BUTTON_MIN_WIDTH,
  GUTTER_HORIZONTAL_SMALL,
  ICON_HEIGHT_SMALL,
  isTabletDevice,
} from './metrics';
import { Touchable, type TouchableProps } from './Touchable';
import { Typography, type TypographyProps } from './Typography';
import { useRouteAppTheme } from './theme';

interface LookFlags {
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

export interface ButtonProps extends Omit<TouchableProps, 'children'>, LookFlags {
  readonly text?: string;
  /** A spinner in place of the label. The button still takes presses: disable it to stop them. */
  readonly isLoading?: boolean;
  readonly hasNewFeatureBadge?: boolean;
  readonly textStyle?: TypographyProps['style'];
}

const baseButton: ViewStyle = {
  borderRadius: 3,
  borderWidth: 0,
  flexGrow: 0,
  flexShrink: 0,
  minWidth: BUTTON_MIN_WIDTH,
  paddingHorizontal: GUTTER_HORIZONTAL_SMALL,
  minHeight: BUTTON_BASE_HEIGHT,
  paddingVertical: 10,
  alignSelf: 'flex-start',
  flexDirection: 'row',
  alignItems: 'center',
  justifyContent: 'center',
};
const baseBlock: ViewStyle = { alignSelf: 'center', ...(!isTabletDevice && { width: '100%' }) };
const baseDisabled: ViewStyle = { opacity: 0.21 };
const filled = (color: string): ViewStyle => ({ backgroundColor: color, borderColor: color });

const red: ViewStyle = { ...baseButton, ...filled(colors.red1) };
const blue: ViewStyle = { ...baseButton, ...filled(colors.blue1) };
const ghost: ViewStyle = {
  ...baseButton,
  backgroundColor: colors.transparent,
  borderWidth: 1,
  borderColor: colors.gray2,
  ...baseBlock,
};

interface Look {
  readonly enabled: ViewStyle;
  readonly disabled: ViewStyle;
  readonly label?: TextStyle;
}

function look(enabled: ViewStyle, labelColor: string | undefined, disabled: ViewStyle = baseDisabled): Look {
  return { enabled, disabled: { ...enabled, ...disabled }, label: labelColor ? { color: labelColor } : undefined };
}

const LOOKS = {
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

export function chooseLook(flags: LookFlags, isLight: boolean): keyof typeof LOOKS {
  const { block, white, ghost: isGhost, ghostOnly, ghostWhite, link } = flags;
  const isBlue = flags.blue || (isGhost && !ghostOnly && isLight);
  if (ghostWhite) return 'ghostWhite';
  if (ghostOnly || (isGhost && !isLight)) return 'ghost';
  if (link) return 'link';
  if (white && block) return 'whiteBlock';
  if (isBlue) return block ? 'blueBlock' : 'blue';
  return block ? 'redBlock' : 'red';
}

const doNothing = () => {};

export function Button({
  text = '',
  onPress = doNothing,
  enabled = true,
  isLoading = false,
  hasNewFeatureBadge = false,
  block,
  blue: isBlue,
  white,
  ghost: isGhost,
  ghostOnly,
  ghostWhite,
  link,
  style,
  textStyle,
  testID = '',
  ...props
}: ButtonProps) {
  const isLight = useRouteAppTheme() === 'light';
  const chosen: Look =
    LOOKS[chooseLook({ block, blue: isBlue, white, ghost: isGhost, ghostOnly, ghostWhite, link }, isLight)];
  const label = [chosen.label, textStyle];
  return (
    <Touchable
      // The spinner hides the label from the eye, not from a screen reader.
      accessibilityLabel={isLoading && text ? text : undefined}
      {...props}
      enabled={enabled}
      style={[enabled ? chosen.enabled : chosen.disabled, style]}
      onPress={onPress}
      testID={testID}
    >
      <View style={hasNewFeatureBadge ? styles.withBadge : styles.shrinking}>
        {isLoading && <IconLoading color={colors.white1} size={ICON_HEIGHT_SMALL} />}
        {!isLoading && !hasNewFeatureBadge && (
          <Typography type="body1" textAlign="center" style={label}>
            {text}
          </Typography>
        )}
        {!isLoading && hasNewFeatureBadge && (
          <>
            <Typography type="body1" numberOfLines={1} adjustsFontSizeToFit style={[styles.shrinking, label]}>
              {text}
            </Typography>
            <NewFeatureBadge />
          </>
        )}
      </View>
    </Touchable>
  );
}

function NewFeatureBadge() {
  const t = useTranslate();
  return (
    <View style={styles.badge}>
      <Typography type="body2" weight="semibold" color={colors.white1} textAlign="center">
        {t('common.new')}
      </Typography>
    </View>
  );
}

const styles = StyleSheet.create({
  withBadge: { flexDirection: 'row', alignItems: 'center', gap: 16, flexShrink: 1 },
  shrinking: { flexShrink: 1 },
  badge: {
    backgroundColor: colors.red1,
    minHeight: 21,
    maxWidth: 120,
    borderRadius: 4,
    paddingHorizontal: 8,
    paddingVertical: 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
