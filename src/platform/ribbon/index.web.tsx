import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  type ScrollViewProps,
  type ViewStyle,
} from 'react-native';
import type { Ribbon } from './types';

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

export const ribbon = {
  list: (_interval, gutter) => ({
    style: { scrollSnapType: 'x mandatory', scrollPaddingInlineStart: gutter } as ViewStyle,
    renderScrollComponent: withPositiveOffset,
  }),
  item: { scrollSnapAlign: 'start' } as ViewStyle,
  // The margin leaves the ring of the focused row its room.
  row: { contain: 'content', overflowClipMargin: '4px' } as ViewStyle,
} satisfies Ribbon;
