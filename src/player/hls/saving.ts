import { useVideosProgressStore } from '@/account/stores/progress';
import { useUserStore } from '@/account/stores/user';
import { PROGRESS_TRACKING_FLOOR_MS, shouldFlushProgress } from '../rules';
import { isLength, type Playback } from './playback';

const BUCKET_MS = 10_000; // often enough to lose little when the app is killed, seldom enough for the storage

/** What it takes to store a talk's position, whichever player it plays in. */
type SavedPlayback = Pick<Playback, 'talk' | 'lastSavedBucket' | 'watchRecorded'>;

const bucketOf = (positionMs: number) => Math.floor(positionMs / BUCKET_MS);

function save(playback: SavedPlayback, videoId: number, fraction: number): void {
  useVideosProgressStore.getState().videoProgressSet(String(videoId), Math.min(1, Math.max(0, fraction)));
  playback.lastSavedBucket = bucketOf(playback.talk.positionMs);
}

function recordWatchOnce(playback: SavedPlayback, videoId: number): void {
  if (playback.watchRecorded) return;
  playback.watchRecorded = true;
  void useUserStore.getState().handleEngagement(String(videoId), 'watch');
}

/** Stores the position at 5 seconds and on entering each other stretch of 10, also backwards. */
export function saveProgressDuringPlay(playback: SavedPlayback): void {
  const { videoId, positionMs, durationMs } = playback.talk;
  if (videoId === undefined || !isLength(durationMs) || positionMs < PROGRESS_TRACKING_FLOOR_MS) return;
  if (bucketOf(positionMs) === playback.lastSavedBucket) return;
  save(playback, videoId, positionMs / durationMs);
  recordWatchOnce(playback, videoId);
}

/** Stores the position now: somebody paused, left or closed the player. */
export function flushProgress(playback: SavedPlayback): void {
  const { videoId, positionMs, durationMs } = playback.talk;
  if (videoId === undefined || !isLength(durationMs)) return;
  if (shouldFlushProgress({ videoId, positionMs, durationMs })) save(playback, videoId, positionMs / durationMs);
}

export function saveAsWatched(playback: SavedPlayback): void {
  const { videoId } = playback.talk;
  if (videoId === undefined) return;
  save(playback, videoId, 1);
  recordWatchOnce(playback, videoId);
}
