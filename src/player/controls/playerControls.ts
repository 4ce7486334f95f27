import type { PlayerMode } from '../playerMode';

/** What the controls over the picture show, and whom they tell. A button whose handler is missing is not drawn. */
export interface PlayerControls {
  readonly media: {
    readonly id?: string | number;
    readonly title?: string;
    readonly speakers?: string;
    readonly imageUrl?: string;
    readonly description?: string;
  };
  readonly isPaused?: boolean;
  /** Left out: as the device is held. */
  readonly isPortrait?: boolean;
  /** Position in seconds. */
  readonly time?: number;
  /** In seconds; 0 while nobody knows. */
  readonly duration: number;
  /** From 0 to 1. */
  readonly progress: number;
  readonly playerMode: PlayerMode;
  /** The picture has begun to move. */
  readonly playbackReady: boolean;
  onPressPlayPause(): void;
  onPressSkipBackward(): void;
  onPressSkipForward(): void;
  onTimePickStart(): void;
  /** The chosen place, from 0 to 1. */
  onTimePickFinish(fraction: number): void;
  readonly onPressMaximize?: () => void;
  readonly onPressMinimize?: () => void;
  readonly onPressSubtitles?: () => void;
  readonly onPressPlaybackSpeed?: () => void;
  readonly onPressClose?: () => void;
  readonly onPressAirplay?: () => void;
}
