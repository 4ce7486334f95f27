/**
 * What a player element remembers while it is mounted. Plain values, so that the many reports of a view redraw nothing;
 * the few that show are in `shown`. The functions beside this file each take one report or one wish and work on it.
 */

import { createStore, type StoreApi } from 'zustand';
import type { VideoProgress } from '@/platform/videoView/types';
import { scaleProgressIntervalMs } from '../progressInterval';
import type { VideoSession } from '../session/types';
import { createThrottle, type Throttle } from './throttle';

/**
 * Belongs together: a position is worth something only with the talk it was reached in. While one talk takes the place
 * of another, the session already tells of the new one.
 */
export interface PlayingTalk {
  readonly videoId: number | undefined;
  durationMs: number | undefined;
  /** The last position that counted. */
  positionMs: number;
}

export interface ViewTracks {
  /** The address in which they were found. */
  readonly uri: string | undefined;
  readonly languages: readonly string[];
  /** Told with the load, not after it. */
  readonly isLoad: boolean;
}

export interface ShownPlayback {
  /** The poster and a spinner lie over the picture, and there is no sound. */
  readonly isBuffering: boolean;
  /** The picture has begun to move. */
  readonly playbackReady: boolean;
  /** The subtitle tracks that the view found by itself. */
  readonly viewTracks: ViewTracks | undefined;
  /** The talk has ended, and the next one is offered. */
  readonly showWatchNext: boolean;
  /** Part of the view's identity: raising it makes a new view, which loads afresh. */
  readonly reloadKey: number;
}

export interface Playback {
  readonly session: VideoSession;
  readonly shown: StoreApi<ShownPlayback>;
  readonly reports: Throttle<VideoProgress>;
  talk: PlayingTalk;
  /** The latest reported time, for what must be exact to the moment. */
  readonly rawTimeMs: { current: number };

  /** Reports count only between a load and the next source. */
  isMediaLoaded: boolean;
  hasStartedPlayback: boolean;
  /** The stored position was taken up, or something better. */
  resumeApplied: boolean;
  /** A seek that the view has yet to confirm, and where it began. */
  pendingSeekTargetMs: number | undefined;
  seekOriginMs: number | undefined;
  /** To be sought at the next load. */
  pendingRestoreMs: number | undefined;

  /** Once a talk. */
  startLogged: boolean;
  nearEndLogged: boolean;
  completeLogged: boolean;
  watchRecorded: boolean;
  /** The 10-second stretch that was stored last. */
  lastSavedBucket: number;

  previousUri: string | undefined;
  previousSource: string | undefined;

  languageSeekPending: boolean;
  languageSwitchTimer: ReturnType<typeof setTimeout> | undefined;

  inError: boolean;
  retryAttempts: number;
  failurePositionMs: number | undefined;
  retryTimer: ReturnType<typeof setTimeout> | undefined;

  /** What the view gets ready to go on with. */
  queuedNextUri: string | undefined;
  /** What the view went on to without the session's source; when the session follows, the view stays. */
  keptUri: string | undefined;
  /** The view plays something else than the session's talk. */
  isAstray: boolean;
  isLoadingInPlace: boolean;
  advanceTimer: ReturnType<typeof setTimeout> | undefined;
  /** To be loaded again when the app returns. */
  pendingForegroundReload: boolean;
  closeTimer: ReturnType<typeof setTimeout> | undefined;

  /** Reached while the app was out of sight; shown when it returns. */
  deferredPositionMs: number | undefined;
  nudgeTimer: ReturnType<typeof setTimeout> | undefined;
}

export function createPlayback(
  session: VideoSession,
  handleProgress: (playback: Playback, report: VideoProgress) => void,
): Playback {
  const playback: Playback = {
    session,
    shown: createStore<ShownPlayback>(() => ({
      viewTracks: undefined,
      isBuffering: true,
      playbackReady: false,
      showWatchNext: false,
      reloadKey: 0,
    })),
    reports: createThrottle<VideoProgress>(
      (report) => handleProgress(playback, report),
      () => scaleProgressIntervalMs(session.ui.getState().playbackSpeed),
    ),
    talk: { videoId: undefined, durationMs: undefined, positionMs: 0 },
    rawTimeMs: { current: 0 },
    isMediaLoaded: false,
    hasStartedPlayback: false,
    resumeApplied: false,
    pendingSeekTargetMs: undefined,
    seekOriginMs: undefined,
    pendingRestoreMs: undefined,
    startLogged: false,
    nearEndLogged: false,
    completeLogged: false,
    watchRecorded: false,
    lastSavedBucket: -1,
    previousUri: undefined,
    previousSource: undefined,
    languageSeekPending: false,
    languageSwitchTimer: undefined,
    inError: false,
    retryAttempts: 0,
    failurePositionMs: undefined,
    retryTimer: undefined,
    queuedNextUri: undefined,
    keptUri: undefined,
    isAstray: false,
    isLoadingInPlace: false,
    advanceTimer: undefined,
    pendingForegroundReload: false,
    closeTimer: undefined,
    deferredPositionMs: undefined,
    nudgeTimer: undefined,
  };
  return playback;
}

export function show(playback: Playback, next: Partial<ShownPlayback>): void {
  const shown = playback.shown.getState();
  const keys = Object.keys(next) as (keyof ShownPlayback)[];
  if (keys.some((key) => shown[key] !== next[key])) playback.shown.setState(next);
}

export const reloadView = (playback: Playback): void =>
  show(playback, { reloadKey: playback.shown.getState().reloadKey + 1 });

/** The position, for the user and for all that counts with it. */
export function publishPosition(playback: Playback, positionMs: number): void {
  playback.talk.positionMs = positionMs;
  playback.session.progress.getState().setPositionMsLocal(positionMs);
}

export function publishDuration(playback: Playback, durationMs: number | undefined): void {
  playback.talk.durationMs = durationMs;
  playback.session.progress.getState().setDurationMs(durationMs);
}

export const isLength = (duration: number | undefined): duration is number =>
  duration !== undefined && Number.isFinite(duration) && duration > 0;
