import type { ReactNode, Ref } from 'react';

export type YoutubeState = 'unstarted' | 'playing' | 'paused' | 'ended' | 'buffering';

export interface YoutubeFrameHandle {
  /** Also beyond what is loaded. */
  seek(timeSec: number): void;
  /** Seconds; 0 while the length isn't known. May fail, and may never answer. */
  getDuration(): Promise<number>;
  /** Seconds. May fail, and may never answer. */
  getCurrentTime(): Promise<number>;
}

/** What the embedded player is told once, in the service's own words. */
export interface YoutubeParameters {
  readonly showClosedCaptions: boolean;
  readonly controls: boolean;
  /** 3 for none. */
  readonly iv_load_policy: number;
  /** Whether other makers' films are offered at the end. */
  readonly rel: boolean;
  readonly color: 'red' | 'white';
  /** Without the player's own full-screen button. */
  readonly preventFullScreen: boolean;
  /** The second to begin with, at least 1. */
  readonly start?: number;
}

export interface YoutubeFrameProps {
  readonly ref?: Ref<YoutubeFrameHandle>;
  /** Letters, digits, "-" and "_" only: it becomes part of a page. Another one needs a new `key`. */
  readonly videoId: string;
  /** For screen readers. */
  readonly title: string;
  readonly width: number;
  readonly height: number;
  /** A wish that is sent when it changes: in between, the player's own controls may have the last word. */
  readonly play: boolean;
  readonly initialPlayerParams: YoutubeParameters;
  /** Once. Commands and questions before it are lost. */
  readonly onReady: () => void;
  readonly onChangeState: (state: YoutubeState) => void;
  readonly onPlaybackRateChange: (rate: number) => void;
  readonly onError: (error: string) => void;
}

/** The player that YouTube lends to other apps, with its own controls. */
export type YoutubeFrame = (props: YoutubeFrameProps) => ReactNode;
