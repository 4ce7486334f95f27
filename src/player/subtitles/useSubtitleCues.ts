import { useEffect, useState } from 'react';
import { toError } from '@/core/toError';
import { fetchText } from './fetchText';
import { parseWebVTT, type SubtitleCue } from './webvtt';

export interface SubtitleCuesState {
  readonly loading: boolean;
  readonly error: Error | undefined;
  readonly cues: readonly SubtitleCue[];
}

const NOTHING: SubtitleCuesState = { loading: false, error: undefined, cues: [] };
const LOADING: SubtitleCuesState = { ...NOTHING, loading: true };

/** Each file is read once. */
const states = new Map<string, SubtitleCuesState>();

async function loadCues(uri: string, signal: AbortSignal): Promise<SubtitleCuesState> {
  try {
    const state = { ...NOTHING, cues: parseWebVTT(await fetchText({ url: uri, signal })) };
    states.set(uri, state);
    return state;
  } catch (failure) {
    return { ...NOTHING, error: toError(failure) };
  }
}

/** The cues of the file at an address. Another address gives no cues until its file is there. */
export function useSubtitleCues(uri: string | null | undefined): SubtitleCuesState {
  const [loaded, setLoaded] = useState<{ readonly uri: string; readonly state: SubtitleCuesState }>();
  useEffect(() => {
    if (!uri || states.has(uri)) return;
    const controller = new AbortController();
    void loadCues(uri, controller.signal).then((state) => {
      if (!controller.signal.aborted) setLoaded({ uri, state });
    });
    return () => controller.abort();
  }, [uri]);
  if (!uri) return NOTHING;
  return states.get(uri) ?? (loaded?.uri === uri ? loaded.state : LOADING);
}
