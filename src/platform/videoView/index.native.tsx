import { useImperativeHandle, useMemo, useRef } from 'react';
import Video, { type ReactVideoSource, SelectedTrackType, TextTrackType, type VideoRef } from 'react-native-video';
import type { VideoView as Contract, PrepareVideo, SideLoadedTextTrack, VideoSource } from './types';

const PROGRESS_MS = 250;

/** The player's type names two-letter languages only, but it hands any tag on. */
const toDevice = ({ uri, metadata }: VideoSource, tracks: readonly SideLoadedTextTrack[] = []): ReactVideoSource => ({
  uri,
  metadata,
  textTracks: tracks.map((track) => ({ ...track, type: TextTrackType.VTT, language: track.language as 'en' })),
});

export const VideoView: Contract = ({ ref, source, sideLoadedTracks, selectedTextTrack, ...props }) => {
  const video = useRef<VideoRef>(null);
  // The device tells of its first picture just before the load; callers rely on the load coming first.
  const steps = useRef({ isLoaded: false, isReady: false, isTold: false });

  useImperativeHandle(
    ref,
    () => ({
      seek: (timeSec) => video.current?.seek(timeSec),
      load: (next) => video.current?.setSource(toDevice(next)),
      exitPictureInPicture: () => video.current?.exitPictureInPicture(),
    }),
    [],
  );

  const { uri, metadata: { title, artist, description, imageUri } = {} } = source;
  // One object as long as nothing in it changes: the player takes a new one for a new source.
  const deviceSource = useMemo(
    () => toDevice({ uri, metadata: { title, artist, description, imageUri } }, sideLoadedTracks),
    [uri, title, artist, description, imageUri, sideLoadedTracks],
  );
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
    <Video
      ref={video}
      source={deviceSource}
      paused={props.paused}
      muted={props.muted ?? false}
      rate={props.rate ?? 1}
      resizeMode="contain"
      progressUpdateInterval={PROGRESS_MS}
      selectedTextTrack={selected}
      enterPictureInPictureOnLeave={props.pictureInPictureOnLeave ?? false}
      playInBackground
      playWhenInactive
      showNotificationControls
      ignoreSilentSwitch="ignore"
      style={props.style}
      testID={props.testID}
      onLoadStart={() => {
        steps.current = { isLoaded: false, isReady: false, isTold: false };
        props.onLoadStart?.();
      }}
      onBuffer={({ isBuffering }) => props.onBuffer?.(isBuffering)}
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
      onSeek={({ currentTime }) => props.onSeek?.(currentTime)}
      onEnd={props.onEnd}
      onError={({ error }) =>
        props.onError?.({
          message: error.errorString ?? error.errorException ?? error.localizedDescription ?? 'Playback failed',
          code: error.errorCode,
        })
      }
      onTextTracks={({ textTracks }) => props.onTextTracks?.(textTracks)}
    />
  );
};

/** The device's player is always there. */
export const prepareVideo: PrepareVideo = () => {};
