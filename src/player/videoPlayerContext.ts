import { createContext, useContext } from 'react';
import { type StoreApi, useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { PLAYER_MODE } from './playerMode';
import type { VideoPlayerProgress, VideoPlayerUI } from './session/types';

export const VideoPlayerUIContext = createContext<StoreApi<VideoPlayerUI> | null>(null);
export const VideoPlayerProgressContext = createContext<StoreApi<VideoPlayerProgress> | null>(null);

const whole = <T>(state: T): T => state;

/** For what reads the session at the moment of an event; it is drawn anew by nothing. */
export function useVideoSessionStore(): StoreApi<VideoPlayerUI> {
  const session = useContext(VideoPlayerUIContext);
  if (!session) throw new Error('useVideoPlayerUI must be used within VideoPlayerProvider');
  return session;
}

/** What the selector picks, one value or a record of several; no other change draws its reader anew. */
export const useVideoSession = <T>(selector: (session: VideoPlayerUI) => T): T =>
  useStore(useVideoSessionStore(), useShallow(selector));

/** A selector of several fields. */
export const pick =
  <K extends keyof VideoPlayerUI>(...keys: readonly K[]) =>
  (session: VideoPlayerUI): Pick<VideoPlayerUI, K> =>
    Object.fromEntries(keys.map((key) => [key, session[key]])) as unknown as Pick<VideoPlayerUI, K>;

/** All of the session, drawn anew with any change in it. */
export const useVideoPlayerUI = (): VideoPlayerUI => useVideoSession(whole);

/** Whether a talk lies in the bar. One on YouTube has no small form: it waits unseen for its page. */
export const isInBar = ({ source, videoData, playerMode }: VideoPlayerUI): boolean =>
  Boolean(source) && !videoData?.youtubeIdentifier && playerMode === PLAYER_MODE.MINI;

export function useVideoPlayerProgress(): VideoPlayerProgress {
  const progress = useContext(VideoPlayerProgressContext);
  if (!progress) throw new Error('useVideoPlayerProgress must be used within VideoPlayerProvider');
  return useStore(progress, whole);
}
