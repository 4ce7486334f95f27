import { useEffect, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { VideoView } from '../videoView';
import type { VideoViewHandle } from '../videoView/types';
import type { AudioPlayer as Contract } from './types';

/** The device's one player, which brings a queue and the notification, without its picture. */
export const AudioPlayer: Contract = ({ ref, onPlaybackState, ...props }) => {
  const { paused, source } = props;
  const view = useRef<VideoViewHandle>(null);

  // A view that has failed neither plays nor pauses any more: the next play takes a new one.
  const hasFailed = useRef(false);
  const [generation, setGeneration] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another address may come while it plays.
  useEffect(() => {
    if (paused || !hasFailed.current) return;
    hasFailed.current = false;
    setGeneration((count) => count + 1);
  }, [paused, source.uri]);

  // The device's reports name no address: those of an earlier one may still be on their way.
  const isStarted = useRef(false);
  const advancedUri = useRef<string>(undefined);
  useLayoutEffect(() => {
    if (source.uri !== advancedUri.current) isStarted.current = false;
    advancedUri.current = undefined;
  }, [source.uri]);
  const ofThisAddress =
    <A extends readonly unknown[]>(report: (...values: A) => void) =>
    (...values: A) => {
      if (isStarted.current) report(...values);
    };

  useImperativeHandle(
    ref,
    () => ({
      seek: (timeSec) => view.current?.seek(timeSec),
      queueNextSrc: (next) => view.current?.queueNextSrc?.(next),
      clearQueuedNextSrc: () => view.current?.clearQueuedNextSrc?.(),
    }),
    [],
  );

  return (
    <VideoView
      {...props}
      key={generation}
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
        advancedUri.current = advance.uri;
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
