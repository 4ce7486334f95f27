// From the end of one episode to the next. On its open page the engine goes on by itself; where nobody looks, the player
// is given the next episode beforehand and goes on without a gap.
import { usePodcastInfoStore } from '@/account/stores/progress';
import { useUserSettingsStore } from '@/account/stores/settings';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { appState } from '@/platform/appState';
import type { AudioQueueAdvance } from '@/platform/audioPlayer/types';
import { PLAYER_MODE } from '@/player/playerMode';
import { toNextAudioData, toPlayingAudioData, toSourceMetadata } from './episodeRecords';
import { logPlayback } from './events';
import { beginEpisode, type Playback, publishDuration, publishPosition, show } from './playback';
import { reloadEpisode } from './recovery';

/** The episode was heard to its end. */
function finishEpisode(playback: Playback): void {
  if (!playback.episode || playback.isAstray) return;
  usePodcastInfoStore.getState().progressSet(playback.episode.key, 1);
  logPlayback(playback, 'logPlayerCompleteEvent', { progress: 1 });
}

/** Everything that names the playing episode, in one turn. */
function moveTo(playback: Playback, index: number): void {
  const session = playback.session.ui.getState();
  const item = session.playlist[index];
  if (!item) return;
  session.setCurrentIndex(index);
  session.setAudioData(toPlayingAudioData(toNextAudioData(item)));
  session.setPlayerMetadata(item.metadata);
  session.setSource(item.mediaUrl);
  session.setIsPlayingLocal(true);
}

export function takeEnd(playback: Playback): void {
  const { session, reports, shown, episode } = playback;
  if (!episode || shown.getState().hasEnded) return;
  reports.cancel();
  finishEpisode(playback);
  show(playback, { isLoading: false, hasEnded: true });
  const { playlist, currentIndex, cleanState, setIsPlayingLocal } = session.ui.getState();
  if (!useUserSettingsStore.getState().autoplay) {
    cleanState();
    return;
  }
  const uri = playlist[currentIndex + 1]?.mediaUrl;
  if (!uri) {
    setIsPlayingLocal(false);
    publishPosition(playback, episode.durationMs ?? playback.positionMs);
    return;
  }
  playback.advance = { uri, atMs: Date.now() };
  moveTo(playback, currentIndex + 1);
  // The same address again makes no difference to the player, and any other none while the app isn't seen.
  if (uri === episode.uri || appState.current() !== 'active') reloadEpisode(playback);
  else beginEpisode(playback);
}

/** Gives the player its next episode, or takes it back, as far as that differs from what it has. */
export function keepQueue(playback: Playback): void {
  const { nextAudioData, playerMode, source } = playback.session.ui.getState();
  const isUnattended = playerMode === PLAYER_MODE.MINI || appState.current() !== 'active';
  const isWanted = useUserSettingsStore.getState().autoplay && isUnattended;
  const uri = isWanted ? nextAudioData?.uri : undefined;
  const { player, queuedNextUri } = playback;
  if (!uri || !nextAudioData) {
    if (!queuedNextUri) return;
    try {
      player?.clearQueuedNextSrc();
      playback.queuedNextUri = undefined;
    } catch (error) {
      ErrorTracker.logError('Podcast native queue clear failed', error);
    }
    return;
  }
  if (!player || !playback.isLoaded || uri === source || uri === queuedNextUri) return;
  try {
    player.queueNextSrc({ uri, metadata: toSourceMetadata(nextAudioData) });
    playback.queuedNextUri = uri;
    playback.wasQueued = true;
  } catch (error) {
    playback.queuedNextUri = undefined;
    playback.wasQueued = false;
    ErrorTracker.logError('Podcast native queue failed', error);
  }
}

/** The player went on by itself; the session follows. */
export function takeQueueAdvance(playback: Playback, { uri, durationSec }: AudioQueueAdvance): void {
  const { source, playlist, currentIndex } = playback.session.ui.getState();
  if (!uri || uri === source) return;
  if (!playback.wasQueued || playback.episode?.uri !== source) {
    ErrorTracker.logError('Podcast native advance ignored: stale queue', {
      uri,
      sourceUri: source,
      queuedFor: playback.episode?.uri,
    });
    return;
  }
  playback.reports.cancel();
  finishEpisode(playback);
  const index = playlist.findIndex((item, place) => place > currentIndex && item.mediaUrl === uri);
  if (index < 0) {
    playback.isAstray = true;
    playback.queuedNextUri = undefined;
    ErrorTracker.logError('Podcast native advance to an unknown episode', { uri, playlistSize: playlist.length });
    return;
  }
  moveTo(playback, index);
  beginEpisode(playback);
  publishDuration(playback, durationSec * 1000);
  show(playback, { isLoading: false });
  if (playback.episode) usePodcastInfoStore.getState().historySet(playback.episode.key);
}
