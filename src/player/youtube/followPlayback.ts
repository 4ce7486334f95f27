import { withTimeout } from '@/core/withTimeout';
import type { YoutubeFrameHandle } from '@/platform/youtubePlayer/types';
import { isResumable } from '../rules';

export interface PlaybackListeners {
  onChangePlaybackDuration(report: { readonly duration: number }): void;
  /** `currentProgress` from 0 to 1; not a number while the length isn't known. */
  onProgress(report: { readonly currentTime: number; readonly currentProgress: number }): void;
  /** The talk begins at its start. */
  onStart(): void;
}

export interface FollowedPlayback {
  /** Settles when the length is known and the talk has been taken to where it was left, or after a moment without it. */
  readonly prepared: Promise<unknown>;
  stop(): void;
}

const POLL_MS = 250;
const LONGEST_WAIT_MS = 500; // a player may learn the length only by playing

/** Asks a player that is ready for its time, over and over. Any answer may fail, come late or never come. */
export function followPlayback(
  player: YoutubeFrameHandle,
  initialProgress: number | undefined,
  listeners: PlaybackListeners,
): FollowedPlayback {
  let duration = 0;
  let hasStarted = false;
  let isOver = false;

  const learnDuration = async () => {
    const answer = await player.getDuration();
    if (isOver || duration > 0 || !(answer > 0)) return;
    duration = answer;
    listeners.onChangePlaybackDuration({ duration });
    if (isResumable(initialProgress)) player.seek(duration * initialProgress);
  };
  const learnTime = async () => {
    const time = await player.getCurrentTime();
    if (isOver) return;
    if (!hasStarted && time < 0.1) listeners.onStart();
    hasStarted = true;
    const currentTime = Math.round(time * 10) / 10;
    listeners.onProgress({ currentTime, currentProgress: currentTime / duration });
  };
  const ignoreFailure = () => {};

  const timer = setInterval(() => {
    if (duration === 0) learnDuration().catch(ignoreFailure);
    learnTime().catch(ignoreFailure);
  }, POLL_MS);
  return {
    prepared: withTimeout(learnDuration(), LONGEST_WAIT_MS).catch(ignoreFailure),
    stop() {
      isOver = true;
      clearInterval(timer);
    },
  };
}
