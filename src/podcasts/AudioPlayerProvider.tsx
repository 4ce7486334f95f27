import type { ReactNode } from 'react';
import { type AudioPlayerUI, AudioPlayerUIContext } from '@/player/audioPlayerContext';

// not built yet: the podcast session; nothing plays.
const SILENT: AudioPlayerUI = { isPlayingLocal: false, setIsPlayingLocal: () => {}, source: undefined };

export const AudioPlayerProvider = ({ children }: { readonly children: ReactNode }) => (
  <AudioPlayerUIContext.Provider value={SILENT}>{children}</AudioPlayerUIContext.Provider>
);
