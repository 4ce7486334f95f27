/*
 * Lays out options as pills, in one column or a wrapping grid, from which several can be chosen.
 * The caller holds the choice: a press computes a new list and hands it to onChange, and the pills
 * change once that list comes back as selected. In the grid, the cell width follows device,
 * orientation and text size.
 */
import { type DimensionValue, StyleSheet, View } from 'react-native';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { Pill, type PillProps } from '@/ui/Pill';
import { MAX_FONT_SCALE } from '@/ui/Typography';
import { useIsTablet } from '@/ui/tablet';
import { useFontScale } from '@/ui/useFontScale';

export interface SelectOption {
  readonly id: string;
  readonly value: string | undefined;
}

interface Props {
  readonly selected?: readonly string[];
  /** Gets the whole new choice, in the order in which it was made. */
  readonly onChange?: (selected: readonly string[]) => void;
  readonly options?: readonly SelectOption[];
  /** A grid instead of one column. */
  readonly multiColumn?: boolean;
  readonly orientation?: string;
  readonly appTheme?: PillProps<string>['appTheme'];
  readonly pillLabelStyle?: PillProps<string>['labelStyle'];
}

/** Up to this size of text the longest words have room in the usual columns. */
const LARGEST_USUAL_SCALE = 1.2;

function itemWidth(isTablet: boolean, isLandscape: boolean, fontScale: number): DimensionValue {
  const columns = isTablet ? (isLandscape ? 4 : 3) : 2;
  // Larger text costs columns. If the cap allows a scale of 1.3, a phone gets 2 / 1.3, rounded
  // down to 1 column of 100%, and a landscape tablet 4 / 1.3, so 3 columns of 33%. The cap must
  // not exceed 2, or the phone's count would fall to 0 and the division give Infinity.
  const growth = fontScale > LARGEST_USUAL_SCALE ? Math.min(fontScale, MAX_FONT_SCALE) : 1;
  return `${Math.floor(100 / Math.floor(columns / growth))}%`;
}

export function MultiSelect({
  selected = [],
  onChange,
  options = [],
  multiColumn = false,
  orientation = '',
  appTheme = '',
  pillLabelStyle,
}: Props) {
  const isTablet = useIsTablet();
  const fontScale = useFontScale();
  const width = multiColumn ? itemWidth(isTablet, orientation === 'LANDSCAPE', fontScale) : '100%';
  // Removing keeps the order of the rest and adding appends, so with a and b chosen, pressing a
  // twice ends in b, a.
  const toggle = (id: string) =>
    onChange?.(selected.includes(id) ? selected.filter((other) => other !== id) : [...selected, id]);
  const column = [styles.column, isTablet && styles.tabletColumn];
  return (
    <View style={multiColumn ? [styles.grid, isTablet && styles.tabletGrid] : column}>
      {options.map(({ id, value }) => (
        <View key={id} testID={`MultiSelect_Item_${id}`} style={{ width }}>
          <Pill
            value={id}
            selected={selected.includes(id)}
            appTheme={appTheme}
            labelStyle={pillLabelStyle}
            onPress={toggle}
          >
            {value}
          </Pill>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', width: '100%' },
  tabletGrid: { maxWidth: 878, alignSelf: 'center' },
  column: { alignItems: 'center', marginHorizontal: GUTTER_HORIZONTAL },
  tabletColumn: { width: '50%', alignSelf: 'center' },
});
