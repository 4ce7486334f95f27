import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { useAudioSession } from '@/player/audioPlayerContext';
import { PLAYER_MODE } from '@/player/playerMode';
import { useVideoSession } from '@/player/videoPlayerContext';

/** All that a full screen or a page to listen on covers: neither a keyboard nor a screen reader finds it meanwhile. */
export function Screens({ children }: { readonly children: ReactNode }) {
  const isBehindTalk = useVideoSession(({ source, playerMode }) => Boolean(source) && playerMode === PLAYER_MODE.FULL);
  const isBehindPodcast = useAudioSession(
    ({ source, playerMode, isOnAuthScreen }) => Boolean(source) && playerMode === PLAYER_MODE.NORMAL && !isOnAuthScreen,
  );
  const isCovered = isBehindTalk || isBehindPodcast;
  const screens = useRef<View & { inert?: boolean }>(null);
  useLayoutEffect(() => {
    // Means something to browsers alone; devices go by the property below. What is covered may still be seen: the page
    // to listen on follows a finger.
    if (screens.current) screens.current.inert = isCovered;
  }, [isCovered]);
  return (
    <View
      ref={screens}
      style={[styles.screens, isBehindTalk && styles.unseen]}
      importantForAccessibility={isCovered ? 'no-hide-descendants' : 'auto'}
    >
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  screens: { flex: 1 },
  unseen: { visibility: 'hidden' } as ViewStyle,
});
