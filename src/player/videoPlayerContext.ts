import { createContext, useContext } from 'react';
import type { PlayerMode } from './playerMode';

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

/** State and operations of the one video session. */
export interface VideoPlayerUI {
  /** Whether the talk should play; it may still be loading. */
  readonly isPlayingLocal: boolean;
  setIsPlayingLocal(isPlaying: boolean): void;
  /** What the player loads; nothing when no talk is open. */
  readonly source: string | undefined;
  readonly playerMode: PlayerMode;
  /** A request: the session decides. */
  setPlayerMode(request: PlayerMode | ((current: PlayerMode) => PlayerMode)): void;
  readonly videoData: VideoData | undefined;
  /** An onboarding or sign-in screen is in front: the player stays out of sight. */
  readonly isOnAuthScreen: boolean;
  setIsOnAuthScreen(isOnAuthScreen: boolean): void;
}

export const VideoPlayerUIContext = createContext<VideoPlayerUI | null>(null);

export function useVideoPlayerUI(): VideoPlayerUI {
  const session = useContext(VideoPlayerUIContext);
  if (!session) throw new Error('useVideoPlayerUI must be used within VideoPlayerProvider');
  return session;
}
