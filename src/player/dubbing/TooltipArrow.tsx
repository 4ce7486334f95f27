import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { vocariTooltipTokens } from './tokens';

const { arrowSize, bg } = vocariTooltipTokens;

/** Points up from the upper edge of a tooltip. */
export const TooltipArrow = ({ style, testID }: { readonly style: StyleProp<ViewStyle>; readonly testID: string }) => (
  <View style={[styles.arrow, style]} testID={testID} />
);

const styles = StyleSheet.create({
  arrow: {
    width: 0,
    borderLeftWidth: arrowSize,
    borderRightWidth: arrowSize,
    borderBottomWidth: arrowSize,
    borderLeftColor: 'transparent',
    borderRightColor: 'transparent',
    borderBottomColor: bg,
  },
});
