/*
 * Draws a pressable button whose look depends on its flags and on the theme of the route.
 * chooseLook turns both into a key of LOOKS, and the entry found there gives the styles of the
 * label and of the enabled or disabled box. Inside the box stands one of three things: a spinner,
 * a plain label, or a label with a badge beside it.
 */
import { StyleSheet, View } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { chooseLook, LOOKS, type Look, type LookFlags } from './buttonLooks';
import { colors } from './colors';
import { IconLoading } from './icons';
import { ICON_HEIGHT_SMALL } from './metrics';
import { Touchable, type TouchableProps } from './Touchable';
import { Typography, type TypographyProps } from './Typography';
import { useRouteAppTheme } from './theme';

/**
 * Children are left out because the button fills the Touchable itself; the words come in through
 * text.
 */
export interface ButtonProps extends Omit<TouchableProps, 'children'>, LookFlags {
  readonly text?: string;
  /** A spinner in place of the label. The button still takes presses: disable it to stop them. */
  readonly isLoading?: boolean;
  /**
   * Keeps the label on one line and shrinks its letters to make room for the badge;
   * maxFontSizeMultiplier is not applied then. While loading, the spinner replaces the badge too.
   */
  readonly hasNewFeatureBadge?: boolean;
  readonly textStyle?: TypographyProps['style'];
  /** How far the label grows with the system's text size, where the button is narrow. */
  readonly maxFontSizeMultiplier?: number;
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
  maxFontSizeMultiplier,
  testID = '',
  ...props
}: ButtonProps) {
  const isLight = useRouteAppTheme() === 'light';
  // The look flags are taken out of the props by name, so they are not handed on to Touchable with
  // the rest.
  const chosen: Look =
    LOOKS[chooseLook({ block, blue: isBlue, white, ghost: isGhost, ghostOnly, ghostWhite, link }, isLight)];
  // The caller's style comes last and so wins over the look's own.
  const label = [chosen.label, textStyle];
  // The remaining props are spread after the spinner's accessibilityLabel, so a label given by the
  // caller replaces it.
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
          <Typography type="body1" textAlign="center" maxFontSizeMultiplier={maxFontSizeMultiplier} style={label}>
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
