import type { ReactNode } from 'react';
import { StyleSheet, type ViewStyle } from 'react-native';
import { useAudioSession } from '@/player/audioPlayerContext';
import { PLAYER_MODE } from '@/player/playerMode';
import { useIsPickerOpen } from '@/player/videoPickerStore';
import { useVideoSession } from '@/player/videoPlayerContext';
import { Background } from '@/ui/navigation/Background';

/**
 * All that a full screen, a player's sheet or a page to listen on covers. The latter follows a finger, so what it covers may
 * be seen.
 */
export function Screens({ children }: { readonly children: ReactNode }) {
  const isBehindTalk = useVideoSession(({ source, playerMode }) => Boolean(source) && playerMode === PLAYER_MODE.FULL);
  const isBehindPodcast = useAudioSession(
    ({ source, playerMode, isOnAuthScreen }) => Boolean(source) && playerMode === PLAYER_MODE.NORMAL && !isOnAuthScreen,
  );
  const isBehindSheet = useIsPickerOpen();
  return (
    <Background isBehind={isBehindTalk || isBehindPodcast || isBehindSheet} style={isBehindTalk && styles.unseen}>
      {children}
    </Background>
  );
}

const styles = StyleSheet.create({ unseen: { visibility: 'hidden' } as ViewStyle });
