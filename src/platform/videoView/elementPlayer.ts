import { type Beginning, type HlsStream, openHlsStream } from './hlsStream';
import type { SideLoadedTextTrack, VideoError, VideoTextTrack, VideoViewProps } from './types';

export interface PlayerSettings {
  readonly paused: boolean;
  readonly muted: boolean;
  readonly rate: number;
  readonly selectedTextTrack: string | null;
}

/** What the element tells of one source, in the order that `VideoViewProps` promises. */
export type MediaReports = Pick<
  VideoViewProps,
  | 'onLoadStart'
  | 'onBuffer'
  | 'onLoad'
  | 'onReadyForDisplay'
  | 'onProgress'
  | 'onSeek'
  | 'onEnd'
  | 'onError'
  | 'onTextTracks'
  | 'onDevicePlayPause'
>;

/** One source on its way through the element. All that arrives for an earlier one is dropped. */
interface Load {
  stream?: HlsStream;
  readonly beginning: Beginning;
  isLoaded: boolean;
  isReady: boolean;
  isBuffering: boolean;
  hasFailed: boolean;
  /** A seek that has not landed yet. */
  seekSec?: number;
  toldSec?: number;
}

export const AT_REST: PlayerSettings = { paused: true, muted: true, rate: 1, selectedTextTrack: null };

/**
 * Turns a browser's `<video>` or `<audio>` into what our players promise. The element by itself tells of a load twice,
 * of seeks before they land and of each pause, whoever asked for it.
 */
