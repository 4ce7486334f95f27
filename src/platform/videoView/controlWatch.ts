/**
 * The device's media controls act on its player directly. What they did is only seen by the player being at rest, or
 * playing, against our wish; but it also rests with each stall, seek and end.
 */
interface PlayerState {
  readonly isWanted: boolean;
  readonly isPlaying: boolean;
  /** Loading, stalled, on its way to another place or at its end. */
  readonly isBusy: boolean;
}

const EXPLAIN_MS = 300; // the player tells first that it rests, and then why

export function createControlWatch(onPlayPause: (isPlaying: boolean) => void) {
  let state: PlayerState = { isWanted: false, isPlaying: false, isBusy: true };
  let timer: ReturnType<typeof setTimeout> | undefined;
  return {
    take(next: Partial<PlayerState>) {
      state = { ...state, ...next };
      clearTimeout(timer);
      const { isWanted, isPlaying, isBusy } = state;
      if (isPlaying === isWanted || isBusy) return;
      timer = setTimeout(() => onPlayPause(isPlaying), EXPLAIN_MS);
    },
    stop: () => clearTimeout(timer),
  };
}
