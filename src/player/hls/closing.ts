import { type Playback, show } from './playback';

/** Closes the player after a while, unless another talk has begun or somebody went back into this one. */
export function closeAfter(playback: Playback, delayMs: number): void {
  const { ui } = playback.session;
  const { source } = ui.getState();
  clearTimeout(playback.closeTimer);
  playback.closeTimer = setTimeout(() => {
    if (ui.getState().source === source) ui.getState().setSource(undefined);
  }, delayMs);
}

/** The end of the talk is no longer the end: neither closes the player, nor does the next talk begin. */
export function stayOpen(playback: Playback): void {
  clearTimeout(playback.closeTimer);
  show(playback, { showWatchNext: false });
}
