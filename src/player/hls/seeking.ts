import { canApplyResume, clampSeekSeconds, SEEK_TOLERANCE_MS } from '../rules';
import { stayOpen } from './closing';
import { isLength, type Playback, publishPosition } from './playback';

/** Moves the view; the position shows the target at once, and reports from before the seek no longer count. */
function seekView(playback: Playback, targetMs: number, originMs = playback.talk.positionMs): void {
  playback.reports.cancel();
  playback.load.seek = { targetMs, originMs };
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
  const { address, load } = playback;
  if (address.restoreMs !== undefined || !load.isLoaded) address.restoreMs = targetMs;
  seekView(playback, targetMs);
}

/** From where the talk is heard at this moment, not from where it was told to be a second ago. */
export function seekBy(playback: Playback, seconds: number): void {
  playback.reports.flush();
  seekToTime(playback, playback.talk.positionMs / 1000 + seconds);
}

/** Back to where a reload or another stream interrupted. */
export function restorePosition(playback: Playback): void {
  const { address, talk } = playback;
  const { restoreMs } = address;
  if (restoreMs === undefined) return;
  address.restoreMs = undefined;
  talk.isResumed = true;
  seekView(playback, restoreMs, 0);
}

/** Takes the talk up where it was left, once a source; false when there is nothing to take up. */
export function applyResume(playback: Playback, durationMs: number | undefined, originMs?: number): boolean {
  const { session, talk } = playback;
  const { resume, ui } = session;
  if (!resume || !isLength(durationMs)) return false;
  const isWanted = canApplyResume({
    didApply: talk.isResumed,
    currentVideoId: talk.videoId,
    resumeVideoId: resume.videoId,
    durationMs,
    progress: resume.progress,
  });
  if (!isWanted) return false;
  talk.isResumed = true;
  const durationSec = durationMs / 1000;
  seekView(playback, clampSeekSeconds(resume.timeSec ?? durationSec * resume.progress, durationSec) * 1000, originMs);
  if (resume.autoPlay) ui.getState().setIsPlayingLocal(true);
  return true;
}

/** The view tells where it landed. */
export function confirmSeek(playback: Playback, positionMs: number): void {
  // Also after a seek that the device's own controls made.
  stayOpen(playback);
  const { load, talk } = playback;
  // One that a later seek has overtaken tells nothing of where the talk goes on.
  if (Math.abs(positionMs - (load.seek?.targetMs ?? positionMs)) <= SEEK_TOLERANCE_MS) {
    talk.positionMs = positionMs;
    load.seek = undefined;
  }
  if (load.isVoiceAwaited) endLanguageSwitch(playback);
}

const LANGUAGE_SWITCH_MS = 4_000; // a stream that never confirms must not leave the picture covered

/** The other language goes on where the first one stopped; the picture is uncovered when it has got there. */
export function seekAfterLanguageSwitch(playback: Playback): void {
  const { load, session, talk } = playback;
  talk.isResumed = true;
  load.isVoiceAwaited = true;
  seekView(playback, session.progress.getState().positionMsLocal, 0);
  load.timers.start('voice', LANGUAGE_SWITCH_MS, () => {
    load.seek = undefined;
    endLanguageSwitch(playback);
  });
}

function endLanguageSwitch({ load, session }: Playback): void {
  load.isVoiceAwaited = false;
  load.timers.stop('voice');
  session.ui.getState().setIsSwitchingLanguage(false);
}
