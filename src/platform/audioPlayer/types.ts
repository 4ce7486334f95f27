import type { ReactNode, Ref } from 'react';
import type { QueueAdvance, VideoError, VideoProgress, VideoSource } from '../videoView/types';

export type AudioSource = VideoSource;
export type AudioProgress = VideoProgress;
export type AudioQueueAdvance = QueueAdvance;

export interface AudioPlaybackState {
  /** Also while it waits for more sound: a stall is no stop. */
  readonly isPlaying: boolean;
  readonly isSeeking: boolean;
}

export interface AudioPlayerHandle {
  /** Goes to a time; from the end it plays on there. No progress from before the seek follows, and then `onSeek`. */
  seek(timeSec: number): void;
  /**
   * Loads an address into the running player, a failed one as well, without waiting for new properties: a device hands
   * these on only while the app is seen. Setting the address as `source` later loads nothing.
   */
  load(source: AudioSource): void;
  /**
   * Gets an address ready, to go on with at the end of the present one. Another `source` drops it, except for the queued
   * address itself once it plays: setting that loads nothing.
   */
  queueNextSrc(source: AudioSource): void;
  clearQueuedNextSrc(): void;
}

/**
 * What a player tells of one address, in this order: `onLoadStart`, `onBuffer(true)`, one `onLoad`, then `onProgress`
 * while it sounds, and `onEnd`. Nothing arrives for an earlier address. Where a queued one is ready at the end,
 * `onQueueAdvanced` comes in place of `onEnd`, then the new one's reports from `onLoad` on.
 * After `onError` the player rests until `load` or another `source`, with nothing queued.
 */
export interface AudioPlayerProps {
  readonly ref?: Ref<AudioPlayerHandle>;
  /** Another address loads in place; a new `key` gives a fresh player. */
  readonly source: AudioSource;
  readonly paused: boolean;
  /** 1 is the speed of life. */
  readonly rate: number;
  /** How often `onProgress` is wanted at least. */
  readonly progressIntervalMs: number;
  readonly testID?: string;
  readonly onLoadStart: () => void;
  readonly onBuffer: (isBuffering: boolean) => void;
  /** The length is not finite, or 0, where the source doesn't tell. */
  readonly onLoad: (load: { readonly durationSec: number }) => void;
  readonly onProgress: (progress: AudioProgress) => void;
  /** The time it reached. */
  readonly onSeek: (currentTimeSec: number) => void;
  readonly onPlaybackState: (state: AudioPlaybackState) => void;
  readonly onEnd: () => void;
  readonly onQueueAdvanced: (advance: AudioQueueAdvance) => void;
  readonly onError: (error: VideoError) => void;
  /** The device's own media controls, or a call, acted on the player directly. */
  readonly onDevicePlayPause: (isPlaying: boolean) => void;
  /** The headphones came out, also beside a player at rest. Only a device tells. */
  readonly onHeadphonesOut: () => void;
}

/** Plays one sound at a time, on in the background and with the ringer switched off. Shows nothing. */
export type AudioPlayer = (props: AudioPlayerProps) => ReactNode;
