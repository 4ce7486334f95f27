import type { StoreApi } from 'zustand';
import type { VideoViewHandle } from '@/platform/videoView/types';
import type { PlaylistContext } from '../playlistItem';
import type { VideoPlayerProgress, VideoPlayerUI } from '../videoPlayerContext';
import type { DubbingInputs } from './dubbedAudio';
import type { Following } from './nextTalk';

/** Where a talk goes on once its length is known. */
export interface Resume {
  readonly videoId: number;
  /** From 0 to 1. */
  readonly progress: number;
  readonly autoPlay: boolean;
}

/**
 * The one video session: which talk is loaded, whether it plays and where it shows. It lives above all screens; the
 * players are told here what to do and report here what they did. What is drawn stands in the two stores, the rest is
 * read by the players and by the session's own parts, which need no redraw for it.
 */
export interface VideoSession {
  readonly ui: StoreApi<VideoPlayerUI>;
  readonly progress: StoreApi<VideoPlayerProgress>;
  resume: Resume | undefined;
  /** The view of the mounted player. */
  view: VideoViewHandle | null;
  /** Where the mounted player puts its seek; it takes it away when it goes. */
  readonly seekFunctionRef: { current: ((seconds: number) => void) | null };
  /** The circumstances under which the last talk was started. */
  playlistContext: PlaylistContext;
  /** A kept stream below the local server's root, while that server has no address yet. */
  pendingHlsLocalUri: string | null;
  /** Raised with each talk: subtitles found for an earlier one are dropped. */
  subtitleGeneration: number;
  readonly following: Following;
  dubbing: DubbingInputs;
}

/** Nobody hears of a value that was there already. */
export function update<S extends object>(store: StoreApi<S>, next: Partial<S>): void {
  const state = store.getState();
  if ((Object.keys(next) as (keyof S)[]).some((key) => !Object.is(state[key], next[key]))) store.setState(next);
}

export const setter =
  <S extends object, K extends keyof S>(store: StoreApi<S>, key: K) =>
  (value: S[K]): void =>
    update(store, { [key]: value } as unknown as Partial<S>);
