/**
 * What the engine remembers of one listening, from opening the player to closing it. Plain values, so that the reports of
 * a player redraw nothing; the few that show are in `shown`. The functions beside this file each take one report or one
 * wish and work on it. They read the session itself, not what was drawn last: reports arrive between two drawings.
 */
import { createStore, type StoreApi } from 'zustand';

import type { AudioPlayerHandle, AudioProgress } from '@/platform/audioPlayer/types';
import { createThrottle, type Throttle } from '@/player/hls/throttle';
import { scaleProgressIntervalMs } from '@/player/progressInterval';
import { update } from '@/player/session/storeFields';
import type { AudioSession } from '../createAudioSession';
import { toSourceMetadata } from './episodeRecords';
import { createRedirects, type Redirects } from './redirects';

/** Belongs together: a position is worth something only with the episode it was reached in. */
export interface PlayingEpisode {
  /** What the listener's progress is stored under. */
  readonly key: string;
  readonly uri: string;
  durationMs: number | undefined;
}

export interface ShownPlayback {
  readonly isLoading: boolean;
  /** The episode was heard to its end, and rests there. */
  readonly hasEnded: boolean;
}

/** Of the present source; another one begins with these values. */
const UNHEARD = {
  /** Reports count only between a load and the next source. */
  isLoaded: false,
  /** The last position that counted. */
  positionMs: 0,
  /** The last seek, until the player has got there. */
  seek: undefined as { readonly targetMs: number; readonly issuedAtMs: number } | undefined,
  /** The stored place has yet to be looked up; for that the length must be known. */
  isResumeDue: true,
  startSent: false,
  nearEndSent: false,
  /** In which the position was stored last. */
  savedStretch: undefined as number | undefined,
  /** The next load goes on where the failed one stood. */
  hasFailed: false,
  /** The network has come back since the last load: what the player missed before that may fail only now. */
  hasNetworkReturned: false,
  /** Since when the listener waits for it to sound, unless the headphones came out meanwhile. */
  unheardSince: undefined as number | 'unplugged' | undefined,
  /** Nothing loads any more, until somebody presses play or, where it was to sound, the network returns. */
  rest: undefined as 'until play' | 'until network' | undefined,
  /** The player went on to an address that the session doesn't know: nothing of it counts. */
  isAstray: false,
  /** What the player was given to go on with. */
  queuedNextUri: undefined as string | undefined,
  /** It may still go on by itself, though what it was given has been taken back meanwhile. */
  wasQueued: false,
  /** Stopped by somebody else, another app for example, while nobody saw it. */
  stoppedInBackground: false,
  /** The player's next word tells whether it still plays. */
  isResyncing: false,
};

export type Playback = typeof UNHEARD & {
  readonly session: AudioSession;
  readonly shown: StoreApi<ShownPlayback>;
  readonly reports: Throttle<AudioProgress>;
  readonly redirects: Redirects;
  /** The mounted player. */
  player: AudioPlayerHandle | null;
  episode: PlayingEpisode | undefined;
  playbackSpeed: number;
  /** The engine itself went on to this address, which has yet to load. */
  advance: { readonly uri: string; readonly atMs: number } | undefined;
  /** Since when the app is out of sight. */
  leftAtMs: number | undefined;
};

export function createPlayback(
  session: AudioSession,
  handleProgress: (playback: Playback, report: AudioProgress) => void,
): Playback {
  const playback: Playback = {
    ...UNHEARD,
    session,
    shown: createStore<ShownPlayback>(() => ({ isLoading: false, hasEnded: false })),
    reports: createThrottle<AudioProgress>(
      (report) => handleProgress(playback, report),
      () => scaleProgressIntervalMs(session.ui.getState().playbackSpeed),
    ),
    redirects: createRedirects(),
    player: null,
    episode: undefined,
    playbackSpeed: session.ui.getState().playbackSpeed,
    advance: undefined,
    leftAtMs: undefined,
  };
  return playback;
}

export const show = (playback: Playback, next: Partial<ShownPlayback>): void => update(playback.shown, next);

/** The position, for the listener and for all that counts with it. */
export function publishPosition(playback: Playback, positionMs: number): void {
  playback.positionMs = positionMs;
  playback.session.progress.getState().setPositionMsLocal(positionMs);
}

/** Not every source tells its length. */
export function publishDuration(playback: Playback, durationMs: number): void {
  const known = Number.isFinite(durationMs) && durationMs >= 1 ? Math.floor(durationMs) : undefined;
  if (playback.episode) playback.episode.durationMs = known;
  playback.session.progress.getState().setDurationMs(known);
}

/** Takes up the episode that the session names, from its beginning. */
export function beginEpisode(playback: Playback): void {
  const { source, audioData } = playback.session.ui.getState();
  playback.reports.cancel();
  Object.assign(playback, UNHEARD);
  playback.episode = source ? { key: audioData?.episodeId || source, uri: source, durationMs: undefined } : undefined;
  publishPosition(playback, 0);
  publishDuration(playback, 0);
  show(playback, { isLoading: Boolean(source), hasEnded: false });
}

/** By a call to the player: a device hands on properties only while the app is seen. */
export function loadEpisode(playback: Playback): void {
  const { source, audioData } = playback.session.ui.getState();
  const uri = playback.redirects.playable(source);
  playback.hasNetworkReturned = false;
  if (uri) playback.player?.load({ uri, metadata: audioData && toSourceMetadata(audioData) });
}
