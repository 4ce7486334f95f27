/*
 * Shows video in a browser by rendering an empty host view and handing all playback to an element
 * deck that is made in it once, after mounting. Effects then pass changed props to the deck, calls
 * on the ref go straight to it, and its reports come back through the latest props. Effects run in
 * the order they are written, so the one that makes the deck has to stay above those that use it.
 */
import { useEffect, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { View } from 'react-native';
import { HOSTS } from '../hosts';
import { recordCall } from '../testConsole';
import { createElementDeck, type ElementDeck } from './elementDeck';
import { prepareSeat } from './preparedSeat';
import type { VideoView as Contract, MuxOptions, PrepareVideo, SideLoadedTextTrack } from './types';

/**
 * One shared array, because a new `[]` at each render would run the `layBeside` effect each time.
 */
const NO_TRACKS: readonly SideLoadedTextTrack[] = [];
const STATISTICS_MS = 300; // a request costs some milliseconds, which the first picture must not pay

/** As the device's plug-in does; a lost record is lost. */
function tellStatistics(options: MuxOptions): void {
  const headers = { 'Content-Type': 'application/json' };
  const request = { method: 'POST', headers, body: JSON.stringify(options) };
  setTimeout(() => void fetch(`${HOSTS.sdk}/mux`, request).catch(() => {}), STATISTICS_MS);
}

export const VideoView: Contract = (props) => {
  const host = useRef<View>(null);
  const deck = useRef<ElementDeck | undefined>(undefined);
  // Reports go to the latest listeners, though the player is made once.
  const latest = useRef(props);
  // Without a dependency list this runs after every render, and as a layout effect before the
  // plain effects below, which read `latest`.
  useLayoutEffect(() => {
    latest.current = props;
  });

  useEffect(() => {
    const { testID } = latest.current;
    const stage = { host: host.current as unknown as HTMLElement, tag: 'video', testID } as const;
    const made = createElementDeck(stage, () => latest.current);
    deck.current = made;
    return () => made.close();
  }, []);

  const { paused, muted = false, rate = 1, selectedTextTrack = null } = props;
  useEffect(
    () => deck.current?.set({ paused, muted, rate, selectedTextTrack }),
    [paused, muted, rate, selectedTextTrack],
  );

  const { uri, sideLoadedTracks = NO_TRACKS } = props.source;
  useEffect(() => deck.current?.layBeside(sideLoadedTracks), [sideLoadedTracks]);
  // `void` matters: React would take a returned value for the effect's cleanup.
  useEffect(() => void deck.current?.follow(uri), [uri]);

  const { pictureInPictureOnLeave = false } = props;
  useEffect(
    () => recordCall('videoView', 'pictureInPictureOnLeave', [pictureInPictureOnLeave]),
    [pictureInPictureOnLeave],
  );

  const { muxOptions } = props;
  // Compared by identity, so a new options object sends another record even with equal contents.
  useEffect(() => {
    if (muxOptions) tellStatistics(muxOptions);
  }, [muxOptions]);

  // The handle can stay the same for good, since each method looks up `deck.current` when called;
  // before the deck exists a call to it does nothing.
  useImperativeHandle(
    props.ref,
    () => ({
      seek: (timeSec) => deck.current?.seek(timeSec),
      load: (source) => deck.current?.load(source.uri),
      exitPictureInPicture() {
        recordCall('videoView', 'exitPictureInPicture');
        if (document.pictureInPictureElement) void document.exitPictureInPicture().catch(() => {});
      },
      queueNextSrc: ({ uri: next, sideLoadedTracks: tracks }) => deck.current?.queueNext(next, tracks),
      clearQueuedNextSrc: () => deck.current?.clearQueue(),
    }),
    [],
  );

  return <View ref={host} style={props.style} />;
};

export const prepareVideo: PrepareVideo = prepareSeat;
