import { memo, type ReactNode, useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { BottomCoverContext, useBottomContentPadding } from '@/ui/bottomCover';
import { MINI_HEIGHT } from './controls/swipeGeometry';
import { MediaPlayerHLS } from './hls/MediaPlayerHLS';
import { MiniBarLayer } from './MiniBarLayer';
import MiniPlayerInner from './MiniPlayerInner';
import { registerVideo, videoWillPlay } from './mediaRegistry';
import { createVideoSession, followSurroundings } from './session/createVideoSession';
import { useDubbedAudioSwitch } from './session/dubbedAudio';
import type { VideoSession } from './session/types';
import { usePlayerSwipeGesture } from './usePlayerSwipeGesture';
import { isInBar, useVideoSession, VideoPlayerProgressContext, VideoPlayerUIContext } from './videoPlayerContext';
import { YoutubePlayer } from './youtube/YoutubePlayer';

/** Holds the one video session and draws its player above every screen, so that a talk plays on wherever the user goes. */
export function VideoPlayerProvider({ children }: { readonly children: ReactNode }) {
  const [session] = useState(createVideoSession);

  useEffect(() => {
    const unregister = registerVideo(() => {
      const { setIsPlayingLocal, setSource } = session.ui.getState();
      setIsPlayingLocal(false);
      setSource(undefined);
    });
    const stopFollowing = followSurroundings(session);
    return () => {
      unregister();
      stopFollowing();
    };
  }, [session]);

  useDubbedAudioSwitch(session);

  const soundingSource = useStore(session.ui, ({ isPlayingLocal, source }) => (isPlayingLocal ? source : undefined));
  useEffect(() => {
    if (soundingSource) videoWillPlay();
  }, [soundingSource]);

  return (
    <VideoPlayerUIContext.Provider value={session.ui}>
      <VideoPlayerProgressContext.Provider value={session.progress}>
        <Players session={session}>{children}</Players>
      </VideoPlayerProgressContext.Provider>
    </VideoPlayerUIContext.Provider>
  );
}

/**
 * For a screen reader and the Tab key the picture and its controls come before all screens, and the bar after them. Neither
 * ever changes its place, which would make the player begin anew.
 */
function Players({ session, children }: { readonly session: VideoSession; readonly children: ReactNode }) {
  const motion = usePlayerSwipeGesture();
  return (
    <>
      <MiniPlayerInner motion={motion}>
        <Player session={session} />
      </MiniPlayerInner>
      <BottomCover>{children}</BottomCover>
      <MiniBarLayer motion={motion} />
    </>
  );
}

/** Tells the screens how much of them lies behind the bar. */
function BottomCover({ children }: { readonly children: ReactNode }) {
  const isCovered = useVideoSession((session) => isInBar(session) && !session.isOnAuthScreen);
  // The podcasts' bar may be there instead: only one of them plays.
  const coverFromAbove = useBottomContentPadding();
  return (
    <BottomCoverContext.Provider value={isCovered ? MINI_HEIGHT : coverFromAbove}>
      {children}
    </BottomCoverContext.Provider>
  );
}

const Player = memo(function Player({ session }: { readonly session: VideoSession }) {
  const videoData = useVideoSession((ui) => ui.videoData);
  if (!videoData?.youtubeIdentifier) return <MediaPlayerHLS session={session} />;
  return <YoutubePlayer key={videoData.videoId ?? videoData.youtubeIdentifier} session={session} />;
});
