import { useVideoPlayerProgress, useVideoSession } from '../videoPlayerContext';

/** Where a talk is, in seconds; 0 while another one plays, or none. */
export function useTranscriptCurrentTime(talkId: string | number): number {
  const isPlaying = useVideoSession(
    ({ source, videoData }) => Boolean(source) && String(videoData?.videoId) === String(talkId),
  );
  const { positionMsLocal } = useVideoPlayerProgress();
  return isPlaying ? positionMsLocal / 1000 : 0;
}
