/*
 * Decides what a report of the view is worth. The exact time is noted at once, while the rest
 * waits for the throttle. Then a report counts only once the view has loaded, and not if it seems
 * to come from before a pending seek. One that counts moves the position, ends a streak of
 * failures and may supply the length; the stored place is taken up before anything is saved.
 */
import { getRuntimeStore } from '@/core/stores/runtimeStore';
import type { VideoProgress } from '@/platform/videoView/types';
import { NEAR_END, shouldRejectProgressWhileSeeking } from '../rules';
import { logOnce } from './events';
import { isLength, type Playback, publishDuration, publishPosition, show } from './playback';
import { endFailureStreak } from './recovery';
import { saveProgressDuringPlay } from './saving';
import { applyResume } from './seeking';

/** Each report of the view, four a second; the throttle lets about one a second through to `handleProgress`. */
export function takeReport(playback: Playback, report: VideoProgress): void {
  playback.rawTimeMs.current = report.currentTimeSec * 1000;
  playback.reports.push(report);
}

export function handleProgress(playback: Playback, { currentTimeSec, seekableDurationSec }: VideoProgress): void {
  const { load, talk } = playback;
  if (!load.isLoaded) return;
  const positionMs = currentTimeSec * 1000;
  // Stands before the seek check, so that even a report that is turned down there uncovers a
  // picture that moves.
  if (positionMs > 0) markStarted(playback);
  if (shouldRejectProgressWhileSeeking(positionMs, load.seek?.targetMs, undefined, load.seek?.originMs)) return;
  load.seek = undefined;
  takePosition(playback, positionMs);
  endFailureStreak(playback, positionMs);
  logOnce(playback, 'logPlayerStartEvent');

  const seekableMs = seekableDurationSec * 1000;
  const durationMs = isLength(talk.durationMs) ? talk.durationMs : seekableMs;
  if (!isLength(talk.durationMs) && isLength(seekableMs)) publishDuration(playback, seekableMs);
  // Leaving here after a resume keeps the position from before the jump from being saved over the
  // stored one. Without a length no fraction can be formed.
  if (applyResume(playback, durationMs, positionMs) || !isLength(durationMs)) return;
  if (positionMs / durationMs >= NEAR_END) logOnce(playback, 'logPlayer95ProgressTimeEvent', { progress: NEAR_END });
  saveProgressDuringPlay(talk);
}

/** Out of sight a position is kept and not shown: nothing has to be drawn for nobody. */
function takePosition(playback: Playback, positionMs: number): void {
  if (getRuntimeStore().appState === 'background') {
    playback.talk.positionMs = positionMs;
    playback.address.unshownPositionMs = positionMs;
  } else {
    playback.address.unshownPositionMs = undefined;
    publishPosition(playback, positionMs);
  }
}

/** The picture is there and moves. */
export function markStarted(playback: Playback): void {
  playback.talk.hasStarted = true;
  show(playback, { playbackReady: true, isBuffering: false, isReloading: false });
}
