import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { appState } from '@/platform/appState';
import type { VideoError } from '@/platform/videoView/types';
import { FAILURE_STREAK_MS } from '../rules';
import { update } from '../session/storeFields';
import { type Playback, type PlayingAddress, reloadView, show } from './playback';
import { describePresent } from './sources';

const RETRY_MS = 2_000;
const MAX_RETRIES = 2; // a stream that fails three times in a row is broken, or there is no network

const reloadPosition = ({ talk, session }: Playback) => talk.positionMs || session.progress.getState().positionMsLocal;

/** Goes on where the failed view stood: in a new one, or in place where nobody looks and no new view would come. */
export function reload(playback: Playback): void {
  const positionMs = reloadPosition(playback);
  if (positionMs > 0) playback.address.restoreMs ??= positionMs;
  if (appState.current() === 'active') reloadView(playback);
  else loadInPlace(playback);
}

function loadInPlace({ session, advance }: Playback): void {
  const present = describePresent(session.ui.getState());
  if (!present) return;
  if (!advance || advance.isFollowed) {
    session.view?.load(present);
    return;
  }
  // The session names the next talk already, but not yet its address.
  advance.isLoading = true;
  session.view?.load({ ...present, uri: advance.uri });
}

/** Loads the same source again, twice at most; after that the player rests until the network returns. */
export function takeFailure(playback: Playback, payload: VideoError): void {
  playback.reports.flush();
  show(playback, { isBuffering: false, isReloading: false });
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
  if (appState.current() !== 'active') address.timers.finish('retry');
}

export function endFailureStreak({ address }: Playback, positionMs: number): void {
  const { failurePositionMs } = address;
  if (failurePositionMs !== undefined && positionMs - failurePositionMs > FAILURE_STREAK_MS) forgetFailures(address);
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
