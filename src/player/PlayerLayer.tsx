import type { ReactNode } from 'react';
import { Animated, type LayoutChangeEvent } from 'react-native';
import { fillParent } from '@/ui/fillParent';
import { useBehind } from '@/ui/navigation/Background';
import { useOfflineLift } from '@/ui/OfflineToaster';
import { useIsPickerOpen } from './videoPickerStore';
import { useVideoSession } from './videoPlayerContext';

interface Props {
  /** Its place above the screens; it lets touches through to them wherever it is empty. */
  readonly zIndex: number;
  /** Covers all there is, also the notice of a lost connection, which lifts the app otherwise. */
  readonly isFull?: boolean;
  readonly onLayout?: (event: LayoutChangeEvent) => void;
  readonly testID?: string;
  readonly children: ReactNode;
}

/** A layer over all screens for a part of the player. It waits behind those where one signs in. */
export function PlayerLayer({ zIndex, isFull = false, onLayout, testID, children }: Props) {
  const isBehind = useVideoSession((session) => session.isOnAuthScreen) && !isFull;
  const isBehindSheet = useIsPickerOpen();
  const lift = useOfflineLift();
  return (
    <Animated.View
      {...useBehind(isBehind || isBehindSheet)}
      style={[fillParent, { zIndex: isBehind ? -1 : zIndex, bottom: isFull ? 0 : lift }]}
      pointerEvents={isFull ? 'auto' : 'box-none'}
      onLayout={onLayout}
      testID={testID}
    >
      {children}
    </Animated.View>
  );
}
