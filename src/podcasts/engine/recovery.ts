// An episode that can't be had, or no longer: it rests until somebody presses play, or the network is back soon.
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { isFresh } from '@/core/isFresh';
import { appState } from '@/platform/appState';
import type { AudioPlayerProps } from '@/platform/audioPlayer/types';
import { GOES_ON_MS } from '@/player/rules';
import { isWithinReach, tellOffline } from '@/player/withinReach';
import { beginEpisode, loadEpisode, type Playback, show } from './playback';

const isMeantToPlay = ({ session }: Playback) => session.ui.getState().isPlayingLocal;

/** Nobody waits for it any more. By the clock: timers rest while the phone sleeps. */
const isLate = ({ unheardSince }: Playback) => typeof unheardSince === 'number' && !isFresh(unheardSince, GOES_ON_MS);

/** A sign-in's pages hide the player: what began behind them could not be paused. */
const isHidden = ({ session }: Playback) => session.ui.getState().isOnAuthScreen;

/** It was to sound, and doesn't. */
export function noteSilence(playback: Playback): void {
  if (isMeantToPlay(playback)) playback.unheardSince ??= Date.now();
}

/** What sounds or stalls is paused by the player itself; what waits for the network must not begin from the loudspeaker. */
export function takeHeadphonesOut(playback: Playback): void {
  if (playback.unheardSince !== undefined) playback.unheardSince = 'unplugged';
}

/** Out of sight one that rests begins to load for nobody but the play button of the lock screen. */
export function takeLockScreenPlay(playback: Playback): void {
  if (!playback.rest || appState.current() === 'active') return;
  playback.rest = undefined;
  playback.unheardSince = undefined;
  playback.session.ui.getState().setIsPlayingLocal(true);
}

/** It can sound, perhaps so late that nobody waits for it any more. */
export function endSilence(playback: Playback): void {
  const wasLate = isLate(playback);
  playback.rest = undefined;
  playback.unheardSince = undefined;
  if (wasLate) playback.session.ui.getState().setIsPlayingLocal(false);
}

/** The player has tried several times by then. */
export function takeFailure(playback: Playback, error: Parameters<AudioPlayerProps['onError']>[0]): void {
  playback.reports.flush();
  playback.hasFailed = true;
  playback.isLoaded = false;
  // Another load begins with an empty queue.
  playback.queuedNextUri = undefined;
  show(playback, { isLoading: false });
  const { key, uri } = playback.episode ?? {};
  const resolvedUri = playback.redirects.playable(uri);
  ErrorTracker.logError('Podcast playback error', { episodeId: key, uri, resolvedUri, error });
  playback.redirects.takeFailure();
  rest(playback);
  // It had played on for a while from what it had.
  if (playback.hasNetworkReturned && isWithinReach(uri)) takeConnection(playback);
}

/** The controls offer to play: one press loads the episode, and so does the network if it is back soon. */
function rest(playback: Playback): void {
  noteSilence(playback);
  // One that rests already was tried in vain on the return to the app: who waited for the network still does.
  playback.rest ??= isMeantToPlay(playback) ? 'until network' : 'until play';
  // A return to the app would load it at once, and forget that it was to sound.
  playback.advance = undefined;
  playback.session.ui.getState().setIsPlayingLocal(false);
}

/** Somebody pressed play, wherever that was. */
export function endRest(playback: Playback): void {
  if (!playback.rest) return;
  playback.rest = undefined;
  playback.unheardSince = undefined;
  if (isWithinReach(playback.episode?.uri)) {
    loadEpisode(playback);
    return;
  }
  tellOffline();
  rest(playback);
}

export function takeConnection(playback: Playback): void {
  playback.hasNetworkReturned = true;
  if (playback.rest !== 'until network' || playback.unheardSince === 'unplugged') return;
  if (isLate(playback) || isHidden(playback)) return;
  playback.rest = undefined;
  playback.session.ui.getState().setIsPlayingLocal(true);
  loadEpisode(playback);
}

/** The same episode from its beginning, which makes no difference to its player otherwise. */
export function reloadEpisode(playback: Playback): void {
  beginEpisode(playback);
  loadEpisode(playback);
}
