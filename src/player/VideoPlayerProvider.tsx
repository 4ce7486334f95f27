import { memo, type ReactNode, useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { BottomCoverContext, useBottomContentPadding } from '@/ui/bottomCover';
import { MINI_HEIGHT } from './controls/swipeGeometry';
import { MediaPlayerHLS } from './hls/MediaPlayerHLS';
import MiniPlayerInner from './MiniPlayerInner';
import { registerVideo, videoWillPlay } from './mediaRegistry';
import { PLAYER_MODE } from './playerMode';
import { createVideoSession, followSurroundings } from './session/createVideoSession';
import { useDubbedAudioSwitch } from './session/dubbedAudio';
import type { VideoSession } from './session/types';
import { isInBar, pick, useVideoSession, VideoPlayerProgressContext, VideoPlayerUIContext } from './videoPlayerContext';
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
        <BottomCover>{children}</BottomCover>
        <PlayerLayer session={session} />
      </VideoPlayerProgressContext.Provider>
    </VideoPlayerUIContext.Provider>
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

const PlayerLayer = memo(function PlayerLayer({ session }: { readonly session: VideoSession }) {
  const { source, videoData, playerMode } = useVideoSession(pick('source', 'videoData', 'playerMode'));
  if (videoData?.youtubeIdentifier) {
    // There is no small form of this player: in the bar it would only go on unseen.
    return playerMode === PLAYER_MODE.MINI ? null : (
      <MiniPlayerInner>
        <YoutubePlayer key={videoData.videoId ?? videoData.youtubeIdentifier} session={session} />
      </MiniPlayerInner>
    );
  }
  return source ? (
    <MiniPlayerInner>
      <MediaPlayerHLS session={session} />
    </MiniPlayerInner>
  ) : null;
});
