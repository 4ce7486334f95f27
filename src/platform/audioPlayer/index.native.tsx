import { useCallback, useEffect, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';
import { VideoView } from '../videoView';
import type { VideoViewHandle } from '../videoView/types';
import type { AudioSource, AudioPlayer as Contract } from './types';

/** The device's one player, which brings a queue and the notification, without its picture. */
export const AudioPlayer: Contract = ({ ref, onPlaybackState, ...props }) => {
  const { paused, source } = props;
  const view = useRef<VideoViewHandle>(null);

  const hasFailed = useRef(false);
  // The device's reports name no address: those of an earlier one may still be on their way.
  const isStarted = useRef(false);
  /** What the view plays without having been given it as its source. */
  const loadedUri = useRef<string>(undefined);
  useLayoutEffect(() => {
    if (source.uri !== loadedUri.current) {
      isStarted.current = false;
      hasFailed.current = false;
    }
    loadedUri.current = undefined;
  }, [source.uri]);
  const ofThisAddress =
    <A extends readonly unknown[]>(report: (...values: A) => void) =>
    (...values: A) => {
      if (isStarted.current) report(...values);
    };

  const load = useCallback((next: AudioSource) => {
    hasFailed.current = false;
    isStarted.current = false;
    loadedUri.current = next.uri;
    view.current?.load(next);
  }, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another address loads by itself.
  useEffect(() => {
    if (!paused && hasFailed.current) load(source);
  }, [paused]);

  useImperativeHandle(
    ref,
    () => ({
      seek: (timeSec) => view.current?.seek(timeSec),
      load,
      queueNextSrc: (next) => view.current?.queueNextSrc?.(next),
      clearQueuedNextSrc: () => view.current?.clearQueuedNextSrc?.(),
    }),
    [load],
  );

  return (
    <VideoView
      {...props}
      ref={view}
      style={styles.unseen}
      onLoadStart={() => {
        isStarted.current = true;
        // The device's own controls can have a failed one load again.
        hasFailed.current = false;
        props.onLoadStart();
      }}
      onBuffer={ofThisAddress(props.onBuffer)}
      onLoad={ofThisAddress(props.onLoad)}
      onProgress={ofThisAddress(props.onProgress)}
      onSeek={ofThisAddress((timeSec) => {
        props.onSeek(timeSec);
        // A stop that nobody in the app asked for has already been told as one of the device's controls.
        onPlaybackState({ isPlaying: !paused, isSeeking: false });
      })}
      onEnd={ofThisAddress(props.onEnd)}
      onQueueAdvanced={ofThisAddress((advance) => {
        loadedUri.current = advance.uri;
        props.onQueueAdvanced(advance);
      })}
      onError={ofThisAddress((error) => {
        hasFailed.current = true;
        props.onError(error);
      })}
    />
  );
};

const styles = StyleSheet.create({ unseen: { width: 0, height: 0 } });
