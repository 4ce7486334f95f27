import { useEffect, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { View } from 'react-native';
import { createElementDeck, type ElementDeck } from '../videoView/elementDeck';
import type { AudioPlayer as Contract } from './types';

export const AudioPlayer: Contract = (props) => {
  const host = useRef<View>(null);
  const deck = useRef<ElementDeck | undefined>(undefined);
  // Reports go to the latest listeners, though the player is made once.
  const latest = useRef(props);
  useLayoutEffect(() => {
    latest.current = props;
  });

  useEffect(() => {
    const element = host.current as unknown as HTMLElement;
    const made = createElementDeck(
      { host: element, tag: 'audio', testID: latest.current.testID },
      () => latest.current,
    );
    deck.current = made;
    const stopWatching = watchPlayback(element, (state) => latest.current.onPlaybackState(state));
    const stopWaiting = watchSilence(element);
    return () => {
      stopWaiting();
      stopWatching();
      made.close();
    };
  }, []);

  const { paused, rate } = props;
  useEffect(() => deck.current?.set({ paused, muted: false, rate, selectedTextTrack: null }), [paused, rate]);

  const { uri } = props.source;
  useEffect(() => deck.current?.follow(uri), [uri]);

  useImperativeHandle(
    props.ref,
    () => ({
      seek: (timeSec) => deck.current?.seek(timeSec),
      load: (source) => deck.current?.load(source.uri),
      queueNextSrc: (source) => deck.current?.queueNext(source.uri),
      clearQueuedNextSrc: () => deck.current?.clearQueue(),
    }),
    [],
  );
  return <View ref={host} />;
};

const SILENCE_MS = 15_000;

/** A host that takes the request and says nothing never fails by itself: here it does, after so long without a byte. */
function watchSilence(host: HTMLElement): () => void {
  let timer: ReturnType<typeof setTimeout>;
  const giveUp = () => {
    for (const element of host.querySelectorAll('audio')) {
      if (element.readyState === element.HAVE_NOTHING) element.dispatchEvent(new Event('error'));
    }
  };
  const listener = () => {
    clearTimeout(timer);
    timer = setTimeout(giveUp, SILENCE_MS);
  };
  const events = ['loadstart', 'progress'];
  for (const event of events) host.addEventListener(event, listener, { capture: true });
  return () => {
    clearTimeout(timer);
    for (const event of events) host.removeEventListener(event, listener, { capture: true });
  };
}

type Tell = Parameters<Contract>[0]['onPlaybackState'];

/** Only the element that sounds ever begins, stops or seeks; events of media reach those around them on the way down. */
function watchPlayback(host: HTMLElement, tell: Tell): () => void {
  const listener = ({ target }: Event) => {
    const element = target as HTMLAudioElement;
    // It also pauses at its end, which has a report of its own.
    if (!element.ended) tell({ isPlaying: !element.paused, isSeeking: element.seeking });
  };
  const events = ['play', 'pause', 'seeking', 'seeked'];
  for (const event of events) host.addEventListener(event, listener, { capture: true });
  return () => {
    for (const event of events) host.removeEventListener(event, listener, { capture: true });
  };
}
