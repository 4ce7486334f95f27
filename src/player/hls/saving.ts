import { useVideosProgressStore } from '@/account/stores/progress';
import { useUserStore } from '@/account/stores/user';
import { PROGRESS_TRACKING_FLOOR_MS, shouldFlushProgress, stretchOf } from '../rules';
import { isLength, type PlayingTalk } from './playback';

/** A player may close only after its user has left: nobody else gets what it still reports. */
function isOfSomebodyElse({ watchedInEpoch }: PlayingTalk): boolean {
  return watchedInEpoch !== undefined && watchedInEpoch !== useUserStore.getState().clearUserDataEpoch;
}

function save(talk: PlayingTalk, videoId: number, fraction: number): void {
  if (isOfSomebodyElse(talk)) return;
  useVideosProgressStore.getState().videoProgressSet(String(videoId), Math.min(1, Math.max(0, fraction)));
  talk.savedStretch = stretchOf(talk.positionMs);
}

/** Once a talk, and again when a guest signs in while it plays. */
function recordWatch(talk: PlayingTalk, videoId: number): void {
  const { owner, clearUserDataEpoch, handleEngagement } = useUserStore.getState();
  if (talk.watchedBy === owner || isOfSomebodyElse(talk)) return;
  talk.watchedBy = owner;
  talk.watchedInEpoch = clearUserDataEpoch;
  void handleEngagement(String(videoId), 'watch');
}

/** Stores the position at 5 seconds and in each other stretch. */
export function saveProgressDuringPlay(talk: PlayingTalk): void {
  const { videoId, positionMs, durationMs } = talk;
  if (videoId === undefined || !isLength(durationMs) || positionMs < PROGRESS_TRACKING_FLOOR_MS) return;
  if (stretchOf(positionMs) === talk.savedStretch) return;
  save(talk, videoId, positionMs / durationMs);
  recordWatch(talk, videoId);
}

/** Stores the position now: somebody paused, left or closed the player. */
export function flushProgress(talk: PlayingTalk): void {
  const { videoId, positionMs, durationMs } = talk;
  if (videoId === undefined || !isLength(durationMs)) return;
  if (shouldFlushProgress({ videoId, positionMs, durationMs })) save(talk, videoId, positionMs / durationMs);
}

export function saveAsWatched(talk: PlayingTalk): void {
  if (talk.videoId === undefined) return;
  save(talk, talk.videoId, 1);
  recordWatch(talk, talk.videoId);
}
