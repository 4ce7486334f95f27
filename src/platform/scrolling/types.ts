import type { FlatList, View } from 'react-native';

export interface Scrolling {
  /**
   * Whether the app wants the fingers that move down over `view`. On a phone it sees them beside the scroll views in it. A
   * browser has to know before they move: it takes them for its own scrolling and tells the app nothing more.
   */
  wantDownwardDrags(view: View | null, isWanted: boolean): void;
  /** The app wants the fingers that move sideways over `list`, which scrolls up and down: they turn its page. */
  wantSidewaysDrags(list: Pick<FlatList, 'getNativeScrollRef'> | null): void;
  /**
   * What a sideways scroll view calls the place at its left end, `range` being how far it scrolls. A browser counts from
   * where the text begins: down from 0 where that is on the right.
   */
  leftEnd(range: number): number;
}
