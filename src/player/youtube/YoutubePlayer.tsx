/*
 * Joins the YouTube frame to the session in both directions. The session's play flag goes down as
 * isPaused, and the frame's reports of length, time and state come back through listeners to a
 * talk object built on the session's two stores. Progress and state reports go to that object
 * first and then to the analytics, while start and rate changes go to the analytics alone.
 */
import { useEffect, useMemo, useState } from 'react';
import { useStore } from 'zustand';
import type { VideoSession } from '../session/types';
import { useYoutubeAnalytics } from './useYoutubeAnalytics';
import { YoutubePlayerIframe, type YoutubePlayerIframeProps } from './YoutubePlayerIframe';
import { createYoutubeTalk, findBeginning } from './youtubeTalk';

/** Plays a talk that only YouTube has, and keeps the session up to date with it. Each talk needs a player of its own. */
export function YoutubePlayer({ session }: { readonly session: VideoSession }) {
  const { ui, progress, seekFunctionRef } = session;
  const isPlaying = useStore(ui, ({ isPlayingLocal }) => isPlayingLocal);
  // Read once, on mount. A later change of videoData doesn't reach this player, which is why
  // another talk needs another mount.
  const [media] = useState(() => {
    const { youtubeIdentifier, title } = ui.getState().videoData ?? {};
    return { youtubeIdentifier, title, ...findBeginning(session) };
  });
  const [talk] = useState(() => createYoutubeTalk(ui, progress));
  const analytics = useYoutubeAnalytics(ui, talk.talk);

  useEffect(() => {
    if (!isPlaying) talk.takePause();
  }, [isPlaying, talk]);
  // Handed to React as the cleanup, not called here, so leave runs when the player goes.
  useEffect(() => talk.leave, [talk]);

  // Kept the same between renders, because the frame's prepare callback is rebuilt whenever this
  // object changes.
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
