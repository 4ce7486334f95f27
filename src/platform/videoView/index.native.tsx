import {
  type RefObject,
  useCallback,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { type ReactVideoSource, SelectedTrackType, TextTrackType, type VideoRef } from 'react-native-video';
import { createControlWatch } from './controlWatch';
import { DevicePlayer } from './devicePlayer';
import type { VideoView as Contract, PrepareVideo, VideoSource, VideoViewProps } from './types';

const PROGRESS_MS = 250;

/** The player's type names two-letter languages only, but it hands any tag on. */
const toDevice = ({ uri, metadata, sideLoadedTracks = [] }: VideoSource): ReactVideoSource => ({
  uri,
  metadata,
  textTracks: sideLoadedTracks.map((track) => ({
    ...track,
    type: TextTrackType.VTT,
    language: track.language as 'en',
  })),
});

/** The device's player has no queue: at the end we load the queued source in place, which leaves a short gap. */
function useQueue({ uri }: VideoSource, setSource: (source: ReactVideoSource) => void) {
  const queued = useRef<VideoSource>(undefined);
  const loadedUri = useRef<string>(undefined);
  const load = (source: VideoSource) => {
    loadedUri.current = source.uri;
    setSource(toDevice(source));
  };
  const queue = useCallback((source: VideoSource | undefined) => {
    queued.current = source;
  }, []);
  useEffect(() => {
    if (uri === loadedUri.current) return;
    queued.current = undefined;
    // Who comes back to that source later has it loaded like any other.
    loadedUri.current = undefined;
  }, [uri]);
  const advance = (): string | undefined => {
    const next = queued.current;
    if (!next) return undefined;
    queued.current = undefined;
    load(next);
    return next.uri;
  };
  return { queue, advance, load, loadedUri };
}

/** Hears of what the controls among the notifications did with the player. */
function useControlWatch(paused: boolean, onDevicePlayPause: VideoViewProps['onDevicePlayPause']) {
  const latest = useRef(onDevicePlayPause);
  useEffect(() => {
    latest.current = onDevicePlayPause;
  });
  const [watch] = useState(() => createControlWatch((isPlaying) => latest.current?.(isPlaying)));
  useEffect(() => watch.take({ isWanted: !paused }), [watch, paused]);
  useEffect(() => watch.stop, [watch]);
  return watch;
}

/** The device hands properties on only while the app is seen; calls reach its player at any time. */
function useCalls(video: RefObject<VideoRef | null>, isPaused: boolean, isMuted: boolean): void {
  const told = useRef({ isPaused, isMuted });
  useLayoutEffect(() => {
    const before = told.current;
    told.current = { isPaused, isMuted };
    if (isMuted !== before.isMuted) video.current?.setVolume(isMuted ? 0 : 1);
    if (isPaused === before.isPaused) return;
    if (isPaused) video.current?.pause();
    else video.current?.resume();
  }, [video, isPaused, isMuted]);
}

export const VideoView: Contract = ({ ref, source, selectedTextTrack, ...props }) => {
  const video = useRef<VideoRef>(null);
  // The device tells of its first picture just before the load; callers rely on the load coming first.
  const steps = useRef({ isLoaded: false, isReady: false, isTold: false, isAdvancing: false });
  const { queue, advance, load, loadedUri } = useQueue(source, (next) => video.current?.setSource(next));
  const latestLoad = useRef(load);
  const watch = useControlWatch(props.paused, props.onDevicePlayPause);
  useCalls(video, props.paused, props.muted ?? false);

  useImperativeHandle(
    ref,
    () => ({
      seek: (timeSec) => video.current?.seek(timeSec),
      load: (next) => latestLoad.current(next),
      exitPictureInPicture: () => video.current?.exitPictureInPicture(),
      queueNextSrc: (next) => queue(next),
      clearQueuedNextSrc: () => queue(undefined),
    }),
    [queue],
  );

  const { uri, metadata: { title, artist, description, imageUri } = {}, sideLoadedTracks } = source;
  // One object as long as nothing in it changes: the player takes a new one for a new source.
  const wantedSource = useMemo(
    () => toDevice({ uri, metadata: { title, artist, description, imageUri }, sideLoadedTracks }),
    [uri, title, artist, description, imageUri, sideLoadedTracks],
  );
  // What was loaded in place is known to the player, but with subtitles beside it, it would load once more.
  const toldSource = useRef(wantedSource);
  if (uri !== loadedUri.current || !sideLoadedTracks?.length) toldSource.current = wantedSource;
  const selected = useMemo(() => {
    if (selectedTextTrack === undefined) return undefined;
    if (selectedTextTrack === null) return { type: SelectedTrackType.DISABLED };
    return { type: SelectedTrackType.LANGUAGE, value: selectedTextTrack };
  }, [selectedTextTrack]);

  /** Once a load, and after it; the device repeats itself after each seek. */
  function tellReady() {
    const { isLoaded, isReady, isTold } = steps.current;
    if (!isLoaded || !isReady || isTold) return;
    steps.current.isTold = true;
    props.onReadyForDisplay?.();
  }

  return (
    <DevicePlayer
      ref={video}
      muxOptions={props.muxOptions}
      source={toldSource.current}
      paused={props.paused}
      muted={props.muted ?? false}
      rate={props.rate ?? 1}
      resizeMode="contain"
      progressUpdateInterval={props.progressIntervalMs ?? PROGRESS_MS}
      selectedTextTrack={selected}
      enterPictureInPictureOnLeave={props.pictureInPictureOnLeave ?? false}
      playInBackground
      playWhenInactive
      showNotificationControls
      ignoreSilentSwitch="ignore"
      style={props.style}
      testID={props.testID}
      onLoadStart={() => {
        const { isAdvancing } = steps.current;
        steps.current = { isLoaded: false, isReady: false, isTold: false, isAdvancing: false };
        watch.take({ isBusy: true });
        // With each load the player takes up the volume of the properties that it was given last.
        video.current?.setVolume(props.muted ? 0 : 1);
        if (!isAdvancing) props.onLoadStart?.();
      }}
      onBuffer={({ isBuffering }) => {
        watch.take({ isBusy: isBuffering });
        props.onBuffer?.(isBuffering);
      }}
      onPlaybackStateChanged={({ isPlaying, isSeeking }) =>
        watch.take({ isPlaying, ...(isSeeking && { isBusy: true }) })
      }
      onLoad={({ duration, textTracks }) => {
        steps.current.isLoaded = true;
        props.onLoad?.({ durationSec: duration, textTracks });
        tellReady();
      }}
      onReadyForDisplay={() => {
        steps.current.isReady = true;
        tellReady();
      }}
      onProgress={({ currentTime, seekableDuration }) =>
        props.onProgress?.({ currentTimeSec: currentTime, seekableDurationSec: seekableDuration })
      }
      onSeek={({ currentTime }) => {
        watch.take({ isBusy: false });
        props.onSeek?.(currentTime);
      }}
      onEnd={() => {
        watch.take({ isBusy: true });
        const uri = advance();
        if (!uri) {
          props.onEnd?.();
          return;
        }
        steps.current.isAdvancing = true;
        props.onQueueAdvanced?.({ uri, durationSec: 0 });
      }}
      onError={({ error }) => {
        // That it rests now is no pause: whoever has it load again wants to hear it.
        watch.take({ isBusy: true });
        props.onError?.({
          message: error.errorString ?? error.errorException ?? error.localizedDescription ?? 'Playback failed',
          code: error.errorCode,
          // Its code is the same for each status that is no success.
          isMissing: error.errorStackTrace?.includes('Response code: 404'),
        });
      }}
      onAudioBecomingNoisy={props.onHeadphonesOut}
      onTextTracks={({ textTracks }) => props.onTextTracks?.(textTracks)}
    />
  );
};

/** This player has no way to load before it is seen. */
export const prepareVideo: PrepareVideo = () => ({ begin() {}, callOff() {} });
