import type { AppState } from '@/platform/appState/types';
import { shouldNudgeFrameOnForeground } from '../rules';
import { type Playback, publishPosition } from './playback';
import { reload } from './recovery';
import { flushProgress } from './saving';
import { seekToTime } from './seeking';

const NUDGE_MS = 250; // the returning view needs a moment before it can seek

export function takeAppState(playback: Playback, nextAppState: AppState): void {
  if (nextAppState !== 'active') {
    flushProgress(playback);
    return;
  }
  const { deferredPositionMs, talk } = playback;
  playback.deferredPositionMs = undefined;
  if (deferredPositionMs !== undefined && deferredPositionMs === talk.positionMs) {
    publishPosition(playback, deferredPositionMs);
  }
  if (playback.pendingForegroundReload) {
    playback.pendingForegroundReload = false;
    reload(playback);
    return;
  }
  const isPlaying = playback.session.ui.getState().isPlayingLocal;
  const { hasStartedPlayback } = playback;
  if (!shouldNudgeFrameOnForeground({ nextAppState, isAndroid: true, isPlaying, hasStartedPlayback })) return;
  clearTimeout(playback.nudgeTimer);
  playback.nudgeTimer = setTimeout(() => seekToTime(playback, talk.positionMs / 1000), NUDGE_MS);
}
