import type { ReactElement } from 'react';
import type { FlatListProps, ScrollViewProps, ViewStyle } from 'react-native';

interface ListProps extends Pick<ScrollViewProps, 'snapToInterval' | 'snapToAlignment' | 'decelerationRate' | 'style'> {
  readonly renderScrollComponent?: (props: ScrollViewProps) => ReactElement<ScrollViewProps>;
}

export type RowsProps<T> = Pick<FlatListProps<T>, 'getItemLayout' | 'CellRendererComponent'>;

export type KeptPlaceProps = Pick<FlatListProps<unknown>, 'maintainVisibleContentPosition' | 'renderScrollComponent'>;

/** What makes a list that scrolls sideways come to rest at its items, in both directions of reading. */
export interface Ribbon {
  /** Properties of the list. Items stand `interval` apart, `gutter` away from the edge. */
  list(interval: number, gutter: number): ListProps;
  /** For each item. */
  readonly item: ViewStyle;
  /** Properties of a list that scrolls downwards over rows of different heights; to be made once for each list. */
  rows<T>(estimatedHeight: number, keyOf: (row: T, index: number) => string): RowsProps<T>;
  /** Properties of such a list that leaves the rows in sight where they are when others come in above them, but at its very top. */
  readonly keptPlace: KeptPlaceProps;
  /** For what holds the rows. */
  readonly column: ViewStyle;
  /** For each of its rows: lets it come and go without a look at the others. */
  readonly row: ViewStyle;
}
