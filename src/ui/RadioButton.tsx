/*
 * Draws one radio choice as a pressable row: a ring, a dot inside it while selected, and the label
 * beside it. It keeps no state: a press hands the event to onChange, and the dot appears or goes
 * when the parent passes a new isSelected, so it is the parent that keeps a group down to one
 * choice.
 */
import { useMemo } from 'react';
import { type GestureResponderEvent, Pressable, StyleSheet, View } from 'react-native';
import { accessibleState } from './accessibleState';
import { colors } from './colors';
import { ICON_SIZE } from './metrics';
import { Typography } from './Typography';

interface Props {
  readonly isSelected: boolean;
  readonly label: string;
  readonly customColor?: string;
  readonly onChange: (event: GestureResponderEvent) => void;
  readonly testID?: string;
}

export function RadioButton({ isSelected, label, customColor, onChange, testID }: Props) {
  // An empty customColor falls back to red as a missing one does. Both style objects stay the same
  // between renders until customColor changes.
  const [ringColor, dotColor] = useMemo(() => {
    const color = customColor || colors.red2;
    return [{ borderColor: color }, { backgroundColor: color }];
  }, [customColor]);
  return (
    <Pressable
      accessible
      accessibilityRole="radio"
      accessibilityLabel={label}
      {...accessibleState('radio', { checked: isSelected })}
      onPress={onChange}
      style={styles.row}
      testID={testID}
    >
      <View style={[styles.ring, ringColor]}>{isSelected && <View style={[styles.dot, dotColor]} />}</View>
      <Typography type="body3" style={styles.label}>
        {label}
      </Typography>
    </Pressable>
  );
}

/**
 * Each radius is half its box, 9 of 18 for the ring, which makes the shapes round.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', marginVertical: 4 },
  ring: {
    width: 18,
    height: 18,
    borderRadius: 9,
    borderWidth: 1,
    backgroundColor: colors.transparent,
    marginEnd: 6,
    alignItems: 'center',
    justifyContent: 'center',
  },
  dot: { width: ICON_SIZE / 2, height: ICON_SIZE / 2, borderRadius: ICON_SIZE / 4 },
  label: { flexShrink: 1 },
});
