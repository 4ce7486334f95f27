import type { StoreApi } from 'zustand';
import { IMediaPlayerPlaybackState } from '@/core/enums';
import { newTalk } from '../hls/playback';
import { flushProgress, saveAsWatched, saveProgressDuringPlay } from '../hls/saving';
import { isResumable } from '../rules';
import type { VideoPlayerProgress, VideoPlayerUI, VideoSession } from '../session/types';

const ECHO_MS = 1_000; // what a player tells so soon after a pause was asked for, it did before

/** Where the talk goes on: at the second where it is, or else at the part of it where it was left before. */
export function findBeginning({ ui, progress, resume }: VideoSession) {
  const { positionMsLocal, durationMs } = progress.getState();
  if (durationMs && positionMsLocal > 0)
    return { startSec: isResumable(positionMsLocal / durationMs) ? positionMsLocal / 1000 : 0 };
  return { initialProgress: resume && resume.videoId === ui.getState().videoData?.videoId ? resume.progress : 0 };
}

/** Keeps the session and the stored position up to date with one talk's embedded player. */
export function createYoutubeTalk(ui: StoreApi<VideoPlayerUI>, progress: StoreApi<VideoPlayerProgress>) {
  const talk = newTalk(ui.getState().videoData?.videoId);
  let hasEnded = false;
  let isPaused = false;
  let pausedAt = Number.NEGATIVE_INFINITY;

  return {
    talk,
    takeDuration(durationSec: number) {
      talk.durationMs = durationSec * 1000;
      progress.getState().setDurationMs(talk.durationMs);
    },
    takeTime(timeSec: number) {
      // Until it has moved, a player may tell 0 wherever it is to begin.
      if (timeSec > 0) talk.hasStarted = true;
      if (!talk.hasStarted) return;
      talk.positionMs = timeSec * 1000;
      progress.getState().setPositionMsLocal(talk.positionMs);
      // The player goes on telling its time after the end, and would take the talk's mark as watched away.
      if (!hasEnded) saveProgressDuringPlay(talk);
    },
    takeState(state: IMediaPlayerPlaybackState) {
      // A paused player may still load.
      if (state !== IMediaPlayerPlaybackState.BUFFERING) isPaused = state === IMediaPlayerPlaybackState.PAUSED;
      if (state === IMediaPlayerPlaybackState.ENDED) {
        hasEnded = true;
        saveAsWatched(talk);
      } else if (state === IMediaPlayerPlaybackState.PAUSED) {
        if (!hasEnded) flushProgress(talk);
      } else if (state === IMediaPlayerPlaybackState.PLAYING) {
        hasEnded = false;
        // Played on in the player itself: else the session's next pause would change nothing, and not be heard.
        if (performance.now() - pausedAt > ECHO_MS) ui.getState().setIsPlayingLocal(true);
      }
    },
    /** The session wants the talk to rest. */
    takePause() {
      pausedAt = performance.now();
    },
    /**
     * The player goes, and may come back: one that was paused with its own controls then rests. Only now, since it also
     * tells of a pause with each seek.
     */
    leave() {
      const { videoData, setIsPlayingLocal } = ui.getState();
      if (isPaused && videoData?.videoId === talk.videoId) setIsPlayingLocal(false);
    },
  };
}
