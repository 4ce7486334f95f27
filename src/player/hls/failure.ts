import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { appState } from '@/platform/appState';
import type { VideoError } from '@/platform/videoView/types';
import { playingUri, syncDubbedAudio } from '../session/dubbedAudio';
import { findKeptFile, playFromFile } from '../session/keptTalk';
import { update } from '../session/storeFields';
import { takeSource } from './loading';
import { isAstray, type Playback, show } from './playback';
import { loadInPlace, reload, reloadPosition } from './recovery';

const RETRY_MS = 2_000;
const MAX_RETRIES = 2; // a stream that fails three times in a row is broken, or there is no network

/** The talk was downloaded while its stream played: it goes on from the file. */
function goOnFromFile(playback: Playback): boolean {
  const uri = findKeptFile(playback.session);
  if (!uri || isAstray(playback)) return false;
  const isInSight = appState.current() === 'active';
  if (!isInSight) {
    // The running view loads it in place: a new one would come only with the app.
    const positionMs = reloadPosition(playback);
    if (positionMs > 0) playback.address.restoreMs ??= positionMs;
    playback.advance = { uri, isFollowed: false, isLoading: false };
  }
  playFromFile(playback.session, uri);
  takeSource(playback);
  if (!isInSight) loadInPlace(playback);
  return true;
}

/** The chosen voice has no stream: the talk goes on in its own. */
function goOnInOwnVoice(playback: Playback): boolean {
  const { session, address } = playback;
  if (isAstray(playback)) return false;
  session.missingVoice = address.uri;
  syncDubbedAudio(session);
  if (playingUri(session.ui.getState()) === address.uri) return false;
  takeSource(playback);
  if (appState.current() !== 'active') loadInPlace(playback);
  return true;
}

/** Loads the same source again, twice at most; after that the player rests until the network returns. */
export function takeFailure(playback: Playback, payload: VideoError): void {
  playback.reports.flush();
  const { address, advance, talk } = playback;
  address.hasFailed = true;
  if (appState.current() !== 'active') address.unheardSince ??= Date.now();
  if (advance?.isLoading) {
    advance.isLoading = false;
    playback.session.view?.exitPictureInPicture();
    const { source } = playback.session.ui.getState();
    ErrorTracker.logError('MediaPlayerHls.backgroundAdvanceFailed', payload, { source });
  }
  address.failurePositionMs = reloadPosition(playback);
  const { retryAttempts: attempt } = address;
  ErrorTracker.logError('MediaPlayerHLS playback error', { videoId: talk.videoId, attempt, payload });
  if (goOnFromFile(playback)) return;
  const isLast = attempt >= MAX_RETRIES;
  if (isLast && payload.isMissing && goOnInOwnVoice(playback)) return;
  // A talk that has yet to begin keeps its poster until the last try.
  show(playback, { isBuffering: !talk.hasStarted && !isLast, isReloading: false });
  if (isLast) {
    address.timers.stop('retry');
    update(playback.session.ui, { hasGivenUp: true });
    return;
  }
  address.retryAttempts++;
  address.timers.start('retry', RETRY_MS, () => {
    if (address.hasFailed) reload(playback);
  });
  if (appState.current() !== 'active') address.timers.finish('retry');
}
