import type { ReactNode } from 'react';
import {
  type AudioPlayerProgress,
  AudioPlayerProgressContext,
  type AudioPlayerUI,
  AudioPlayerUIContext,
} from '@/player/audioPlayerContext';
import { PLAYER_MODE } from '@/player/playerMode';

const nothing = () => {};

// not built yet: the podcast session; nothing plays.
const SILENT: AudioPlayerUI = {
  isPlayingLocal: false,
  setIsPlayingLocal: nothing,
  playbackSpeed: 1,
  setPlaybackSpeed: nothing,
  showPlaybackSpeedPicker: false,
  setShowPlaybackSpeedPicker: nothing,
  source: undefined,
  setSource: nothing,
  playerMode: PLAYER_MODE.NORMAL,
  setPlayerMode: nothing,
  videoData: undefined,
  setVideoData: nothing,
  audioData: undefined,
  setAudioData: nothing,
  nextAudioData: undefined,
  setNextAudioData: nothing,
  playerMetadata: undefined,
  setPlayerMetadata: nothing,
  playlist: [],
  setPlaylist: nothing,
  currentIndex: 0,
  setCurrentIndex: nothing,
  cleanState: nothing,
  seekFunctionRef: { current: null },
};
const AT_START: AudioPlayerProgress = {
  positionMsLocal: 0,
  setPositionMsLocal: nothing,
  durationMs: undefined,
  setDurationMs: nothing,
};

export const AudioPlayerProvider = ({ children }: { readonly children: ReactNode }) => (
  <AudioPlayerUIContext.Provider value={SILENT}>
    <AudioPlayerProgressContext.Provider value={AT_START}>{children}</AudioPlayerProgressContext.Provider>
  </AudioPlayerUIContext.Provider>
);
