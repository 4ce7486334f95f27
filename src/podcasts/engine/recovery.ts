// An episode that can't be had, or no longer: it is asked for again, and rests when that doesn't help.
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { isFresh } from '@/core/isFresh';
import { appState } from '@/platform/appState';
import type { AudioPlayerProps } from '@/platform/audioPlayer/types';
import { FAILURE_STREAK_MS, GOES_ON_MS } from '@/player/rules';
import { isWithinReach, tellOffline } from '@/player/withinReach';
import { beginEpisode, loadEpisode, type Playback, show } from './playback';

const RETRY_MS = 2_000;
const MAX_RETRIES = 2; // an address that fails three times in a row is dead, or there is no network
const LOAD_LIMIT_MS = 15_000; // a host that takes the request and says nothing never fails by itself

/** Until the episode has loaded; anew with all that comes of it, where the player tells. */
export function watchLoad(playback: Playback): void {
  noteSilence(playback);
  playback.timers.start('load', LOAD_LIMIT_MS, () => {
    // Asking a silent host again would take as long each time.
    playback.retries = MAX_RETRIES;
    takeFailure(playback, { message: 'The episode does not load' });
  });
}

const isMeantToPlay = ({ session }: Playback) => session.ui.getState().isPlayingLocal;

/** Whether somebody still waits for it. By the clock: timers rest while the phone sleeps. */
const isAwaited = ({ unheardSince }: Playback) => unheardSince === undefined || isFresh(unheardSince, GOES_ON_MS);

/** A sign-in's pages hide the player: what began behind them could not be paused. */
const isHidden = ({ session }: Playback) => session.ui.getState().isOnAuthScreen;

/** It was to sound, and doesn't. */
export function noteSilence(playback: Playback): void {
  if (isMeantToPlay(playback)) playback.unheardSince ??= Date.now();
}

/** It can sound, perhaps after it was given up, or so late that nobody waits for it any more. */
export function endSilence(playback: Playback): void {
  const { setIsPlayingLocal } = playback.session.ui.getState();
  const wasGivenUp = playback.rest === 'until network';
  const isLate = !isAwaited(playback);
  playback.rest = undefined;
  playback.unheardSince = undefined;
  if (isLate) setIsPlayingLocal(false);
  else if (wasGivenUp && !isHidden(playback)) setIsPlayingLocal(true);
}

export function takeFailure(playback: Playback, error: Parameters<AudioPlayerProps['onError']>[0]): void {
  playback.reports.flush();
  playback.hasFailed = true;
  playback.failurePositionMs = playback.positionMs;
  playback.isLoaded = false;
  noteSilence(playback);
  // Another load begins with an empty queue.
  playback.queuedNextUri = undefined;
  show(playback, { isLoading: false });
  const { key, uri } = playback.episode ?? {};
  const resolvedUri = playback.redirects.playable(uri);
  ErrorTracker.logError('Podcast playback error', { episodeId: key, uri, resolvedUri, error });
  playback.redirects.takeFailure();
  playback.timers.stop('load');
  if (playback.retries >= MAX_RETRIES || !isMeantToPlay(playback) || !isWithinReach(uri)) {
    rest(playback);
    return;
  }
  playback.retries++;
  playback.timers.start('retry', RETRY_MS, () =>
    isMeantToPlay(playback) && isAwaited(playback) ? loadEpisode(playback) : rest(playback),
  );
  if (appState.current() !== 'active') playback.timers.finish('retry');
}

export function endFailureStreak(playback: Playback): void {
  const { positionMs, failurePositionMs } = playback;
  if (failurePositionMs === undefined || positionMs - failurePositionMs <= FAILURE_STREAK_MS) return;
  playback.retries = 0;
  playback.failurePositionMs = undefined;
}

/** The controls offer to play: one press loads the episode, and so does the network if it is back soon. */
function rest(playback: Playback): void {
  playback.rest = isMeantToPlay(playback) ? 'until network' : 'until play';
  // A return to the app would load it at once, and forget that it was to sound.
  playback.advance = undefined;
  playback.session.ui.getState().setIsPlayingLocal(false);
}

/** Somebody pressed play, wherever that was. */
export function endRest(playback: Playback): void {
  if (!playback.rest) return;
  playback.unheardSince = undefined;
  loadAfresh(playback);
}

function loadAfresh(playback: Playback): void {
  playback.rest = undefined;
  playback.retries = 0;
  loadEpisode(playback);
}

/** Play was pressed where nothing can come: the listener is told, and hears the episode if the network is back soon. */
export function takeVainPlay(playback: Playback): boolean {
  const { source } = playback.session.ui.getState();
  if (playback.isLoaded || isWithinReach(source)) return false;
  tellOffline();
  playback.unheardSince = Date.now();
  playback.rest = 'until network';
  return true;
}

export function takeConnection(playback: Playback): void {
  if (playback.rest !== 'until network' || !isAwaited(playback) || isHidden(playback)) return;
  playback.session.ui.getState().setIsPlayingLocal(true);
  loadAfresh(playback);
}

/** The same episode from its beginning, which makes no difference to its player otherwise. */
export function reloadEpisode(playback: Playback): void {
  beginEpisode(playback);
  loadEpisode(playback);
}
