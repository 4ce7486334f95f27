// What the player tells, from the load of an episode to its last second.
import { usePodcastInfoStore } from '@/account/stores/progress';
import type { AudioProgress } from '@/platform/audioPlayer/types';
import { NEAR_END, SEEK_TOLERANCE_MS, stretchOf } from '@/player/rules';
import { keepQueue } from './advance';
import { logPlayback, logStartOnce } from './events';
import { type Playback, publishDuration, publishPosition, show } from './playback';
import { endSilence, noteSilence, takeLockScreenPlay } from './recovery';
import { resume } from './seeking';

const SEEK_PATIENCE_MS = 1_500;

export function takeLoadStart(playback: Playback): void {
  playback.isLoaded = false;
  show(playback, { isLoading: true, hasEnded: false });
  takeLockScreenPlay(playback);
  noteSilence(playback);
}

/** A stall in the middle of an episode covers nothing. */
export function takeBuffering(playback: Playback, isBuffering: boolean): void {
  if (!playback.isLoaded) show(playback, { isLoading: isBuffering });
  else if (isBuffering) noteSilence(playback);
  else endSilence(playback);
}

export function takeLoad(playback: Playback, durationSec: number): void {
  const { episode } = playback;
  if (!episode || playback.isAstray) return;
  publishDuration(playback, durationSec * 1000);
  usePodcastInfoStore.getState().historySet(episode.key);
  playback.nearEndSent = false;
  logStartOnce(playback);
  resume(playback);
  playback.redirects.takeLoad();
  playback.advance = undefined;
  playback.isLoaded = true;
  endSilence(playback);
  show(playback, { isLoading: false });
  keepQueue(playback);
}

/** About once a second of the episode, by the throttle of `playback.reports`. */
export function handleProgress(playback: Playback, { currentTimeSec, seekableDurationSec }: AudioProgress): void {
  const { episode } = playback;
  if (!episode || !playback.isLoaded || playback.isAstray || playback.shown.getState().hasEnded) return;
  const positionMs = currentTimeSec * 1000;
  if (isBeforeSeek(playback, positionMs)) return;
  playback.seek = undefined;
  if (!episode.durationMs) publishDuration(playback, seekableDurationSec * 1000);
  if (playback.isResumeDue && resume(playback, positionMs)) return;
  publishPosition(playback, positionMs);
  if (episode.durationMs)
    saveProgress(playback, episode.key, Math.min(1, Math.max(0, positionMs / episode.durationMs)));
}

/** While a seek is under way, reports far from its target are those of the place it left. */
function isBeforeSeek({ seek }: Playback, positionMs: number): boolean {
  if (!seek || Date.now() - seek.issuedAtMs >= SEEK_PATIENCE_MS) return false;
  return Math.abs(positionMs - seek.targetMs) >= SEEK_TOLERANCE_MS;
}

function saveProgress(playback: Playback, key: string, fraction: number): void {
  const stretch = stretchOf(playback.positionMs);
  if (stretch !== playback.savedStretch) {
    playback.savedStretch = stretch;
    usePodcastInfoStore.getState().progressSet(key, fraction);
  }
  if (!playback.nearEndSent && fraction >= NEAR_END) {
    playback.nearEndSent = true;
    logPlayback(playback, 'logPlayer95ProgressTimeEvent', { progress: NEAR_END });
  }
}
