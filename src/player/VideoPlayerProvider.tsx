import { type ReactNode, useMemo, useState } from 'react';
import { PLAYER_MODE } from './playerMode';
import { type VideoPlayerUI, VideoPlayerUIContext } from './videoPlayerContext';

// not built yet: the video session; nothing plays.
export function VideoPlayerProvider({ children }: { readonly children: ReactNode }) {
  const [isOnAuthScreen, setIsOnAuthScreen] = useState(false);
  const session = useMemo<VideoPlayerUI>(
    () => ({
      isPlayingLocal: false,
      setIsPlayingLocal: () => {},
      source: undefined,
      playerMode: PLAYER_MODE.NORMAL,
      setPlayerMode: () => {},
      videoData: undefined,
      isOnAuthScreen,
      setIsOnAuthScreen,
    }),
    [isOnAuthScreen],
  );
  return <VideoPlayerUIContext.Provider value={session}>{children}</VideoPlayerUIContext.Provider>;
}
