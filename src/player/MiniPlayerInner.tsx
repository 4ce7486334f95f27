import type { ReactNode, Ref } from 'react';
import { View } from 'react-native';
import { useNavHeights } from '@/ui/navigation/navDimensions';
import { useVideoPlayerUI } from './videoPlayerContext';

interface Props {
  /** The player itself; it fills whatever frame it gets. */
  readonly children: ReactNode;
  readonly ref?: Ref<unknown>;
}

// not built yet: the bar above the tabs, the swipes between the frames and the sheets. The picture stands in its place on the talk page.
export default function MiniPlayerInner({ children }: Props): ReactNode {
  const { source, isOnAuthScreen } = useVideoPlayerUI();
  const { width, header } = useNavHeights();
  if (!source) return null;
  return (
    <View
      pointerEvents="box-none"
      style={{
        position: 'absolute',
        top: header,
        start: 0,
        width,
        aspectRatio: 16 / 9,
        zIndex: isOnAuthScreen ? -1 : 50,
      }}
    >
      {children}
    </View>
  );
}
