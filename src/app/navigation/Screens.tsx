import type { ReactNode } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { useAudioSession } from '@/player/audioPlayerContext';
import { PLAYER_MODE } from '@/player/playerMode';
import { useVideoSession } from '@/player/videoPlayerContext';

/** All that a full screen or a page to listen on covers: neither a keyboard nor a screen reader finds it meanwhile. */
export function Screens({ children }: { readonly children: ReactNode }) {
  const isBehindTalk = useVideoSession(({ source, playerMode }) => Boolean(source) && playerMode === PLAYER_MODE.FULL);
  const isBehindPodcast = useAudioSession((session) => session.isCoveringScreens);
  const isCovered = isBehindTalk || isBehindPodcast;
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
