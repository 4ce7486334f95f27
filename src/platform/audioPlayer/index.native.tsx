import { useCallback, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';
import { VideoView } from '../videoView';
import type { VideoViewHandle } from '../videoView/types';
import type { AudioSource, AudioPlayer as Contract } from './types';

/** The device's one player, which brings a queue and the notification, without its picture. */
export const AudioPlayer: Contract = ({ ref, onPlaybackState, ...props }) => {
  const { paused, source } = props;
  const view = useRef<VideoViewHandle>(null);

  // The device's reports name no address: those of an earlier one may still be on their way.
  const isStarted = useRef(false);
  const playedUri = useRef<string>(undefined);
  const expect = useCallback((uri: string) => {
    if (uri !== playedUri.current) isStarted.current = false;
    playedUri.current = uri;
  }, []);
  useLayoutEffect(() => expect(source.uri), [expect, source.uri]);
  const ofThisAddress =
    <A extends readonly unknown[]>(report: (...values: A) => void) =>
    (...values: A) => {
      if (isStarted.current) report(...values);
    };

  const load = useCallback(
    (next: AudioSource) => {
      expect(next.uri);
      view.current?.load(next);
    },
    [expect],
  );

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
        playedUri.current = advance.uri;
        props.onQueueAdvanced(advance);
      })}
      onError={ofThisAddress(props.onError)}
    />
  );
};

const styles = StyleSheet.create({ unseen: { width: 0, height: 0 } });
