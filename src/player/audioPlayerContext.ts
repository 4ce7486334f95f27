import { createContext, useContext } from 'react';

/** State and operations of the one podcast session. */
export interface AudioPlayerUI {
  readonly isPlayingLocal: boolean;
  setIsPlayingLocal(isPlaying: boolean): void;
  readonly source: string | undefined;
}

export const AudioPlayerUIContext = createContext<AudioPlayerUI | null>(null);

export function useAudioPlayerUI(): AudioPlayerUI {
  const session = useContext(AudioPlayerUIContext);
  if (!session) throw new Error('useAudioPlayerUI must be used within AudioPlayerProvider');
  return session;
}
