import type { ReactNode, Ref } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { useVideoPlayerUI } from './videoPlayerContext';

interface Props {
  /** The player itself; it fills whatever frame it gets. */
  readonly children: ReactNode;
  readonly ref?: Ref<unknown>;
}

// not built yet: the bar above the tabs, the swipes between the frames and the sheets. The picture stands at the top.
export default function MiniPlayerInner({ children }: Props): ReactNode {
  const { source, isOnAuthScreen } = useVideoPlayerUI();
  const { width } = useWindowDimensions();
  if (!source) return null;
  return (
    <View
      pointerEvents="box-none"
      style={{ position: 'absolute', top: 0, start: 0, width, aspectRatio: 16 / 9, zIndex: isOnAuthScreen ? -1 : 50 }}
    >
      {children}
    </View>
  );
}
