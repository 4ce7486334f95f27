export interface AudioPlayerControlsProps {
  readonly isLoading: boolean;
  /** The last episode of the playlist was heard to its end: it can only begin anew. */
  readonly isLastEpisode?: boolean;
  onPlayPause(): void;
  onSkipBackward(): void;
  onSkipForward(): void;
  onSeekTo(seconds: number): void;
  /** A finger has taken the thumb of the seek bar. */
  onTimePickStart(): void;
  onReplay(): void;
}
