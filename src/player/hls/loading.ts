import type { VideoLoad, VideoTextTrack } from '@/platform/videoView/types';
import { update } from '../session/storeFields';
import { stayOpen } from './closing';
import { logStartOnce } from './events';
import { type Playback, publishDuration, show } from './playback';
import { markStarted } from './progress';
import { syncQueue } from './queue';
import { forgetFailures } from './recovery';
import { flushProgress } from './saving';
import { applyResume, forgetSeek, restorePosition, seekAfterLanguageSwitch } from './seeking';

/** Another address is about to load: another talk, or the same one in another language. */
export function takeSource(playback: Playback): void {
  const { source, sourceUrl, videoData, isSwitchingLanguage } = playback.session.ui.getState();
  const uri = sourceUrl ?? source;
  if (uri === playback.previousUri && source === playback.previousSource) return;
  // First of all the position of what played until now, under its own id.
  flushProgress(playback);

  const { talk, previousUri, previousSource } = playback;
  const videoId = Number.isFinite(videoData?.videoId) ? videoData?.videoId : undefined;
  const isLanguageSwitch = previousUri !== undefined && source === previousSource && videoId === talk.videoId;
  // The next voice goes on where this one is heard, not where it was told to be a second ago.
  if (isLanguageSwitch) playback.reports.flush();
  else {
    playback.watchRecorded = false;
    playback.startLogged = false;
    playback.nearEndLogged = false;
    playback.completeLogged = false;
    // Another voice that was still on its way is no concern of this talk.
    playback.languageSeekPending = false;
    clearTimeout(playback.languageSwitchTimer);
  }
  playback.previousUri = uri;
  playback.previousSource = source;
  playback.isAstray = false;
  playback.pendingForegroundReload = false;
  playback.inError = false;
  clearTimeout(playback.retryTimer);
  update(playback.session.ui, { hasFailed: false });
  stayOpen(playback);
  forgetFailures(playback);
  if (uri !== undefined && uri === playback.keptUri) {
    // The view plays it already.
    playback.talk = { ...talk, videoId };
    return;
  }
  playback.keptUri = undefined;
  playback.queuedNextUri = undefined;
  if (!isLanguageSwitch) {
    playback.hasStartedPlayback = false;
    show(playback, { playbackReady: false });
  }
  // From the first drawing on: the controls would be drawn for a moment, and hold up the picture.
  show(playback, { isBuffering: !playback.hasStartedPlayback });
  // While the session switches languages, the shown position is what the new stream goes to.
  const isKept = isLanguageSwitch && !isSwitchingLanguage && talk.positionMs > 0;
  playback.pendingRestoreMs = isKept ? talk.positionMs : undefined;
  playback.talk = { videoId, durationMs: undefined, positionMs: isKept ? talk.positionMs : 0 };

  playback.reports.cancel();
  playback.isMediaLoaded = false;
  if (!isLanguageSwitch) playback.resumeApplied = false;
  playback.lastSavedBucket = -1;
  playback.deferredPositionMs = undefined;
  clearTimeout(playback.nudgeTimer);
  forgetSeek(playback);
}

export function takeLoadStart(playback: Playback): void {
  if (playback.isAstray && !playback.isLoadingInPlace) {
    // A new view is back at the session's own talk.
    playback.keptUri = undefined;
    playback.previousUri = undefined;
    takeSource(playback);
  }
  if (!playback.hasStartedPlayback) show(playback, { isBuffering: true });
  playback.reports.cancel();
  // A view that loads again reports from the beginning, until it is back where it was.
  if (playback.talk.positionMs > 0) playback.pendingSeekTargetMs = playback.talk.positionMs;
}

/** A stall after the start shows the last picture, not the poster. */
export function takeBuffering(playback: Playback, isBuffering: boolean): void {
  if (!isBuffering || !playback.hasStartedPlayback) show(playback, { isBuffering });
}

export function takeReady(playback: Playback): void {
  playback.isMediaLoaded = true;
  markStarted(playback);
}

export function takeTextTracks(playback: Playback, tracks: readonly VideoTextTrack[], isLoad = false): void {
  const { source, sourceUrl } = playback.session.ui.getState();
  const languages = [...new Set(tracks.flatMap(({ language }) => language || []))];
  show(playback, { viewTracks: { uri: sourceUrl ?? source, languages, isLoad } });
}

export function takeLoad(playback: Playback, { durationSec, textTracks }: VideoLoad): void {
  takeTextTracks(playback, textTracks, true);
  playback.reports.cancel();
  playback.isMediaLoaded = true;
  playback.inError = false;
  playback.queuedNextUri = undefined;
  playback.isLoadingInPlace = false;
  playback.pendingForegroundReload = false;
  clearTimeout(playback.advanceTimer);
  if (playback.session.ui.getState().isSwitchingLanguage) seekAfterLanguageSwitch(playback);
  publishDuration(playback, Number.isFinite(durationSec) ? durationSec * 1000 : undefined);
  applyResume(playback, playback.talk.durationMs);
  restorePosition(playback);
  logStartOnce(playback);
  syncQueue(playback);
}

/** The switch ended before the new stream had loaded: it still goes on where the old one stopped. */
export function takeLanguageSwitchEnd(playback: Playback): void {
  const { positionMsLocal } = playback.session.progress.getState();
  if (!playback.isMediaLoaded && positionMsLocal > 0) playback.pendingRestoreMs = positionMsLocal;
}
