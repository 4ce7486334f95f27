import { createContext, type RefObject, useContext } from 'react';
import type { PlayerMode } from './playerMode';
import type { PlayerMetadata, PlaylistItem } from './playlistItem';
import type { VideoPlayerProgress } from './videoPlayerContext';

/** The episode that plays. */
export interface AudioData {
  readonly uri?: string;
  readonly mediaType: string;
  readonly title?: string;
  readonly description?: string;
  readonly thumbnailUrl?: string;
  readonly episodeId?: string;
}

export interface NextAudioData extends AudioData {
  readonly youtubeIdentifier?: string;
  readonly artist?: string;
}

/** State and operations of the one podcast session. */
export interface AudioPlayerUI {
  readonly isPlayingLocal: boolean;
  setIsPlayingLocal(isPlaying: boolean): void;
  readonly playbackSpeed: number;
  setPlaybackSpeed(speed: number): void;
  readonly showPlaybackSpeedPicker: boolean;
  setShowPlaybackSpeedPicker(isShown: boolean): void;
  readonly source: string | undefined;
  setSource(source: string | undefined): void;
  readonly playerMode: PlayerMode;
  setPlayerMode(mode: PlayerMode): void;
  /** The same value as `audioData`, under the video session's name. */
  readonly videoData: AudioData | undefined;
  setVideoData(data: AudioData | undefined): void;
  readonly audioData: AudioData | undefined;
  setAudioData(data: AudioData | undefined): void;
  readonly nextAudioData: NextAudioData | undefined;
  setNextAudioData(data: NextAudioData | undefined): void;
  readonly playerMetadata: PlayerMetadata | undefined;
  setPlayerMetadata(metadata: PlayerMetadata | undefined): void;
  readonly playlist: readonly PlaylistItem[];
  setPlaylist(playlist: readonly PlaylistItem[]): void;
  readonly currentIndex: number;
  setCurrentIndex(index: number): void;
  /** Stops and forgets everything. */
  cleanState(): void;
  /** Where the mounted audio player puts its seek. */
  readonly seekFunctionRef: RefObject<((seconds: number) => void) | null>;
}

export type AudioPlayerProgress = VideoPlayerProgress;

export const AudioPlayerUIContext = createContext<AudioPlayerUI | null>(null);
export const AudioPlayerProgressContext = createContext<AudioPlayerProgress | null>(null);

export function useAudioPlayerUI(): AudioPlayerUI {
  const session = useContext(AudioPlayerUIContext);
  if (!session) throw new Error('useAudioPlayerUI must be used within AudioPlayerProvider');
  return session;
}

export function useAudioPlayerProgress(): AudioPlayerProgress {
  const progress = useContext(AudioPlayerProgressContext);
  if (!progress) throw new Error('useAudioPlayerProgress must be used within AudioPlayerProvider');
  return progress;
}

export function useAudioPlayerLocal(): AudioPlayerUI & AudioPlayerProgress {
  return { ...useAudioPlayerUI(), ...useAudioPlayerProgress() };
}
