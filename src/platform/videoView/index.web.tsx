import { type CSSProperties, useEffect, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { View } from 'react-native';
import { recordCall } from '../testConsole';
import { createElementPlayer, type ElementPlayer } from './elementPlayer';
import { loadEngine } from './hlsStream';
import type { VideoView as Contract, PrepareVideo, SideLoadedTextTrack } from './types';

const NO_TRACKS: readonly SideLoadedTextTrack[] = [];
const FILL: CSSProperties = { width: '100%', height: '100%', objectFit: 'contain', display: 'block' };

export const VideoView: Contract = (props) => {
  const element = useRef<HTMLVideoElement>(null);
  const player = useRef<ElementPlayer | undefined>(undefined);
  // Reports go to the latest listeners, though the player is made once.
  const latest = useRef(props);
  useLayoutEffect(() => {
    latest.current = props;
  });

  useEffect(() => {
    if (!element.current) return undefined;
    const made = createElementPlayer(element.current, () => latest.current);
    player.current = made;
    return () => made.close();
  }, []);

  const { paused, muted = false, rate = 1, sideLoadedTracks = NO_TRACKS, selectedTextTrack = null } = props;
  useEffect(
    () => player.current?.set({ paused, muted, rate, sideLoadedTracks, selectedTextTrack }),
    [paused, muted, rate, sideLoadedTracks, selectedTextTrack],
  );

  const { uri } = props.source;
  useEffect(() => void player.current?.load(uri), [uri]);

  const { pictureInPictureOnLeave = false } = props;
  useEffect(
    () => recordCall('videoView', 'pictureInPictureOnLeave', [pictureInPictureOnLeave]),
    [pictureInPictureOnLeave],
  );

  useImperativeHandle(
    props.ref,
    () => ({
      seek: (timeSec) => player.current?.seek(timeSec),
      load: (source) => void player.current?.load(source.uri),
      exitPictureInPicture() {
        recordCall('videoView', 'exitPictureInPicture');
        if (document.pictureInPictureElement === element.current) void document.exitPictureInPicture().catch(() => {});
      },
    }),
    [],
  );

  return (
    <View style={props.style}>
      <video ref={element} data-testid={props.testID} style={FILL} playsInline />
    </View>
  );
};

export const prepareVideo: PrepareVideo = () => {
  // Without a network the video itself will tell.
  loadEngine().catch(() => {});
};
