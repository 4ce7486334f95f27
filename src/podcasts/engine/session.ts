// What the listener and the app do to a listening, as far as it isn't a seek.
import { appState } from '@/platform/appState';
import type { AppState } from '@/platform/appState/types';
import type { AudioPlaybackState } from '@/platform/audioPlayer/types';
import { keepQueue } from './advance';
import { logPlayback } from './events';
import { beginEpisode, type Playback } from './playback';
import { endRest, reloadEpisode } from './recovery';
import { replay } from './seeking';

/** An advance that hasn't loaded by then, with nobody looking, begins anew when the listener returns. */
const ADVANCE_PATIENCE_MS = 5_000;

/** Takes in what has become of the session since the last look; without a change it does nothing. */
export function followSession(playback: Playback): void {
  const { source, audioData, nextAudioData, playbackSpeed, isPlayingLocal } = playback.session.ui.getState();
  const { episode } = playback;
  const isSameAddress = source === episode?.uri;
  if (!isSameAddress) {
    if (source !== playback.advance?.uri) playback.advance = undefined;
    beginEpisode(playback);
  } else if (episode && (audioData?.episodeId || source) !== episode.key) {
    // Two episodes with one address: the player sees no difference.
    reloadEpisode(playback);
  }
  playback.redirects.follow({ source, nextUri: nextAudioData?.uri, isPlaying: isPlayingLocal });
  if (playbackSpeed !== playback.playbackSpeed) {
    playback.playbackSpeed = playbackSpeed;
    playback.reports.cancel();
  }
  // Whichever control asked for it: from its end an episode can only begin anew.
  if (isPlayingLocal && playback.shown.getState().hasEnded) replay(playback);
  if (isPlayingLocal) endRest(playback);
  else if (!playback.rest) playback.unheardSince = undefined;
  keepQueue(playback);
}

export function togglePlay(playback: Playback): void {
  const { isPlayingLocal, setIsPlayingLocal } = playback.session.ui.getState();
  if (isPlayingLocal) logPlayback(playback, 'logPlayerPausedEvent');
  setIsPlayingLocal(!isPlayingLocal);
}

const isMeantToPlay = ({ session }: Playback) => {
  const { isPlayingLocal, showPlaybackSpeedPicker } = session.ui.getState();
  return isPlayingLocal && !showPlaybackSpeedPicker;
};

export function takeAppState(playback: Playback, next: AppState): void {
  if (next === 'active') takeReturn(playback);
  else playback.leftAtMs ??= Date.now();
  keepQueue(playback);
}

/** Brings together what the player did while nobody looked and what the session thinks. */
function takeReturn(playback: Playback): void {
  const { leftAtMs, advance, player, session } = playback;
  playback.leftAtMs = undefined;
  // By the clock: timers rest while the app is out of sight.
  const limitMs = (advance?.atMs ?? Number.POSITIVE_INFINITY) + ADVANCE_PATIENCE_MS;
  if (leftAtMs !== undefined && leftAtMs <= limitMs && Date.now() >= limitMs) {
    playback.advance = undefined;
    reloadEpisode(playback);
  } else if (playback.stoppedInBackground) {
    playback.stoppedInBackground = false;
    session.ui.getState().setIsPlayingLocal(false);
  } else if (isMeantToPlay(playback) && player && playback.isLoaded && !playback.queuedNextUri) {
    // Else the last second would be heard twice.
    playback.reports.flush();
    playback.isResyncing = true;
    player.seek(playback.positionMs / 1000);
  }
}

export function takePlaybackState(playback: Playback, { isPlaying, isSeeking }: AudioPlaybackState): void {
  if (isSeeking) return;
  const hasStopped = !isPlaying && isMeantToPlay(playback);
  if (playback.isResyncing) {
    playback.isResyncing = false;
    playback.stoppedInBackground = false;
    if (hasStopped) playback.session.ui.getState().setIsPlayingLocal(false);
  } else if (appState.current() !== 'active' && playback.isLoaded) {
    playback.stoppedInBackground = hasStopped;
  }
}
