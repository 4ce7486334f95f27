import { usePodcastInfoStore } from '@/account/stores/progress';
import { clampSeekSeconds, isResumable } from '@/player/rules';
import { logPlayback } from './events';
import { type Playback, publishPosition, show } from './playback';

const SKIP_SEC = 10;
/** An episode that has played on by itself for longer is not pulled back to its stored place. */
const RESUME_WITHIN_MS = 5_000;

/** Moves the player; the position shows the target at once. */
function seekPlayer(playback: Playback, timeSec: number): void {
  const targetMs = Math.floor(timeSec * 1000);
  playback.reports.cancel();
  playback.seek = { targetMs, issuedAtMs: Date.now() };
  try {
    playback.player?.seek(timeSec);
  } catch {
    // A player that can't seek now goes there when it loads.
  }
  publishPosition(playback, targetMs);
}

/** Every seek of the listener, on the page and on the device's own controls. */
export function seekTo(playback: Playback, timeSec: number): void {
  seekPlayer(playback, clampSeekSeconds(timeSec, (playback.episode?.durationMs ?? 0) / 1000));
  show(playback, { hasEnded: false });
}

export const seekBy = (playback: Playback, differenceSec: number): void =>
  seekTo(playback, playback.positionMs / 1000 + differenceSec);

export function skip(playback: Playback, direction: 1 | -1): void {
  const differenceSec = direction * SKIP_SEC;
  logPlayback(playback, 'logPlayerScrubEvent', { scrub_direction: differenceSec });
  seekBy(playback, differenceSec);
}

/** The player tells where it landed. */
export function confirmSeek(playback: Playback, positionMs: number): void {
  if (!Number.isFinite(positionMs)) return;
  playback.seek = undefined;
  publishPosition(playback, Math.floor(positionMs));
}

/** The episode again, from its beginning. */
export function replay(playback: Playback): void {
  show(playback, { hasEnded: false });
  seekPlayer(playback, 0);
  playback.session.ui.getState().setIsPlayingLocal(true);
}

/** Where an episode goes on; undefined for its beginning. */
export function savedResumeTargetSec(fraction: unknown, durationSec: number): number | undefined {
  return durationSec > 0 && isResumable(fraction) ? clampSeekSeconds(durationSec * fraction, durationSec) : undefined;
}

/** Takes the episode up where it was left, or where its player failed; false when it plays on where it is. */
export function resume(playback: Playback, reachedMs = 0): boolean {
  const { episode, hasFailed, isResumeDue, positionMs } = playback;
  if (!episode?.durationMs) return false;
  const durationSec = episode.durationMs / 1000;
  playback.hasFailed = false;
  playback.isResumeDue = false;
  let targetSec: number | undefined;
  if (hasFailed && positionMs > 0) {
    targetSec = clampSeekSeconds(positionMs / 1000, durationSec);
  } else if (isResumeDue && reachedMs <= RESUME_WITHIN_MS) {
    targetSec = savedResumeTargetSec(usePodcastInfoStore.getState().progress[episode.key], durationSec);
  }
  if (targetSec === undefined) return false;
  seekPlayer(playback, targetSec);
  return true;
}
