export interface PlayingMedia {
  readonly title?: string;
  readonly artist?: string;
  readonly imageUri?: string;
  readonly isPlaying: boolean;
  readonly positionSec: number;
  /** 0 while nobody knows. */
  readonly durationSec: number;
}

export interface MediaActions {
  play(): void;
  pause(): void;
  /** Forth, or back where negative. */
  seekBy(seconds: number): void;
}

export interface MediaControls {
  show(media: PlayingMedia): void;
  /** Empties the controls, unless another player has taken them over. */
  release(): void;
}

/** The device's own media controls: on the lock screen, on a keyboard, on a headset. */
export interface MediaSessionFacility {
  /** They belong to the player that asked last. */
  take(actions: MediaActions): MediaControls;
}
