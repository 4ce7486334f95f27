export interface BackButton {
  /** The newest listener is asked first; one that returns true consumes the press. Returns the way to stop. */
  subscribe(listener: () => boolean): () => void;
  /** Leaves the app as a press does that nobody consumed. */
  exitApp(): void;
}
