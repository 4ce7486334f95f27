interface Props {
  readonly controlsVisible: boolean;
  readonly isPaused: boolean;
  /** Somebody has tapped the picture since the controls are there. */
  readonly userInteracted: boolean;
  readonly playbackReady: boolean;
}

// not built yet: the switch and the language of the dubbed audio, in a corner of the picture.
export const VocariControlLayer = (_: Props) => null;
