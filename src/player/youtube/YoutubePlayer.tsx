import { useEffect, useMemo, useState } from 'react';
import { useStore } from 'zustand';
import { isResumable } from '../rules';
import type { VideoSession } from '../session/types';
import { useYoutubeAnalytics } from './useYoutubeAnalytics';
import { YoutubePlayerIframe, type YoutubePlayerIframeProps } from './YoutubePlayerIframe';
import { createYoutubeTalk } from './youtubeTalk';

/** Where the talk goes on: at the second where it is, or else at the part of it where it was left before. */
function findBeginning({ ui, progress, resume }: VideoSession) {
  const { positionMsLocal, durationMs } = progress.getState();
  if (durationMs) return { startSec: isResumable(positionMsLocal / durationMs) ? positionMsLocal / 1000 : 0 };
  return { initialProgress: resume && resume.videoId === ui.getState().videoData?.videoId ? resume.progress : 0 };
}

/** Plays a talk that only YouTube has, and keeps the session up to date with it. Each talk needs a player of its own. */
export function YoutubePlayer({ session }: { readonly session: VideoSession }) {
  const { ui, progress, seekFunctionRef } = session;
  const isPlaying = useStore(ui, ({ isPlayingLocal }) => isPlayingLocal);
  const [media] = useState(() => {
    const { youtubeIdentifier, title } = ui.getState().videoData ?? {};
    return { youtubeIdentifier, title, ...findBeginning(session) };
  });
  const [talk] = useState(() => createYoutubeTalk(ui, progress));
  const analytics = useYoutubeAnalytics(ui, talk.talk);

  useEffect(() => {
    if (!isPlaying) talk.takePause();
  }, [isPlaying, talk]);
  useEffect(() => talk.leave, [talk]);

  const listeners = useMemo(
    (): YoutubePlayerIframeProps['listeners'] => ({
      onChangePlaybackDuration: ({ duration }) => talk.takeDuration(duration),
      onStart: analytics.onStart,
      onProgress(report) {
        talk.takeTime(report.currentTime);
        analytics.onProgress(report);
      },
      onChangePlaybackState(state) {
        talk.takeState(state);
        analytics.onChangePlaybackState(state);
      },
      onPlaybackRateChange: analytics.onPlaybackRateChange,
    }),
    [talk, analytics],
  );
  return (
    <YoutubePlayerIframe
      currentMedia={media}
      isPaused={!isPlaying}
      seekFunctionRef={seekFunctionRef}
      listeners={listeners}
    />
  );
}
