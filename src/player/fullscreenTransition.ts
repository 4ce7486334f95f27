import type { StyleProp, ViewStyle } from 'react-native';
import type { PlayerMode } from './playerMode';

export interface FullscreenTransition {
  readonly showFullscreenOverlay: boolean;
  readonly keepFullscreenWrapper: boolean;
  /** For an `Animated.View` of react-native-reanimated. */
  readonly fullscreenOverlayStyle: StyleProp<ViewStyle>;
}

// not built yet: bars, orientation and the veil of the change.
export function useFullscreenTransition(playerMode: PlayerMode): FullscreenTransition {
  const isFull = playerMode === 'full';
  return { showFullscreenOverlay: false, keepFullscreenWrapper: isFull, fullscreenOverlayStyle: undefined };
}