export function createElementPlayer(element: HTMLMediaElement, reports: () => MediaReports) {
  let load: Load | undefined;
  let settings = AT_REST;
  let sideLoadedTracks: readonly SideLoadedTextTrack[] = [];
  let isTouchDue = false;
  const ended = new AbortController();
  const listen = (event: keyof HTMLMediaElementEventMap, listener: (current: Load) => void) =>
    element.addEventListener(
      event,
      () => {
        if (load && !load.hasFailed) listener(load);
      },
      { signal: ended.signal },
    );

  const textTracks = (): readonly VideoTextTrack[] => [...(load?.stream?.tracks() ?? []), ...sideLoadedTracks];

  function setBuffering(current: Load, isBuffering: boolean) {
    if (current.isBuffering === isBuffering) return;
    current.isBuffering = isBuffering;
    reports().onBuffer?.(isBuffering);
  }

  /** At its end the element has paused itself, and playing would begin anew; only a seek leads away from there. */
  function followPaused() {
    if (settings.paused) element.pause();
    else if (load?.isLoaded && !load.hasFailed && element.paused && !element.ended) {
      element.play().catch(playOnTouch);
    }
  }

  /** A page that nobody has touched yet may make no sound; it plays with the first touch. */
  function playOnTouch(error: unknown) {
    if ((error as DOMException).name !== 'NotAllowedError') return;
    isTouchDue = true;
    const play = () => {
      isTouchDue = false;
      followPaused();
    };
    window.addEventListener('pointerup', play, { once: true, signal: ended.signal });
  }

  function followTextTrack() {
    load?.stream?.selectTrack(settings.selectedTextTrack);
    for (const track of element.querySelectorAll('track')) {
      track.track.mode = track.srclang === settings.selectedTextTrack ? 'showing' : 'disabled';
    }
  }

  function fail(current: Load, error: VideoError) {
    if (current !== load || current.hasFailed) return;
    current.hasFailed = true;
    current.stream?.close();
    reports().onError?.(error);
  }

  /** The first moment at which the length is known. Some files never tell it; they load with their first picture. */
  function tellLoad(current: Load) {
    if (current.isLoaded || (!Number.isFinite(element.duration) && element.readyState < element.HAVE_CURRENT_DATA)) {
      return;
    }
    current.isLoaded = true;
    followTextTrack();
    reports().onLoad?.({ durationSec: element.duration, textTracks: textTracks() });
    if (current !== load) return;
    if (current.seekSec !== undefined) element.currentTime = current.seekSec;
    followPaused();
  }

  /** The sound of a stream begins a little before its pictures. Who waits there would look at the first one for longer. */
  function goToFirstPicture() {
    const startSec = element.buffered.length > 0 ? element.buffered.start(0) : 0;
    if (element.paused && element.currentTime < startSec) element.currentTime = startSec;
  }

  function tellReady(current: Load) {
    tellLoad(current);
    if (!current.isReady && current === load) {
      current.isReady = true;
      goToFirstPicture();
      reports().onReadyForDisplay?.();
    }
  }

  function tellProgress(current: Load) {
    const { currentTime, duration, seekable } = element;
    // While a seek is on its way the element already shows its target.
    if (!current.isReady || current.seekSec !== undefined || current.toldSec === currentTime) return;
    current.toldSec = currentTime;
    const seekableDurationSec = seekable.length > 0 ? seekable.end(seekable.length - 1) : duration;
    reports().onProgress?.({ currentTimeSec: currentTime, seekableDurationSec });
  }

  listen('loadedmetadata', tellLoad);
  listen('durationchange', (current) => {
    if (element.readyState >= element.HAVE_METADATA) tellLoad(current);
  });
  listen('loadeddata', (current) => {
    // A stream's engine that has mended something gives the element a new beginning, at which that rests.
    if (current.isReady) followPaused();
    tellReady(current);
  });
  listen('waiting', (current) => setBuffering(current, true));
  for (const event of ['canplay', 'playing'] as const) {
    listen(event, (current) => {
      tellReady(current);
      setBuffering(current, false);
    });
  }
  listen('seeked', (current) => {
    if (current.seekSec === undefined || element.seeking) return;
    current.seekSec = undefined;
    reports().onSeek?.(element.currentTime);
    tellProgress(current);
    followPaused();
  });
  // Also in a hidden page, where timers rest.
  listen('timeupdate', (current) => {
    // What follows is loaded once the picture moves: it would hold up the first one.
    if (!element.paused) current.stream?.loadOn();
    tellProgress(current);
  });
  // The browser's own controls seek without us. Where nothing comes from the network, that place would never be told.
  listen('seeking', tellProgress);
  // The browser itself pauses for a call, and goes on after it.
  for (const event of ['pause', 'play'] as const) {
    listen(event, ({ isLoaded }) => {
      if (element.paused === settings.paused || !isLoaded || element.ended || isTouchDue) return;
      reports().onDevicePlayPause?.(!element.paused);
    });
  }
  listen('ended', (current) => {
    tellProgress(current);
    reports().onEnd?.();
  });
  listen('error', (current) => {
    // With a stream the engine tells, after it has tried to mend it.
    if (current.stream) return;
    fail(current, {
      message: element.error?.message || 'The video could not be played',
      code: `${element.error?.code}`,
    });
  });

  function closeLoad() {
    load?.stream?.close();
    load = undefined;
    element.pause();
    if (element.hasAttribute('src')) {
      element.removeAttribute('src');
      element.load();
    }
  }

  return {
    async load(uri: string, beginning: Beginning = {}): Promise<void> {
      closeLoad();
      const current: Load = { beginning, isLoaded: false, isReady: false, isBuffering: false, hasFailed: false };
      load = current;
      // The screen around us first finishes with what made it ask for this source.
      await null;
      if (current !== load) return;
      reports().onLoadStart?.();
      setBuffering(current, true);
      if (!isHls(uri)) {
        element.src = uri;
        return;
      }
      try {
        const stream = await openHlsStream(
          element,
          uri,
          beginning,
          (error) => fail(current, error),
          () => current === load && current.isLoaded && reports().onTextTracks?.(textTracks()),
        );
        if (current === load && !current.hasFailed) current.stream = stream;
        else stream.close();
      } catch (error) {
        fail(current, { message: `The player could not be loaded: ${error}`, code: 'engine' });
      }
    },

    isReady: () => Boolean(load?.isReady && !load.hasFailed),
    hasFailed: () => Boolean(load?.hasFailed),
    /** Tells all steps of a source that began to load unheard. */
    async joinLate(): Promise<void> {
      const current = load;
      if (!current) return;
      await null;
      if (current !== load) return;
      const { isLoaded, isReady, isBuffering } = current;
      Object.assign(current, { isLoaded: false, isReady: false, isBuffering: false });
      reports().onLoadStart?.();
      setBuffering(current, true);
      if (!isLoaded) return;
      tellLoad(current);
      // It was got ready for a place that nobody wants any more.
      if (current.beginning.startSec && current.seekSec === undefined) element.currentTime = 0;
      if (isReady) tellReady(current);
      setBuffering(current, isBuffering);
    },
    /** Tells of a source that got ready unheard. */
    takeOver() {
      if (!load) return;
      reports().onLoad?.({ durationSec: element.duration, textTracks: textTracks() });
      reports().onReadyForDisplay?.();
    },

    seek(timeSec: number) {
      if (!load || load.hasFailed) return;
      load.seekSec = timeSec;
      if (load.isLoaded) element.currentTime = timeSec;
    },

    set(next: PlayerSettings) {
      settings = next;
      element.muted = next.muted;
      // The default too, or the next load would fall back to 1.
      element.defaultPlaybackRate = next.rate;
      element.playbackRate = next.rate;
      followTextTrack();
      followPaused();
    },
    layBeside(tracks: readonly SideLoadedTextTrack[]) {
      sideLoadedTracks = tracks;
      for (const old of element.querySelectorAll('track')) old.remove();
      for (const { language, title, uri } of tracks) {
        const track = document.createElement('track');
        Object.assign(track, { kind: 'subtitles', srclang: language, label: title, src: uri });
        element.append(track);
      }
      followTextTrack();
    },

    close() {
      ended.abort();
      closeLoad();
    },
  };
}

export type ElementPlayer = ReturnType<typeof createElementPlayer>;

export const isHls = (uri: string) => /\.m3u8($|[?#])/i.test(uri);
