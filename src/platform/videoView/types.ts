import type { ReactNode, Ref } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export interface VideoSource {
  readonly uri: string;
  /** For the device's own controls, on the lock screen and among the notifications. */
  readonly metadata?: {
    readonly title?: string;
    readonly artist?: string;
    readonly description?: string;
    readonly imageUri?: string;
  };
  readonly sideLoadedTracks?: readonly SideLoadedTextTrack[];
}

/** A subtitle track that the stream or the file brings, or that was laid beside it. */
export interface VideoTextTrack {
  readonly language?: string;
  readonly title?: string;
}

/** A WebVTT file beside the video. */
export interface SideLoadedTextTrack {
  readonly language: string;
  readonly title: string;
  readonly uri: string;
}

export interface VideoLoad {
  /** Not finite, or 0, where the source doesn't tell. */
  readonly durationSec: number;
  readonly textTracks: readonly VideoTextTrack[];
}

export interface VideoProgress {
  readonly currentTimeSec: number;
  readonly seekableDurationSec: number;
}

/** For the video statistics, under the names that these know. */
export interface MuxOptions {
  readonly application_name: string;
  readonly application_version: string;
  readonly disableCookies: boolean;
  readonly data: Readonly<Record<string, unknown>>;
}

export interface QueueAdvance {
  readonly uri: string;
  /** 0 while nobody knows. */
  readonly durationSec: number;
}

export interface VideoError {
  readonly message: string;
  readonly code?: string;
  /** The service has said that there is nothing at the address. */
  readonly isMissing?: boolean;
}

export interface VideoViewHandle {
  /** Goes to a time; a view that reached its end plays on from there. `onSeek` tells when it has landed. */
  seek(timeSec: number): void;
  /** Loads another source into the running view, without waiting for new properties. */
  load(source: VideoSource): void;
  exitPictureInPicture(): void;
  /**
   * Gets a source ready, to go on with at the end of the present one. Another `source` drops it, except for the queued
   * address itself once it plays: setting that loads nothing.
   */
  queueNextSrc?(source: VideoSource): void;
  clearQueuedNextSrc?(): void;
}

/**
 * What a view tells of one source, in this order: `onLoadStart`, `onBuffer(true)`, one `onLoad`, one
 * `onReadyForDisplay`, then `onProgress` every 250 ms while it moves, `onSeek` after each landing, and `onEnd`.
 * After `onError` the view is done with its source: only a new source, `load` or a new view plays again.
 * Where a queued source is ready at the end, `onQueueAdvanced` comes in place of `onEnd`, then the new source's reports
 * from `onLoad` on.
 */
export interface VideoViewProps {
  readonly ref?: Ref<VideoViewHandle>;
  /** Another address loads in place; a new `key` gives a fresh view. */
  readonly source: VideoSource;
  readonly paused: boolean;
  readonly muted?: boolean;
  /** 1 is the speed of life. */
  readonly rate?: number;
  /** Where fewer reports of progress are enough: each wakes a device that lies in a pocket. */
  readonly progressIntervalMs?: number;
  /** The language of the subtitles that the view itself draws; null for none, left out for the device's choice. */
  readonly selectedTextTrack?: string | null;
  /** Shrinks into a small window above other apps when the user leaves this one. */
  readonly pictureInPictureOnLeave?: boolean;
  readonly muxOptions?: MuxOptions;
  readonly style?: StyleProp<ViewStyle>;
  readonly testID?: string;
  readonly onLoadStart?: () => void;
  readonly onBuffer?: (isBuffering: boolean) => void;
  readonly onLoad?: (load: VideoLoad) => void;
  readonly onReadyForDisplay?: () => void;
  readonly onProgress?: (progress: VideoProgress) => void;
  /** The time it reached. */
  readonly onSeek?: (currentTimeSec: number) => void;
  readonly onEnd?: () => void;
  readonly onQueueAdvanced?: (advance: QueueAdvance) => void;
  readonly onError?: (error: VideoError) => void;
  /** The device's own media controls, or a call, acted on the player directly. */
  readonly onDevicePlayPause?: (isPlaying: boolean) => void;
  /** The headphones came out, also beside a player at rest. Only a device tells. */
  readonly onHeadphonesOut?: () => void;
  /** The tracks when they change after the load. */
  readonly onTextTracks?: (tracks: readonly VideoTextTrack[]) => void;
}

/** Plays HLS streams and MP4 files, the whole picture inside its frame, on in the background and with sound. */
export type VideoView = (props: VideoViewProps) => ReactNode;

export interface VideoStart {
  /** Of a stream. */
  readonly uri: string;
  /** Where it will probably begin. */
  readonly startSec?: number;
}

/**
 * Gets a video ready while its user still looks at the poster: no more of it than its first piece. The next view that is
 * given this address begins with it.
 */
export type PrepareVideo = (start: VideoStart) => PreparedVideo;

export interface PreparedVideo {
  /** Its view is about to come. Where it shall begin at its start it does so already, unheard. */
  begin(): void;
  /** Leaves alone a video that was asked for meanwhile. */
  callOff(): void;
}
