import { createContext, useContext } from 'react';
import type { DubbedStreams } from '@/data/dubbing/languages';
import type { SideLoadedTextTrack } from '@/platform/videoView/types';
import type { PlayerMode } from './playerMode';
import type { PlayerMetadata, PlaylistContext, PlaylistItem } from './playlistItem';
import type { SubtitleEntry } from './subtitles/subtitleEntry';

export interface VideoData {
  readonly uri?: string;
  readonly mediaType: string;
  readonly videoId?: number;
  readonly title?: string;
  readonly thumbnailUrl?: string;
  readonly youtubeIdentifier?: string;
  readonly artist?: string;
  readonly description?: string;
}

/** The talk that follows the one that plays. */
export interface NextVideoData {
  readonly id: string;
  readonly url: string;
  readonly title?: string;
  readonly thumbnailUrl?: string;
  readonly artist?: string;
  readonly description?: string;
  readonly youtubeIdentifier?: string;
}

export interface StartMedia {
  readonly uri?: string;
  readonly type?: string;
  /** Spelled as the callers of old spell it. */
  readonly youtube_indentifier?: string;
}

export interface StartOptions {
  /** Whether a talk that goes on where it was left plays at once. */
  readonly autoPlay?: boolean;
  readonly currentIndex?: number;
  readonly title?: string;
  readonly videoId?: number;
  readonly playerMode?: PlayerMode;
  readonly thumbnailUrl?: string;
  readonly artist?: string;
  readonly description?: string;
  readonly playlist?: readonly PlaylistItem[];
  readonly playlistContext?: PlaylistContext;
  readonly metadata?: PlayerMetadata;
  readonly initialSubtitleLanguageId?: string;
}

export type PlayerModeRequest = PlayerMode | ((current: PlayerMode) => PlayerMode);

export interface Frame {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

/** State and operations of the one video session. Position and duration have their own record, see below. */
export interface VideoPlayerUI {
  /** Whether the talk should play; it may still be loading. */
  readonly isPlayingLocal: boolean;
  setIsPlayingLocal(isPlaying: boolean): void;
  /** What the player loads; nothing when no talk is open. Clearing it closes the player. */
  readonly source: string | undefined;
  setSource(source: string | undefined): void;
  readonly playerMode: PlayerMode;
  /** A request: the session decides. */
  setPlayerMode(request: PlayerModeRequest): void;
  /** The user swiped the player into the bar; to be told before the mode is requested. Redraws nothing. */
  setMinimizedByUser(isMinimized: boolean): void;
  isMinimizedByUser(): boolean;
  /** The seek bar is being dragged. */
  readonly isScrubbing: boolean;
  setIsScrubbing(isScrubbing: boolean): void;
  readonly playbackSpeed: number;
  setPlaybackSpeed(speed: number): void;
  /** A subtitle code or "off". */
  readonly selectedSubtitle: string;
  setSelectedSubtitle(code: string): void;
  readonly availableSubtitles: readonly SubtitleEntry[];
  setAvailableSubtitles(subtitles: readonly SubtitleEntry[]): void;
  /** The talk that plays and those that follow it. */
  readonly playlist: readonly PlaylistItem[];
  readonly currentIndex: number;
  setCurrentIndex(index: number): void;
  readonly nextVideoData: NextVideoData | undefined;
  /** What the next talk will play, once that is known. */
  readonly nextResolvedUri: string | undefined;
  /** Stays when the player closes, until another talk starts. */
  readonly videoData: VideoData | undefined;
  setVideoData(videoData: VideoData | undefined): void;
  readonly playerMetadata: PlayerMetadata | undefined;
  setPlayerMetadata(metadata: PlayerMetadata | undefined): void;
  seekToSeconds(seconds: number): void;
  start(media: StartMedia, options: StartOptions): Promise<void>;
  watchNext(): Promise<void>;
  /** Whether the session took over the talk that the device's player went on to by itself. */
  onNativeAutoAdvance(uri: string): boolean;
  /** From the beginning. */
  replay(): void;
  /** An onboarding or sign-in screen is in front: the player stays out of sight. */
  readonly isOnAuthScreen: boolean;
  setIsOnAuthScreen(isOnAuthScreen: boolean): void;
  readonly localTextTracks: readonly SideLoadedTextTrack[];
  setLocalTextTracks(tracks: readonly SideLoadedTextTrack[]): void;

  readonly hasDubbedStreams: boolean;
  readonly dubbedStreams: DubbedStreams | undefined;
  /** Languages of the dubbed streams, sorted. */
  readonly availableLanguages: readonly string[];
  readonly selectedLanguage: string | undefined;
  readonly originalLanguage: string;
  /** Dubbed audio is heard now. */
  readonly vocariEnabled: boolean;
  /** Nobody ever chose dubbed audio, or against it. */
  readonly isVocariFirstTime: boolean;
  switchLanguage(code: string): void;
  toggleVocari(isOn: boolean): void;
  commitLanguage(code: string): void;
  readonly isSwitchingLanguage: boolean;
  setIsSwitchingLanguage(isSwitching: boolean): void;
  /** Where the talk's subtitles are listed. */
  readonly subtitlesMetadataUrl: string | undefined;
  /** `source`, or the stream in the chosen language. */
  readonly sourceUrl: string | undefined;
  readonly isVocariFeatureTooltipOpen: boolean;
  setIsVocariFeatureTooltipOpen(isOpen: boolean): void;
  readonly vocariPillFrame: Frame | undefined;
  setVocariPillFrame(frame: Frame | undefined): void;
  readonly isVocariPillShown: boolean;
  setIsVocariPillShown(isShown: boolean): void;
  readonly isVocariFeatureTooltipCardVisible: boolean;
  setVocariAnalyticsGetter(getter: (() => Readonly<Record<string, unknown>>) | undefined): void;
}

/** Changes several times a second: only what shows the time reads it. */
export interface VideoPlayerProgress {
  readonly positionMsLocal: number;
  setPositionMsLocal(positionMs: number): void;
  readonly durationMs: number | undefined;
  setDurationMs(durationMs: number | undefined): void;
}

export const VideoPlayerUIContext = createContext<VideoPlayerUI | null>(null);
export const VideoPlayerProgressContext = createContext<VideoPlayerProgress | null>(null);

export function useVideoPlayerUI(): VideoPlayerUI {
  const session = useContext(VideoPlayerUIContext);
  if (!session) throw new Error('useVideoPlayerUI must be used within VideoPlayerProvider');
  return session;
}

export function useVideoPlayerProgress(): VideoPlayerProgress {
  const progress = useContext(VideoPlayerProgressContext);
  if (!progress) throw new Error('useVideoPlayerProgress must be used within VideoPlayerProvider');
  return progress;
}
