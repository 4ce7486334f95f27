/*
 * Draws a triangle from borders alone: the box has no width, so the coloured bottom border narrows
 * to a tip between two transparent side borders. It points up as drawn; 'above' flips it, and
 * 'over' makes it invisible while it keeps its room in the layout.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import type { Side } from '@/ui/placeWhole';
import { vocariTooltipTokens } from './tokens';

const { arrowSize, bg } = vocariTooltipTokens;

interface Props {
  /** Where the tooltip stands; from there it points at what is explained. */
  readonly side?: Side;
  readonly style: StyleProp<ViewStyle>;
  readonly testID: string;
}

export const TooltipArrow = ({ side = 'below', style, testID }: Props) => (
  <View style={[styles.arrow, side !== 'below' && styles[side], style]} testID={testID} />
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
  above: { transform: [{ scaleY: -1 }] },
  over: { opacity: 0 },
});
