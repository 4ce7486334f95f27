import type Hls from 'hls.js';
import type { ErrorData, LoadPolicy } from 'hls.js';
import type { VideoError, VideoTextTrack } from './types';

export interface HlsStream {
  tracks(): readonly VideoTextTrack[];
  /** Draws the subtitles of a language, or none. */
  selectTrack(language: string | null): void;
  /** It plays: more than its beginning is wanted. */
  loadOn(): void;
  close(): void;
}

/** A stream counts as failed after about three seconds, as on a phone; the player above has its own second tries. */
const POLICY: { readonly default: LoadPolicy['default'] } = {
  default: {
    maxTimeToFirstByteMs: 8_000,
    maxLoadTimeMs: 20_000,
    timeoutRetry: { maxNumRetry: 1, retryDelayMs: 0, maxRetryDelayMs: 0 },
    errorRetry: { maxNumRetry: 2, retryDelayMs: 1_000, maxRetryDelayMs: 2_000 },
  },
};

/** What the browser can't play at all; a new beginning would wait for ever. */
const MISSING_CODEC: readonly string[] = [
  'manifestIncompatibleCodecsError',
  'bufferIncompatibleCodecsError',
  'bufferAddCodecError',
];
const PLAYING_AHEAD_SEC = 60; // outlasts a tunnel; whoever leaves soon has not paid for the whole talk
const ENOUGH_AHEAD_SEC = 0.5;
const RETRY_WITH_BUFFER_MS = 1_000;

/** What is loaded of a stream until it plays. */
export interface Beginning {
  /** Whole pieces, so one of them is the least. */
  readonly aheadSec?: number;
  readonly startSec?: number;
}

/** The engine is large, so it comes when a video is near. */
export const loadEngine = () => import('hls.js');

/** Plays an HLS address in a media element. */
export async function openHlsStream(
  element: HTMLMediaElement,
  uri: string,
  { aheadSec = 1, startSec = -1 }: Beginning,
  onError: (error: VideoError) => void,
  onTextTracks: () => void,
): Promise<HlsStream> {
  const { default: Engine } = await loadEngine();
  const hls: Hls = new Engine({
    // The engine's worker is made of its own source text, which does not survive our bundler.
    enableWorker: false,
    // The first piece is on its way while the element still gets ready.
    startFragPrefetch: true,
    startPosition: startSec,
    backBufferLength: 30,
    // Subtitles come only when someone picks them.
    renderTextTracksNatively: true,
    fragLoadPolicy: POLICY,
    manifestLoadPolicy: POLICY,
    playlistLoadPolicy: POLICY,
  });
  hls.config.maxMaxBufferLength = aheadSec;
  let retry: ReturnType<typeof setTimeout> | undefined;
  let isRecovered = false;
  let isBeginning = true;

  function fail(data: ErrorData) {
    if (!data.fatal) return;
    if (data.type === Engine.ErrorTypes.MEDIA_ERROR && !isRecovered && !MISSING_CODEC.includes(data.details)) {
      // One damaged piece: the engine can start anew from the same place, once.
      isRecovered = true;
      hls.recoverMediaError();
      return;
    }
    if (data.type === Engine.ErrorTypes.NETWORK_ERROR && bufferedAheadSec(element) > ENOUGH_AHEAD_SEC) {
      // What is loaded plays on; a short gap in the network need not be noticed at all.
      clearTimeout(retry);
      retry = setTimeout(() => hls.startLoad(), RETRY_WITH_BUFFER_MS);
      return;
    }
    const status = data.response?.code;
    onError({
      message: data.error.message || data.details,
      code: status ? `${data.details} ${status}` : data.details,
      isMissing: status === 404,
    });
  }

  hls.on(Engine.Events.ERROR, (_, data) => fail(data));
  hls.on(Engine.Events.SUBTITLE_TRACKS_UPDATED, onTextTracks);
  hls.loadSource(uri);
  hls.attachMedia(element);

  return {
    tracks: () => hls.subtitleTracks.map(({ lang, name }) => ({ language: lang, title: name })),
    selectTrack(language) {
      hls.subtitleTrack = language === null ? -1 : hls.subtitleTracks.findIndex(({ lang }) => lang === language);
    },
    loadOn() {
      if (!isBeginning) return;
      isBeginning = false;
      hls.config.maxMaxBufferLength = PLAYING_AHEAD_SEC;
    },
    close() {
      clearTimeout(retry);
      hls.destroy();
    },
  };
}

function bufferedAheadSec({ buffered, currentTime }: HTMLMediaElement): number {
  for (let index = 0; index < buffered.length; index++) {
    if (buffered.start(index) <= currentTime + 0.1 && buffered.end(index) > currentTime) {
      return buffered.end(index) - currentTime;
    }
  }
  return 0;
}
