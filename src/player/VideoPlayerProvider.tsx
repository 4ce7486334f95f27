import { memo, type ReactNode, useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { BottomCoverContext } from '@/ui/bottomCover';
import { MINI_HEIGHT } from './controls/swipeGeometry';
import { MediaPlayerHLS } from './hls/MediaPlayerHLS';
import MiniPlayerInner from './MiniPlayerInner';
import { registerVideo, videoWillPlay } from './mediaRegistry';
import { PLAYER_MODE } from './playerMode';
import type { PlaylistItem } from './playlistItem';
import {
  useVideoPlayerProgress,
  useVideoPlayerUI,
  VideoPlayerProgressContext,
  VideoPlayerUIContext,
} from './videoPlayerContext';
import { createVideoSession, type VideoSession } from './videoSession';
import { YoutubePlayer } from './youtube/YoutubePlayer';

/** Holds the one video session and draws its player above every screen, so that a talk plays on wherever the user goes. */
export function VideoPlayerProvider({ children }: { readonly children: ReactNode }) {
  const [session] = useState(createVideoSession);
  const ui = useStore(session.ui);
  const { isPlayingLocal, source, videoData, playerMode, isOnAuthScreen } = ui;

  useEffect(() => {
    const unregister = registerVideo(() => {
      const { setIsPlayingLocal, setSource } = session.ui.getState();
      setIsPlayingLocal(false);
      setSource(undefined);
    });
    const stopFollowing = session.followDownloads();
    return () => {
      unregister();
      stopFollowing();
    };
  }, [session]);

  useEffect(() => {
    if (isPlayingLocal && source) videoWillPlay();
  }, [isPlayingLocal, source]);

  const isYoutube = Boolean(videoData?.youtubeIdentifier);
  const coversBottom = Boolean(source) && !isYoutube && playerMode === PLAYER_MODE.MINI && !isOnAuthScreen;
  return (
    <VideoPlayerUIContext.Provider value={ui}>
      <ProgressProvider session={session}>
        <BottomCoverContext.Provider value={coversBottom ? MINI_HEIGHT : 0}>{children}</BottomCoverContext.Provider>
        <PlayerLayer session={session} />
      </ProgressProvider>
    </VideoPlayerUIContext.Provider>
  );
}

/** Apart from the session's own provider, so that a new position draws only what shows it. */
function ProgressProvider({ session, children }: { readonly session: VideoSession; readonly children: ReactNode }) {
  const progress = useStore(session.progress);
  return <VideoPlayerProgressContext.Provider value={progress}>{children}</VideoPlayerProgressContext.Provider>;
}

const PlayerLayer = memo(function PlayerLayer({ session }: { readonly session: VideoSession }) {
  const { source, videoData, playerMode } = useVideoPlayerUI();
  if (videoData?.youtubeIdentifier) {
    // There is no small form of this player: in the bar it would only go on unseen.
    return playerMode === PLAYER_MODE.MINI ? null : (
      <MiniPlayerInner>
        <YoutubeTalk session={session} />
      </MiniPlayerInner>
    );
  }
  return source ? (
    <MiniPlayerInner>
      <MediaPlayerHLS session={session} />
    </MiniPlayerInner>
  ) : null;
});

function YoutubeTalk({ session }: { readonly session: VideoSession }) {
  const { source, videoData, isPlayingLocal } = useVideoPlayerUI();
  const { positionMsLocal, durationMs } = useVideoPlayerProgress();
  const resumed = session.resume && session.resume.videoId === videoData?.videoId ? session.resume.progress : 0;
  const thumbnail = videoData?.thumbnailUrl ?? '';
  const currentMedia: PlaylistItem = {
    id: String(videoData?.videoId ?? videoData?.youtubeIdentifier ?? videoData?.uri ?? 'youtube'),
    mediaUrl: source ?? '',
    youtubeIdentifier: videoData?.youtubeIdentifier,
    title: videoData?.title ?? '',
    slug: '',
    description: videoData?.description ?? '',
    mediaType: 'video',
    imageUrl: thumbnail,
    artwork: thumbnail,
    duration: (durationMs ?? 0) / 1000,
    initialProgress: durationMs ? Math.min(1, Math.max(0, positionMsLocal / durationMs)) : resumed,
  };
  return (
    <YoutubePlayer currentMedia={currentMedia} isPaused={!isPlayingLocal} seekFunctionRef={session.seekFunctionRef} />
  );
}
