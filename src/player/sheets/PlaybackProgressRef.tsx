import { type RefObject, useLayoutEffect } from 'react';
import type { PlaybackProgress } from '../playerEvents';
import { useVideoPlayerProgress } from '../videoPlayerContext';

/** Keeps the position where a press finds it, so that the sheet around it need not be drawn with each report. */
export function PlaybackProgressRef({ progressRef }: { readonly progressRef: RefObject<PlaybackProgress> }) {
  const { positionMsLocal, durationMs } = useVideoPlayerProgress();
  useLayoutEffect(() => {
    progressRef.current = { positionMs: positionMsLocal, durationMs };
  }, [progressRef, positionMsLocal, durationMs]);
  return null;
}
