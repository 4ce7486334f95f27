// An episode that can't be had, or no longer: it is asked for again, and rests when that doesn't help.
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { appState } from '@/platform/appState';
import type { AudioPlayerProps } from '@/platform/audioPlayer/types';
import { FAILURE_STREAK_MS } from '@/player/rules';
import { beginEpisode, loadEpisode, type Playback, show } from './playback';

const RETRY_MS = 2_000;
const MAX_RETRIES = 2; // an address that fails three times in a row is dead, or there is no network
const LOAD_LIMIT_MS = 15_000; // a host that takes the request and says nothing never fails by itself

/** Until the episode has loaded. */
export function watchLoad(playback: Playback): void {
  playback.timers.start('load', LOAD_LIMIT_MS, () => {
    // Asking a silent host again would take as long each time.
    playback.retries = MAX_RETRIES;
    takeFailure(playback, { message: 'The episode does not load' });
  });
}

const isMeantToPlay = ({ session }: Playback) => session.ui.getState().isPlayingLocal;

export function takeFailure(playback: Playback, error: Parameters<AudioPlayerProps['onError']>[0]): void {
  playback.reports.flush();
  playback.hasFailed = true;
  playback.failurePositionMs = playback.positionMs;
  playback.isLoaded = false;
  // Another load begins with an empty queue.
  playback.queuedNextUri = undefined;
  show(playback, { isLoading: false });
  const { key, uri } = playback.episode ?? {};
  const resolvedUri = playback.redirects.playable(uri);
  ErrorTracker.logError('Podcast playback error', { episodeId: key, uri, resolvedUri, error });
  playback.redirects.takeFailure();
  playback.timers.stop('load');
  if (playback.retries >= MAX_RETRIES || !isMeantToPlay(playback)) {
    rest(playback);
    return;
  }
  playback.retries++;
  playback.timers.start('retry', RETRY_MS, () => (isMeantToPlay(playback) ? loadEpisode(playback) : rest(playback)));
  if (appState.current() !== 'active') playback.timers.finish('retry');
}

export function endFailureStreak(playback: Playback): void {
  const { positionMs, failurePositionMs } = playback;
  if (failurePositionMs === undefined || positionMs - failurePositionMs <= FAILURE_STREAK_MS) return;
  playback.retries = 0;
  playback.failurePositionMs = undefined;
}

/** The controls offer to play: one press loads the episode, and so does the returning network, if it was to sound. */
function rest(playback: Playback): void {
  playback.rest = isMeantToPlay(playback) ? 'until network' : 'until play';
  // A return to the app would load it at once, and forget that it was to sound.
  playback.advance = undefined;
  playback.session.ui.getState().setIsPlayingLocal(false);
}

/** Somebody pressed play, wherever that was. */
export function endRest(playback: Playback): void {
  if (!playback.rest) return;
  playback.rest = undefined;
  playback.retries = 0;
  loadEpisode(playback);
}

export function takeConnection(playback: Playback): void {
  if (playback.rest !== 'until network') return;
  playback.session.ui.getState().setIsPlayingLocal(true);
  endRest(playback);
}

/** The same episode from its beginning, which makes no difference to its player otherwise. */
export function reloadEpisode(playback: Playback): void {
  beginEpisode(playback);
  loadEpisode(playback);
}
