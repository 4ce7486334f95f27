import type { ReactNode } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { PLAYER_MODE } from '@/player/playerMode';
import { useVideoSession } from '@/player/videoPlayerContext';

/** All that a full screen covers: neither a keyboard nor a screen reader finds it there meanwhile. */
export function Screens({ children }: { readonly children: ReactNode }) {
  const isCovered = useVideoSession(({ source, playerMode }) => Boolean(source) && playerMode === PLAYER_MODE.FULL);
  return (
    <View
      style={[styles.screens, isCovered && styles.covered]}
      importantForAccessibility={isCovered ? 'no-hide-descendants' : 'auto'}
    >
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  screens: { flex: 1 },
  // Means something to browsers alone; devices go by the property above.
  covered: { visibility: 'hidden' } as ViewStyle,
});
