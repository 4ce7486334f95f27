/**
 * What a player element remembers while it is mounted: three records, each replaced as a whole, so that nothing of a talk,
 * an address or a load is carried into the next one. Plain values, so that the many reports of a view redraw nothing; the
 * few that show are in `shown`. The functions beside this file each take one report or one wish and work on it.
 */

import type { StoreApi } from 'zustand';
import type { VideoProgress } from '@/platform/videoView/types';
import type { PlayerEvent } from '../playerEvents';
import { update } from '../session/storeFields';
import type { VideoSession } from '../session/types';
import type { Throttle } from './throttle';
import { createTimers, type Timers } from './timers';

/**
 * Survives another voice and another address of the same talk. Belongs together: a position is worth something only with the talk it was reached in. While one
 * talk takes the place of another, the session already tells of the new one.
 */
export interface PlayingTalk {
  readonly videoId: number | undefined;
  /** The session's, from which on it plays: the same talk may be started anew. */
  readonly generation: number | undefined;
  durationMs: number | undefined;
  /** The last position that counted. */
  positionMs: number;
  /** The picture has begun to move. */
  hasStarted: boolean;
  /** The stored position was taken up, or something better. */
  isResumed: boolean;
  /** In which the position was stored last. */
  savedStretch: number | undefined;
  /** The account whose history has it, null for a guest's; undefined while it is in none. */
  watchedBy: string | null | undefined;
  /** The user store's `clearUserDataEpoch` at that time. */
  watchedInEpoch: number | undefined;
  /** What is told once a talk. */
  readonly loggedEvents: Set<PlayerEvent>;
}

export const newTalk = (videoId?: number, generation?: number): PlayingTalk => ({
  videoId,
  generation,
  durationMs: undefined,
  positionMs: 0,
  hasStarted: false,
  isResumed: false,
  savedStretch: undefined,
  watchedBy: undefined,
  watchedInEpoch: undefined,
  loggedEvents: new Set(),
});

/** What the session gave to play. Survives a reload. */
export interface PlayingAddress {
  readonly source: string | undefined;
  /** The source, or its stream with another voice. */
  readonly uri: string | undefined;
  /** To be sought at the next load. */
  restoreMs: number | undefined;
  /** This load failed; another try follows, unless the session has given up. */
  hasFailed: boolean;
  retryAttempts: number;
  failurePositionMs: number | undefined;
  /** Silent since then, although it should play: it broke off or never came out of sight, or the app was left then. */
  unheardSince: number | undefined;
  /** To be loaded again when the app returns. */
  isReloadDue: boolean;
  /** Reached while the app was out of sight; shown when it returns. */
  unshownPositionMs: number | undefined;
  readonly timers: Timers<'retry' | 'close' | 'redraw'>;
}

export const newAddress = (source?: string, uri?: string, restoreMs?: number): PlayingAddress => ({
  source,
  uri,
  restoreMs,
  hasFailed: false,
  retryAttempts: 0,
  failurePositionMs: undefined,
  unheardSince: undefined,
  isReloadDue: false,
  unshownPositionMs: undefined,
  timers: createTimers(),
});

export interface Seek {
  readonly targetMs: number;
  readonly originMs?: number;
}

/** One time that the view loads. */
export interface Load {
  /** Reports of progress count only from then on. */
  isLoaded: boolean;
  /** The view waits for more of the stream. */
  isStalled: boolean;
  /** The view has yet to confirm it. */
  seek: Seek | undefined;
  /** The picture is covered until the seek of another voice is confirmed. */
  isVoiceAwaited: boolean;
  /** What the view gets ready to go on with. */
  queuedNextUri: string | undefined;
  readonly timers: Timers<'voice'>;
}

export const newLoad = (): Load => ({
  isLoaded: false,
  isStalled: false,
  seek: undefined,
  isVoiceAwaited: false,
  queuedNextUri: undefined,
  timers: createTimers(),
});

/** From one talk to the next: the view went on to an address before the session's source did. */
export interface Advance {
  readonly uri: string;
  /** The session's source is there, too. Until then nothing of what plays is stored or logged. */
  isFollowed: boolean;
  /** It was not queued, so that the running view has yet to load it. */
  isLoading: boolean;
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
  /** In the middle of a talk the view has no picture: it gets another voice, or loads again. */
  readonly isReloading: boolean;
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
  /** The latest reported time, for what must be exact to the moment. */
  readonly rawTimeMs: { current: number };
  talk: PlayingTalk;
  address: PlayingAddress;
  load: Load;
  advance: Advance | undefined;
  readonly timers: Timers<'advance'>;
}

export function replaceAddress(playback: Playback, address: PlayingAddress): void {
  playback.address.timers.stopAll();
  playback.address = address;
}

export function replaceLoad(playback: Playback): void {
  playback.load.timers.stopAll();
  playback.load = newLoad();
}

export const isAstray = ({ advance }: Playback): boolean => advance?.isFollowed === false;

export const show = (playback: Playback, next: Partial<ShownPlayback>): void => update(playback.shown, next);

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
