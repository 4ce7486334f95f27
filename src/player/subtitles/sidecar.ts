/** The list of subtitles that lies beside a talk's stream: one WebVTT file a language. */
import { useEffect, useRef, useState } from 'react';
import { toError } from '@/core/toError';
import { fetchText, isMissingFile } from './fetchText';

export interface SidecarTrack {
  /** In lower case. */
  readonly language: string;
  readonly uri: string;
}

export interface SidecarState {
  readonly loading: boolean;
  readonly error: Error | undefined;
  readonly tracks: readonly SidecarTrack[];
}

const MISSING_REST_MS = 600_000; // a list that isn't there won't appear within minutes
const TIMEOUT_MS = 10_000; // the stream's own subtitles wait for this list
const LOADING: SidecarState = { loading: true, error: undefined, tracks: [] };

const successes = new Map<string, readonly SidecarTrack[]>();
const failures = new Map<string, { readonly error: Error; readonly at: number }>();

export async function fetchSidecarTracks(url: string, signal?: AbortSignal): Promise<readonly SidecarTrack[]> {
  return readTracks(JSON.parse(await fetchText({ url, signal, timeoutMs: TIMEOUT_MS })));
}

export function readTracks(list: unknown): readonly SidecarTrack[] {
  const subtitles = (list as { readonly subtitles?: unknown } | null)?.subtitles;
  if (!Array.isArray(subtitles)) return [];
  return subtitles.flatMap((entry: { readonly code?: unknown; readonly webvtt?: unknown } | null) => {
    const language = String(entry?.code ?? '').toLowerCase();
    const uri = entry?.webvtt;
    return language && typeof uri === 'string' && uri.startsWith('https://') ? { language, uri } : [];
  });
}

export function recentFailure(url: string): Error | undefined {
  const failure = failures.get(url);
  if (failure && Date.now() - failure.at < MISSING_REST_MS) return failure.error;
  failures.delete(url);
  return undefined;
}

const found = (tracks: readonly SidecarTrack[]): SidecarState => ({ loading: false, error: undefined, tracks });

/** What is known without asking anybody; undefined when one of the addresses has to be asked. */
export function settledFromCache(urls: readonly string[]): SidecarState | undefined {
  let error: Error | undefined;
  for (const url of urls) {
    const tracks = successes.get(url);
    if (tracks) return found(tracks);
    error = recentFailure(url);
    if (!error) return undefined;
  }
  return { loading: false, error, tracks: [] };
}

/** Asks one address after the other until one answers. */
export async function loadTracks(urls: readonly string[], signal?: AbortSignal): Promise<SidecarState> {
  let error: Error | undefined;
  for (const url of urls) {
    const known = successes.get(url);
    if (known) return found(known);
    const recent = recentFailure(url);
    if (recent) {
      error = recent;
      continue;
    }
    try {
      const tracks = await fetchSidecarTracks(url, signal);
      successes.set(url, tracks);
      return found(tracks);
    } catch (failure) {
      if (signal?.aborted) break;
      error = toError(failure);
      if (isMissingFile(error)) failures.set(url, { error, at: Date.now() });
    }
  }
  return { loading: false, error, tracks: [] };
}

const isSame = (a: SidecarState, b: SidecarState) =>
  a.loading === b.loading && a.error === b.error && (a.tracks === b.tracks || a.tracks.length + b.tracks.length === 0);

/** The subtitles listed at the first address, or else at the second. */
export function useSubtitleSidecar(primary?: string | null, secondary?: string | null): SidecarState {
  // The same list may come to stand at the first place once more is known of the talk.
  const first = primary || secondary || undefined;
  const second = secondary && secondary !== first ? secondary : undefined;
  const [state, setState] = useState<SidecarState>(() => settledFromCache(listOf(first, second)) ?? LOADING);
  const shown = useRef(state);

  useEffect(() => {
    const show = (next: SidecarState) => {
      if (isSame(shown.current, next)) return;
      shown.current = next;
      setState(next);
    };
    const urls = listOf(first, second);
    const settled = settledFromCache(urls);
    show(settled ?? LOADING);
    if (settled) return undefined;
    const controller = new AbortController();
    void loadTracks(urls, controller.signal).then((next) => {
      if (!controller.signal.aborted) show(next);
    });
    return () => controller.abort();
  }, [first, second]);

  return state;
}

const listOf = (...urls: readonly (string | undefined)[]): readonly string[] => urls.flatMap((url) => url ?? []);
