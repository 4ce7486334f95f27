import { createContext, type RefObject, useContext } from 'react';
import { type StoreApi, useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import type { PlayerMode } from './playerMode';
import type { PlayerMetadata, PlaylistItem } from './playlistItem';
import type { VideoPlayerProgress } from './session/types';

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
  /** The player lies behind the sign-in screens. */
  readonly isOnAuthScreen: boolean;
  setIsOnAuthScreen(isOnAuthScreen: boolean): void;
  /** Stops and forgets everything. */
  cleanState(): void;
  /** Where the mounted audio player puts its seek. */
  readonly seekFunctionRef: RefObject<((seconds: number) => void) | null>;
}

export type AudioPlayerProgress = VideoPlayerProgress;

export const AudioPlayerUIContext = createContext<StoreApi<AudioPlayerUI> | null>(null);
export const AudioPlayerProgressContext = createContext<StoreApi<AudioPlayerProgress> | null>(null);

const whole = <T>(state: T): T => state;

/** The session itself, for whoever acts on it and shows nothing of it. */
export function useAudioSessionStore(): StoreApi<AudioPlayerUI> {
  const session = useContext(AudioPlayerUIContext);
  if (!session) throw new Error('useAudioPlayerUI must be used within AudioPlayerProvider');
  return session;
}

/** What the selector picks, one value or a record of several; no other change draws its reader anew. */
export const useAudioSession = <T>(selector: (session: AudioPlayerUI) => T): T =>
  useStore(useAudioSessionStore(), useShallow(selector));

/** All of the session, drawn anew with any change in it. */
export const useAudioPlayerUI = (): AudioPlayerUI => useAudioSession(whole);

export function useAudioPlayerProgress(): AudioPlayerProgress {
  const progress = useContext(AudioPlayerProgressContext);
  if (!progress) throw new Error('useAudioPlayerProgress must be used within AudioPlayerProvider');
  return useStore(progress, whole);
}

export function useAudioPlayerLocal(): AudioPlayerUI & AudioPlayerProgress {
  return { ...useAudioPlayerUI(), ...useAudioPlayerProgress() };
}
