/*
 * Turns values into shares of a full circle and draws each share twice: as a coloured path, and as
 * an invisible button over its middle. Both call the same press function, which remembers the
 * slice here and tells the caller. A slice stands out if the caller marks it as focused or if it
 * was the last one pressed.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import { accessibleState } from './accessibleState';
import { placeOf, slicePath } from './slicePath';

export interface DonutSlice {
  /**
   * In any unit, since only its ratio to the sum counts.
   */
  readonly value: number;
  readonly color: string;
  readonly focused?: boolean;
  readonly label: string;
}

interface Props<T extends DonutSlice> {
  readonly slices: readonly T[];
  readonly radius: number;
  readonly innerRadius: number;
  /** How far a focused slice stands out. */
  readonly extraRadius: number;
  /** Between the slices and in the middle. */
  readonly ground: string;
  readonly borderWidth: number;
  readonly onPress: (slice: T, index: number) => void;
}

/** Parts of a whole as a ring. Each can be pressed, and the pressed one stands out. */
export function DonutChart<T extends DonutSlice>({
  slices,
  radius,
  innerRadius,
  extraRadius,
  ground,
  borderWidth,
  onPress,
}: Props<T>) {
  // Undefined until the first press; after that the last pressed slice stays marked.
  const [pressed, setPressed] = useState<number>();
  const total = slices.reduce((sum, { value }) => sum + value, 0);
  // Half the side of the square. It leaves room for a slice that stands out: 50 + 5 + 2 gives 57,
  // and a drawing 114 wide.
  const reach = radius + extraRadius + borderWidth;
  let end = 0;
  // Each slice begins where the one before it ended: values 1 and 3 give 0 to 0.25 and 0.25 to 1.
  const parts = slices.map((slice, index) => {
    const from = end;
    end += slice.value / total;
    const isFocused = Boolean(slice.focused) || index === pressed;
    const press = () => {
      setPressed(index);
      onPress(slice, index);
    };
    return { slice, from, to: end, isFocused, press };
  });
  // The viewBox puts the origin in the centre, from -57 to 57 in that example, so paths and circle
  // need no offset.
  return (
    <View style={{ width: 2 * reach, height: 2 * reach }}>
      <Svg aria-hidden width={2 * reach} height={2 * reach} viewBox={`${-reach} ${-reach} ${2 * reach} ${2 * reach}`}>
        {parts.map(({ slice, from, to, isFocused, press }) => (
          <Path
            key={from}
            d={slicePath(from, to, radius + (isFocused ? extraRadius : 0), innerRadius)}
            fill={slice.color}
            stroke={ground}
            strokeWidth={borderWidth}
            onPress={press as never}
          />
        ))}
        <Circle r={innerRadius} fill={ground} />
      </Svg>
      {parts.map(({ slice, from, to, isFocused, press }) => {
        // Halfway along the slice and halfway across the ring: 0 to 0.25 with radii 50 and 30
        // gives 0.125 at 40. The result counts from the centre, so reach is added to place the
        // button from the top left corner.
        const { x, y } = placeOf((from + to) / 2, (radius + innerRadius) / 2);
        return (
          // A drawing is no button to a screen reader or a keyboard: each slice has one in its middle.
          <Pressable
            key={from}
            accessibilityRole="button"
            accessibilityLabel={slice.label}
            {...accessibleState('button', { selected: isFocused })}
            onPress={press}
            style={[styles.button, { left: reach + x - BUTTON / 2, top: reach + y - BUTTON / 2 }]}
          />
        );
      })}
    </View>
  );
}

/**
 * Half of it is taken off both offsets, so that the button's centre, not its corner, lies on the
 * slice.
 */
const BUTTON = 44;

const styles = StyleSheet.create({ button: { position: 'absolute', width: BUTTON, height: BUTTON, borderRadius: 22 } });
