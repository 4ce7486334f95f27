import type { ReactElement } from 'react';
import type { ScrollViewProps, ViewStyle } from 'react-native';

interface ListProps extends Pick<ScrollViewProps, 'snapToInterval' | 'snapToAlignment' | 'decelerationRate' | 'style'> {
  readonly renderScrollComponent?: (props: ScrollViewProps) => ReactElement<ScrollViewProps>;
}

/** What makes a list that scrolls sideways come to rest at its items, in both directions of reading. */
export interface Ribbon {
  /** Properties of the list. Items stand `interval` apart, `gutter` away from the edge. */
  list(interval: number, gutter: number): ListProps;
  /** For each item. */
  readonly item: ViewStyle;
  /** For each row of a list that scrolls downwards: lets it come and go without a look at the others. */
  readonly row: ViewStyle;
}
