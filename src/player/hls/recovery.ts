import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import type { VideoError } from '@/platform/videoView/types';
import { update } from '../session/storeFields';
import { type Playback, reloadView, show } from './playback';

const RETRY_MS = 2_000;
const MAX_RETRIES = 2; // a stream that fails three times in a row is broken, or there is no network
const STREAK_MS = 60_000; // a minute of good play past the failure, and the next one counts anew

const reloadPosition = ({ talk, session }: Playback) => talk.positionMs || session.progress.getState().positionMsLocal;

/** A new view goes on where the failed one stood. */
export function reload(playback: Playback): void {
  const positionMs = reloadPosition(playback);
  if (positionMs > 0) playback.pendingRestoreMs ??= positionMs;
  reloadView(playback);
}

/** Loads the same source again, twice at most; after that the player rests until the network returns. */
export function takeFailure(playback: Playback, payload: VideoError): void {
  show(playback, { isBuffering: false });
  playback.inError = true;
  if (playback.isLoadingInPlace) {
    playback.isLoadingInPlace = false;
    playback.session.view?.exitPictureInPicture();
    const { source } = playback.session.ui.getState();
    ErrorTracker.logError('MediaPlayerHls.backgroundAdvanceFailed', payload, { source });
  }
  playback.failurePositionMs = reloadPosition(playback);
  const { videoId } = playback.talk;
  ErrorTracker.logError('MediaPlayerHLS playback error', { videoId, attempt: playback.retryAttempts, payload });
  clearTimeout(playback.retryTimer);
  if (playback.retryAttempts >= MAX_RETRIES) {
    update(playback.session.ui, { hasFailed: true });
    return;
  }
  playback.retryAttempts++;
  playback.retryTimer = setTimeout(() => {
    if (playback.inError) reload(playback);
  }, RETRY_MS);
}

export function endFailureStreak(playback: Playback, positionMs: number): void {
  const { failurePositionMs } = playback;
  if (failurePositionMs !== undefined && positionMs - failurePositionMs > STREAK_MS) forgetFailures(playback);
}

export function forgetFailures(playback: Playback): void {
  playback.retryAttempts = 0;
  playback.failurePositionMs = undefined;
}

/** The network is back, or somebody presses play: a player that had given up tries again. */
export function startAfresh(playback: Playback): void {
  if (!playback.inError) return;
  playback.inError = false;
  update(playback.session.ui, { hasFailed: false });
  forgetFailures(playback);
  reload(playback);
}
