import { type Playback, show } from './playback';

/** Closes the player after a while, unless another talk has begun or somebody went back into this one. */
export function closeAfter(playback: Playback, delayMs: number): void {
  const { ui } = playback.session;
  const { source } = ui.getState();
  playback.address.timers.start('close', delayMs, () => {
    if (ui.getState().source === source) ui.getState().setSource(undefined);
  });
}

/** The end of the talk is no longer the end: neither closes the player, nor does the next talk begin. */
export function stayOpen(playback: Playback): void {
  playback.address.timers.stop('close');
  show(playback, { showWatchNext: false });
}
