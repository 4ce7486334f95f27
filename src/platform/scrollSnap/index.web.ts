import type { ViewStyle } from 'react-native';
import type { ScrollSnap } from './types';

/** The browser snaps to the items themselves, `gutter` away from the edge. */
export const scrollSnap = {
  list: (_interval, gutter) => ({
    style: { scrollSnapType: 'x mandatory', scrollPaddingInlineStart: gutter } as ViewStyle,
  }),
  item: { scrollSnapAlign: 'start' } as ViewStyle,
} satisfies ScrollSnap;
