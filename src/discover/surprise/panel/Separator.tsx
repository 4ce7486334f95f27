import { memo } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { colors } from '@/ui/colors';

/** Between two facts in one line. */
export const Separator = ({ variant = 'line' }: { readonly variant?: 'line' | 'dot' }) => (
  <View style={variant === 'dot' ? styles.dot : styles.line} />
);

/** Empty room; its properties are its style. */
export const Spacer = memo(function Spacer(style: ViewStyle) {
  return <View style={style} />;
});

const styles = StyleSheet.create({
  line: { width: 1, height: 12, marginHorizontal: 12, marginTop: 2, backgroundColor: colors.gray2 },
  dot: { width: 2, height: 2, borderRadius: 1, backgroundColor: colors.gray2 },
});
