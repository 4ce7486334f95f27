import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import type { VideoError } from '@/platform/videoView/types';
import { update } from '../session/storeFields';
import { type Playback, type PlayingAddress, reloadView, show } from './playback';

const RETRY_MS = 2_000;
const MAX_RETRIES = 2; // a stream that fails three times in a row is broken, or there is no network
const STREAK_MS = 60_000; // a minute of good play past the failure, and the next one counts anew

const reloadPosition = ({ talk, session }: Playback) => talk.positionMs || session.progress.getState().positionMsLocal;

/** A new view goes on where the failed one stood. */
export function reload(playback: Playback): void {
  const positionMs = reloadPosition(playback);
  if (positionMs > 0) playback.address.restoreMs ??= positionMs;
  reloadView(playback);
}

/** Loads the same source again, twice at most; after that the player rests until the network returns. */
export function takeFailure(playback: Playback, payload: VideoError): void {
  show(playback, { isBuffering: false });
  const { address, advance, talk } = playback;
  address.hasFailed = true;
  if (advance?.isLoading) {
    advance.isLoading = false;
    playback.session.view?.exitPictureInPicture();
    const { source } = playback.session.ui.getState();
    ErrorTracker.logError('MediaPlayerHls.backgroundAdvanceFailed', payload, { source });
  }
  address.failurePositionMs = reloadPosition(playback);
  const { retryAttempts: attempt } = address;
  ErrorTracker.logError('MediaPlayerHLS playback error', { videoId: talk.videoId, attempt, payload });
  if (attempt >= MAX_RETRIES) {
    address.timers.stop('retry');
    update(playback.session.ui, { hasFailed: true });
    return;
  }
  address.retryAttempts++;
  address.timers.start('retry', RETRY_MS, () => {
    if (address.hasFailed) reload(playback);
  });
}

export function endFailureStreak({ address }: Playback, positionMs: number): void {
  const { failurePositionMs } = address;
  if (failurePositionMs !== undefined && positionMs - failurePositionMs > STREAK_MS) forgetFailures(address);
}

function forgetFailures(address: PlayingAddress): void {
  address.retryAttempts = 0;
  address.failurePositionMs = undefined;
}

/** The network is back, or somebody presses play: a player that had given up tries again. */
export function startAfresh(playback: Playback): void {
  const { address } = playback;
  if (!address.hasFailed) return;
  address.hasFailed = false;
  update(playback.session.ui, { hasFailed: false });
  forgetFailures(address);
  reload(playback);
}
