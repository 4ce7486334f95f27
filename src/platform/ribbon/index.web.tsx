import {
  type CellRendererProps,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  type ScrollViewProps,
  View,
  type ViewStyle,
} from 'react-native';
import { rowMark, ScrollViewOfKeptPlace } from './keptPlace';
import { createRowPlaces } from './rowPlaces';
import type { Ribbon, RowsProps } from './types';

/**
 * A browser counts from the right edge in negative numbers where the text runs that way. A list takes those for its
 * beginning and would never draw what lies further on.
 */
function withPositiveOffset({ onScroll, ...props }: ScrollViewProps) {
  const tell = (event: NativeSyntheticEvent<NativeScrollEvent>) => {
    const { contentOffset, contentSize, layoutMeasurement } = event.nativeEvent;
    const { x, y } = contentOffset;
    onScroll?.({
      timeStamp: event.timeStamp,
      nativeEvent: { contentOffset: { x: Math.abs(x), y }, contentSize, layoutMeasurement },
    } as NativeSyntheticEvent<NativeScrollEvent>);
  };
  return <ScrollView {...props} onScroll={tell} />;
}

/**
 * Left to itself, a list in the browser hears when a row changes its height and not when it is moved by others. Between
 * such rows it finds gaps, and whoever scrolls into one waits until all rows above are drawn at once.
 */
function rows<T>(estimatedHeight: number, keyOf: (row: T, index: number) => string): RowsProps<T> {
  const places = createRowPlaces(estimatedHeight, keyOf);
  return {
    getItemLayout: (data, index) => places.layoutOf(data, index),
    // biome-ignore lint/correctness/noComponentHookFactories: a list keeps its own for as long as it lives.
    CellRendererComponent: ({ cellKey, item: _item, index, ...props }: CellRendererProps<T>) => (
      <View
        {...props}
        {...rowMark(cellKey)}
        onLayout={({ nativeEvent }) => {
          const { layout } = nativeEvent;
          if (layout.height > 0 || isDisplayed(nativeEvent)) places.note(cellKey, index, layout.y, layout.height);
        }}
      />
    ),
  };
}

/** While another page covers the list, none of its rows has a height. Some may be gone before they could tell theirs again. */
const isDisplayed = (event: object): boolean =>
  'target' in event && (event.target as Element).getClientRects().length > 0;

export const ribbon = {
  list: (interval, gutter) => ({
    style: {
      scrollSnapType: 'x mandatory',
      scrollPaddingInlineStart: gutter,
      // A card that the Tab key reaches is brought in whole, then moved by up to half a card as the ribbon snaps.
      scrollPaddingInlineEnd: interval / 2,
    } as ViewStyle,
    renderScrollComponent: withPositiveOffset,
  }),
  item: { scrollSnapAlign: 'start' } as ViewStyle,
  rows,
  keptPlace: { renderScrollComponent: (props) => <ScrollViewOfKeptPlace {...props} /> },
  // As boxes that may grow or shrink, all rows would be measured again at each change of one.
  column: { display: 'block' } as object,
  // The margin leaves the ring of the focused row its room.
  row: { contain: 'content', overflowClipMargin: '4px' } as ViewStyle,
} satisfies Ribbon;
