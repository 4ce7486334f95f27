/*
 * Draws a one-line label with a chevron as a single touchable, and passes presses and layout
 * events on to whoever placed it.
 */
import { type LayoutChangeEvent, StyleSheet } from 'react-native';
import { colors } from '@/ui/colors';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { Chevron } from '../surprise/panel/Chevron';

interface Props {
  readonly label?: string;
  readonly onPress: () => void;
  readonly onLayout?: (event: LayoutChangeEvent) => void;
  readonly testID?: string;
}

/**
 * Extends the touch area beyond the visible button and takes no room in the layout.
 */
const REACH = { top: 13, bottom: 13, left: 10, right: 10 };

/** Opens a list of filters. */
export const FilterButton = ({ label = '', onPress, onLayout, testID = '' }: Props) => (
  <Touchable
    onPress={onPress}
    onLayout={onLayout}
    accessibilityLabel={label}
    hitSlop={REACH}
    style={styles.button}
    testID={testID}
  >
    <Typography type="body1" quiet numberOfLines={1} style={styles.label}>
      {label}
    </Typography>
    <Chevron.Down width={10} color={colors.gray2} />
  </Touchable>
);

/**
 * Button and label may both shrink, so in a narrow row a long label is cut short on its one line
 * while the chevron keeps its place.
 */
const styles = StyleSheet.create({
  button: { flexDirection: 'row', alignItems: 'center', gap: 6, flexShrink: 1 },
  label: { flexShrink: 1 },
});
