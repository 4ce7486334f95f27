import type { VideoPlayerUI } from '../session/types';
import { useVideoPlayerProgress, useVideoSession } from '../videoPlayerContext';

/** Whether this very talk lies in the player, also while it is paused. */
export const isLoaded =
  (talkId: string | number) =>
  ({ source, videoData }: VideoPlayerUI): boolean =>
    Boolean(source) && String(videoData?.videoId) === String(talkId);

/** Where a talk is, in seconds; 0 while another one plays, or none. */
export function useTranscriptCurrentTime(talkId: string | number): number {
  const isPlaying = useVideoSession(isLoaded(talkId));
  const { positionMsLocal } = useVideoPlayerProgress();
  return isPlaying ? positionMsLocal / 1000 : 0;
}
