/*
 * Shows a spinner, by default with a translated loading text before it, either as a row in the
 * layout or over its parent. Two themes can be at work: the spinner's may be forced by the caller.
 */
import { ActivityIndicator, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { toAppUpperCase } from '@/i18n/upperCase';
import { colors } from '../colors';
import { fillParent } from '../fillParent';
import { Typography } from '../Typography';
import { type AppTheme, useRouteAppTheme } from '../theme';

interface Props {
  /** The spinner's theme in place of the screen's; the label keeps to the screen. */
  readonly appTheme?: AppTheme | '';
  /**
   * Drops the visible text only; the spinner keeps its spoken label.
   */
  readonly hideLabel?: boolean;
  /** Covers its parent instead of taking a row. */
  readonly floating?: boolean;
  /**
   * Applied last, so it can override the layout of either form.
   */
  readonly style?: StyleProp<ViewStyle>;
}

export function LoadingIndicator({ appTheme = '', hideLabel = false, floating = false, style }: Props) {
  const t = useTranslate();
  const routeTheme = useRouteAppTheme();
  // An empty string counts as no choice and falls back to the screen's theme, which is why this is
  // `||` and not `??`. With 'light' given on a dark screen the spinner is black.
  const isLight = (appTheme || routeTheme) === 'light';
  return (
    <View style={[floating ? styles.floating : styles.row, style]} testID="LoadingIndicator">
      {!hideLabel && (
        <Typography type="h8" style={styles.label}>
          {toAppUpperCase(t('videoList.loading'))}
        </Typography>
      )}
      <ActivityIndicator
        accessibilityLabel={t('a11y.contentLoading')}
        color={isLight ? colors.black1 : colors.white2}
      />
    </View>
  );
}

/**
 * The row takes up free space and may shrink, but not below a height of 60; the floating form
 * takes no space from its siblings.
 */
const styles = StyleSheet.create({
  floating: { ...fillParent, alignItems: 'center', justifyContent: 'center' },
  row: {
    flexDirection: 'row',
    flexGrow: 1,
    flexShrink: 1,
    minHeight: 60,
    alignItems: 'center',
    justifyContent: 'center',
  },
  label: { marginEnd: 4 },
});
