/*
 * Draws a one-pixel-high line, inset by the page gutter, in a grey that follows the theme.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { colors } from '@/ui/colors';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { useAppTheme } from '@/ui/theme';

/** A fine line; `style` gives it room above and below. */
export function Hr({ style }: { readonly style?: StyleProp<ViewStyle> }) {
  // The caller's style comes after the box's own, so it can override the side margins too.
  const backgroundColor = colors.gray[useAppTheme() === 'light' ? 300 : 400];
  return (
    <View style={[styles.box, style]}>
      <View style={[styles.line, { backgroundColor }]} />
    </View>
  );
}

const styles = StyleSheet.create({
  box: { marginHorizontal: GUTTER_HORIZONTAL },
  line: { height: 1, width: '100%' },
});
