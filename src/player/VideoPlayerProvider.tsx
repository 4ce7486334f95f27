import { type ReactNode, useMemo, useState } from 'react';
import { PLAYER_MODE } from './playerMode';
import { NO_SUBTITLES, SUBTITLES_OFF } from './subtitles/subtitleEntry';
import {
  type VideoPlayerProgress,
  VideoPlayerProgressContext,
  type VideoPlayerUI,
  VideoPlayerUIContext,
} from './videoPlayerContext';

const nothing = () => {};
const AT_START: VideoPlayerProgress = {
  positionMsLocal: 0,
  setPositionMsLocal: nothing,
  durationMs: undefined,
  setDurationMs: nothing,
};

// not built yet: the video session; nothing plays.
const SILENT: VideoPlayerUI = {
  isPlayingLocal: false,
  setIsPlayingLocal: nothing,
  source: undefined,
  setSource: nothing,
  playerMode: PLAYER_MODE.NORMAL,
  setPlayerMode: nothing,
  setMinimizedByUser: nothing,
  isMinimizedByUser: () => false,
  isScrubbing: false,
  setIsScrubbing: nothing,
  playbackSpeed: 1,
  setPlaybackSpeed: nothing,
  selectedSubtitle: SUBTITLES_OFF,
  setSelectedSubtitle: nothing,
  availableSubtitles: NO_SUBTITLES,
  setAvailableSubtitles: nothing,
  playlist: [],
  currentIndex: 0,
  setCurrentIndex: nothing,
  nextVideoData: undefined,
  nextResolvedUri: undefined,
  videoData: undefined,
  setVideoData: nothing,
  playerMetadata: undefined,
  setPlayerMetadata: nothing,
  seekToSeconds: nothing,
  start: () => Promise.resolve(),
  watchNext: () => Promise.resolve(),
  onNativeAutoAdvance: () => false,
  replay: nothing,
  isOnAuthScreen: false,
  setIsOnAuthScreen: nothing,
  localTextTracks: [],
  setLocalTextTracks: nothing,
  hasDubbedStreams: false,
  dubbedStreams: undefined,
  availableLanguages: [],
  selectedLanguage: undefined,
  originalLanguage: 'en',
  vocariEnabled: false,
  isVocariFirstTime: true,
  switchLanguage: nothing,
  toggleVocari: nothing,
  commitLanguage: nothing,
  isSwitchingLanguage: false,
  setIsSwitchingLanguage: nothing,
  subtitlesMetadataUrl: undefined,
  sourceUrl: undefined,
  isVocariFeatureTooltipOpen: false,
  setIsVocariFeatureTooltipOpen: nothing,
  vocariPillFrame: undefined,
  setVocariPillFrame: nothing,
  isVocariPillShown: false,
  setIsVocariPillShown: nothing,
  isVocariFeatureTooltipCardVisible: false,
  setVocariAnalyticsGetter: nothing,
};

export function VideoPlayerProvider({ children }: { readonly children: ReactNode }) {
  const [isOnAuthScreen, setIsOnAuthScreen] = useState(false);
  const session = useMemo<VideoPlayerUI>(() => ({ ...SILENT, isOnAuthScreen, setIsOnAuthScreen }), [isOnAuthScreen]);
  return (
    <VideoPlayerUIContext.Provider value={session}>
      <VideoPlayerProgressContext.Provider value={AT_START}>{children}</VideoPlayerProgressContext.Provider>
    </VideoPlayerUIContext.Provider>
  );
}
