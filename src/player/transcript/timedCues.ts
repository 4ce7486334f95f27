/** The timed cues of transcripts: one request a file, however many wait for it, and the last ten files at hand. */
import { useEffect, useState } from 'react';
import { fetchText } from '../subtitles/fetchText';
import { parseWebVTT, type TranscriptTimingCue } from './transcriptCues';

type Cues = readonly TranscriptTimingCue[];

interface SharedRequest {
  consumers: number;
  readonly controller: AbortController;
  readonly cues: Promise<Cues>;
}

const KEPT_FILES = 10;
const TIMEOUT_MS = 20_000;
const NO_CUES: Cues = [];

const files = new Map<string, Cues>();
const requests = new Map<string, SharedRequest>();

function start(uri: string): SharedRequest {
  const controller = new AbortController();
  const load = async () => {
    try {
      const cues = parseWebVTT(await fetchText({ url: uri, signal: controller.signal, timeoutMs: TIMEOUT_MS }));
      files.set(uri, cues);
      const [oldest] = files.keys();
      if (files.size > KEPT_FILES && oldest !== undefined) files.delete(oldest);
      return cues;
    } finally {
      if (requests.get(uri) === request) requests.delete(uri);
    }
  };
  const request: SharedRequest = { consumers: 0, controller, cues: Promise.resolve().then(load) };
  requests.set(uri, request);
  return request;
}

/** Returns the way to stop waiting; a request for which nobody waits any more is cancelled. */
export function waitForCues(uri: string, take: (cues: Cues) => void): () => void {
  const request = requests.get(uri) ?? start(uri);
  request.consumers += 1;
  let isWaiting = true;
  request.cues
    .catch((failure: unknown) => {
      if (isWaiting) console.warn('Error fetching subtitles:', failure);
      return NO_CUES;
    })
    .then((cues) => isWaiting && take(cues));
  return () => {
    isWaiting = false;
    request.consumers -= 1;
    if (request.consumers > 0 || requests.get(uri) !== request) return;
    requests.delete(uri);
    request.controller.abort();
  };
}

/** The cues of a file; undefined while they are on their way, none when it can't be had. */
export function useTimedCues(uri: string | undefined): Cues | undefined {
  const [loaded, setLoaded] = useState<{ readonly uri: string; readonly cues: Cues }>();
  useEffect(() => {
    if (uri === undefined) return;
    const take = (cues: Cues) => setLoaded({ uri, cues });
    const kept = files.get(uri);
    return kept ? take(kept) : waitForCues(uri, take);
  }, [uri]);
  if (uri === undefined) return NO_CUES;
  return loaded?.uri === uri ? loaded.cues : files.get(uri);
}
