import { useMemo } from 'react';
import { useSubtitleFile } from './useSubtitleFile';
import { parseWebVTT, type SubtitleCue } from './webvtt';

/** The cues of the file at an address; none until it is there. */
export function useSubtitleCues(uri: string | null | undefined): readonly SubtitleCue[] {
  const { data } = useSubtitleFile(uri);
  return useMemo(() => parseWebVTT(data), [data]);
}
