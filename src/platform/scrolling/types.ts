import type { View } from 'react-native';

export interface Scrolling {
  /**
   * Whether the app wants the fingers that move down over `view`. On a phone it sees them beside the scroll views in it. A
   * browser has to know before they move: it takes them for its own scrolling and tells the app nothing more.
   */
  wantDownwardDrags(view: View | null, isWanted: boolean): void;
}
