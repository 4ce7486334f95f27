import { isFresh } from '@/core/isFresh';
import { appState } from '@/platform/appState';
import { FAILURE_STREAK_MS, GOES_ON_MS } from '../rules';
import { update } from '../session/storeFields';
import { type Playback, type PlayingAddress, reloadView } from './playback';
import { describePresent } from './sources';

export const reloadPosition = ({ talk, session }: Playback) =>
  talk.positionMs || session.progress.getState().positionMsLocal;

/** Goes on where the failed view stood: in a new one, or in place where nobody looks and no new view would come. */
export function reload(playback: Playback): void {
  const positionMs = reloadPosition(playback);
  if (positionMs > 0) playback.address.restoreMs ??= positionMs;
  if (appState.current() === 'active') reloadView(playback);
  else loadInPlace(playback);
}

export function loadInPlace({ session, advance }: Playback): void {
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

export function endFailureStreak({ address }: Playback, positionMs: number): void {
  const { failurePositionMs } = address;
  if (failurePositionMs !== undefined && positionMs - failurePositionMs > FAILURE_STREAK_MS) forgetFailures(address);
}

function forgetFailures(address: PlayingAddress): void {
  address.retryAttempts = 0;
  address.failurePositionMs = undefined;
}

/**
 * What broke off out of sight goes on by itself only for a while. Whatever brings it back later, the network, the app or
 * a file, it rests until somebody presses play. True for a talk that now rests.
 */
export function restIfUnheard({ address, session }: Playback): boolean {
  const { unheardSince } = address;
  if (unheardSince === undefined || isFresh(unheardSince, GOES_ON_MS)) return false;
  session.ui.getState().setIsPlayingLocal(false);
  return true;
}

/** What sounds is paused by the player itself; what waits for the network must not begin from the loudspeaker. */
export function takeHeadphonesOut({ address, load, session }: Playback): void {
  if (address.hasFailed || load.isStalled) session.ui.getState().setIsPlayingLocal(false);
}

export function takeNetworkReturn(playback: Playback): void {
  if (playback.address.hasFailed && !restIfUnheard(playback)) tryAgain(playback);
}

/** Somebody presses play: a player that had given up tries again. */
export function startAfresh(playback: Playback): void {
  const { address } = playback;
  if (!address.hasFailed) return;
  address.unheardSince = undefined;
  tryAgain(playback);
}

function tryAgain(playback: Playback): void {
  playback.address.hasFailed = false;
  update(playback.session.ui, { hasGivenUp: false });
  forgetFailures(playback.address);
  reload(playback);
}
