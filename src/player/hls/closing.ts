import { appState } from '@/platform/appState';
import { update } from '../session/storeFields';
import { type Playback, show } from './playback';

/** The player goes by itself. Unlike a person who closes it, that leaves alone a talk that gets ready to play. */
export const close = ({ session }: Playback): void => update(session.ui, { source: undefined });

/** Closes the player after a while, unless another talk has begun or somebody went back into this one. */
export function closeAfter(playback: Playback, delayMs: number): void {
  const { ui } = playback.session;
  const { source } = ui.getState();
  playback.address.timers.start('close', delayMs, () => {
    if (ui.getState().source === source) close(playback);
  });
  if (appState.current() !== 'active') playback.address.timers.finish('close');
}

/** The end of the talk is no longer the end: neither closes the player, nor does the next talk begin. */
export function stayOpen(playback: Playback): void {
  playback.address.timers.stop('close');
  show(playback, { showWatchNext: false });
}
