import { canApplyResume, clampSeekSeconds } from '../rules';
import { stayOpen } from './closing';
import { isLength, type Playback, publishPosition } from './playback';

/** Moves the view; the position shows the target at once, and reports from before the seek no longer count. */
function seekView(playback: Playback, targetMs: number, originMs = playback.talk.positionMs): void {
  playback.reports.cancel();
  playback.pendingSeekTargetMs = targetMs;
  playback.seekOriginMs = originMs;
  try {
    playback.session.view?.seek(targetMs / 1000);
  } catch {
    // A view that can't seek now is told again when it loads.
  }
  publishPosition(playback, targetMs);
}

/** Every seek of the user, of the session and of the device's own controls. */
export function seekToTime(playback: Playback, seconds: number): void {
  stayOpen(playback);
  const targetMs = clampSeekSeconds(seconds, (playback.talk.durationMs ?? 0) / 1000) * 1000;
  // A view that loads goes to the later place.
  if (playback.pendingRestoreMs !== undefined || !playback.isMediaLoaded) playback.pendingRestoreMs = targetMs;
  seekView(playback, targetMs);
}

/** From where the talk is heard at this moment, not from where it was told to be a second ago. */
export function seekBy(playback: Playback, seconds: number): void {
  playback.reports.flush();
  seekToTime(playback, playback.talk.positionMs / 1000 + seconds);
}

/** Back to where a reload or another stream interrupted. */
export function restorePosition(playback: Playback): void {
  const { pendingRestoreMs } = playback;
  if (pendingRestoreMs === undefined) return;
  playback.pendingRestoreMs = undefined;
  playback.resumeApplied = true;
  seekView(playback, pendingRestoreMs);
}

/** Takes the talk up where it was left, once a source; false when there is nothing to take up. */
export function applyResume(playback: Playback, durationMs: number | undefined, originMs?: number): boolean {
  const { resume, ui } = playback.session;
  if (!resume || !isLength(durationMs)) return false;
  const isWanted = canApplyResume({
    didApply: playback.resumeApplied,
    currentVideoId: playback.talk.videoId,
    resumeVideoId: resume.videoId,
    durationMs,
    progress: resume.progress,
  });
  if (!isWanted) return false;
  playback.resumeApplied = true;
  seekView(playback, clampSeekSeconds((durationMs / 1000) * resume.progress, durationMs / 1000) * 1000, originMs);
  if (resume.autoPlay) ui.getState().setIsPlayingLocal(true);
  return true;
}

/** The view tells where it landed. */
export function confirmSeek(playback: Playback, positionMs: number): void {
  // Also after a seek that the device's own controls made.
  stayOpen(playback);
  const { pendingSeekTargetMs = positionMs } = playback;
  // One that a later seek has overtaken tells nothing of where the talk goes on.
  if (Math.abs(positionMs - pendingSeekTargetMs) <= LANDING_MS) {
    playback.talk.positionMs = positionMs;
    forgetSeek(playback);
  }
  if (playback.languageSeekPending) endLanguageSwitch(playback);
}

const LANDING_MS = 750;

export function forgetSeek(playback: Playback): void {
  playback.pendingSeekTargetMs = undefined;
  playback.seekOriginMs = undefined;
}

const LANGUAGE_SWITCH_MS = 4_000; // a stream that never confirms must not leave the picture covered

/** The other language goes on where the first one stopped; the picture is uncovered when it has got there. */
export function seekAfterLanguageSwitch(playback: Playback): void {
  playback.resumeApplied = true;
  playback.languageSeekPending = true;
  seekView(playback, playback.session.progress.getState().positionMsLocal);
  clearTimeout(playback.languageSwitchTimer);
  playback.languageSwitchTimer = setTimeout(() => {
    forgetSeek(playback);
    endLanguageSwitch(playback);
  }, LANGUAGE_SWITCH_MS);
}

function endLanguageSwitch(playback: Playback): void {
  playback.languageSeekPending = false;
  clearTimeout(playback.languageSwitchTimer);
  playback.session.ui.getState().setIsSwitchingLanguage(false);
}
