import { getRuntimeStore } from '@/core/stores/runtimeStore';
import type { VideoProgress } from '@/platform/videoView/types';
import { shouldRejectProgressWhileSeeking } from '../rules';
import { logPlayback, logStartOnce } from './events';
import { isLength, type Playback, publishDuration, publishPosition, show } from './playback';
import { endFailureStreak } from './recovery';
import { saveProgressDuringPlay } from './saving';
import { applyResume, forgetSeek } from './seeking';

const NEAR_END = 0.95;

/** Each report of the view, four a second; the throttle lets about one a second through to `handleProgress`. */
export function takeReport(playback: Playback, report: VideoProgress): void {
  playback.rawTimeMs.current = report.currentTimeSec * 1000;
  playback.reports.push(report);
}

export function handleProgress(playback: Playback, { currentTimeSec, seekableDurationSec }: VideoProgress): void {
  if (!playback.isMediaLoaded) return;
  const positionMs = currentTimeSec * 1000;
  if (!playback.hasStartedPlayback && positionMs > 0) markStarted(playback);
  const { pendingSeekTargetMs, seekOriginMs } = playback;
  if (shouldRejectProgressWhileSeeking(positionMs, pendingSeekTargetMs, undefined, seekOriginMs)) return;
  forgetSeek(playback);
  takePosition(playback, positionMs);
  endFailureStreak(playback, positionMs);
  logStartOnce(playback);

  const seekableMs = seekableDurationSec * 1000;
  const durationMs = isLength(playback.talk.durationMs) ? playback.talk.durationMs : seekableMs;
  if (!isLength(playback.talk.durationMs) && isLength(seekableMs)) publishDuration(playback, seekableMs);
  if (applyResume(playback, durationMs, positionMs) || !isLength(durationMs)) return;
  if (!playback.nearEndLogged && positionMs / durationMs >= NEAR_END) {
    playback.nearEndLogged = true;
    logPlayback(playback, 'logPlayer95ProgressTimeEvent', { progress: NEAR_END });
  }
  saveProgressDuringPlay(playback);
}

/** Out of sight a position is kept and not shown: nothing has to be drawn for nobody. */
function takePosition(playback: Playback, positionMs: number): void {
  if (getRuntimeStore().appState === 'background') {
    playback.talk.positionMs = positionMs;
    playback.deferredPositionMs = positionMs;
  } else {
    playback.deferredPositionMs = undefined;
    publishPosition(playback, positionMs);
  }
}

/** The picture is there and moves. */
export function markStarted(playback: Playback): void {
  playback.hasStartedPlayback = true;
  show(playback, { playbackReady: true, isBuffering: false });
}
