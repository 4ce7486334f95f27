/*
 * Handles the app's way out of sight and back. On leaving, the position is stored, a waiting retry
 * or close is brought forward and an offered next talk is settled. On return a held position is
 * published first, then a due reload or a redrawing seek follows, not both.
 */
import type { AppState } from '@/platform/appState/types';
import { shouldNudgeFrameOnForeground } from '../rules';
import { endOffer } from './endOfTalk';
import { type Playback, publishPosition } from './playback';
import { reload, restIfUnheard } from './recovery';
import { flushProgress } from './saving';
import { seekToTime } from './seeking';

const REDRAW_MS = 250; // the returning view needs a moment before it can seek

export function takeAppState(playback: Playback, nextAppState: AppState): void {
  const { address, talk } = playback;
  if (nextAppState !== 'active') {
    flushProgress(talk);
    if (address.hasFailed) address.unheardSince ??= Date.now();
    address.timers.finish('retry');
    address.timers.finish('close');
    endOffer(playback);
    return;
  }
  restIfUnheard(playback);
  address.unheardSince = undefined;
  const { unshownPositionMs } = address;
  address.unshownPositionMs = undefined;
  // A held position counts only if the talk still stands there; after any move it is stale and is
  // dropped.
  if (unshownPositionMs !== undefined && unshownPositionMs === talk.positionMs) {
    publishPosition(playback, unshownPositionMs);
  }
  if (address.isReloadDue) {
    address.isReloadDue = false;
    reload(playback);
    return;
  }
  // A seek would take the offer of the next talk away, which covers the picture.
  if (playback.shown.getState().showWatchNext) return;
  const isPlaying = playback.session.ui.getState().isPlayingLocal;
  if (!shouldNudgeFrameOnForeground({ nextAppState, isAndroid: true, isPlaying, hasStartedPlayback: talk.hasStarted }))
    return;
  // The position is read when the timer fires, not when it is set.
  address.timers.start('redraw', REDRAW_MS, () => seekToTime(playback, talk.positionMs / 1000));
}
