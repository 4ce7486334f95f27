import type { ScrollViewProps, ViewStyle } from 'react-native';

export interface ScrollSnap {
  /** For a sideways list: comes to rest at each multiple of `interval`. */
  list(
    interval: number,
    gutter: number,
  ): Pick<ScrollViewProps, 'snapToInterval' | 'snapToAlignment' | 'decelerationRate' | 'style'>;
  /** For each item of that list. */
  readonly item: ViewStyle;
}
