/** The list of subtitles that lies beside a talk's stream: one WebVTT file a language. */
import { type ServiceQueryResult, useServiceQuery } from '@/data/queries/useServiceQuery';
import { fetchTextOrNone } from './fetchText';

export interface SidecarTrack {
  /** In lower case. */
  readonly language: string;
  readonly uri: string;
}

const MISSING_REST_MS = 600_000; // a list that isn't there won't appear within minutes
const TIMEOUT_MS = 10_000; // the stream's own subtitles wait for this list
const NONE: readonly SidecarTrack[] = [];

function readTracks(list: unknown): readonly SidecarTrack[] {
  const subtitles = (list as { readonly subtitles?: unknown } | null)?.subtitles;
  if (!Array.isArray(subtitles)) return NONE;
  return subtitles.flatMap((entry: { readonly code?: unknown; readonly webvtt?: unknown } | null) => {
    const language = String(entry?.code ?? '').toLowerCase();
    const uri = entry?.webvtt;
    return language && typeof uri === 'string' && uri.startsWith('https://') ? { language, uri } : [];
  });
}

/** Null where there is no list. */
export async function fetchSidecarTracks(url: string, signal?: AbortSignal): Promise<readonly SidecarTrack[] | null> {
  const list = await fetchTextOrNone({ url, signal, timeoutMs: TIMEOUT_MS });
  return list === null ? null : readTracks(JSON.parse(list));
}

export const useSubtitleList = (url: string | undefined): ServiceQueryResult<readonly SidecarTrack[] | null> =>
  useServiceQuery(['service', 'subtitleFiles', url], (signal) => fetchSidecarTracks(url ?? '', signal), {
    enabled: url !== undefined,
    // A list that was found holds for the run: one asked for again could take the subtitles from a playing talk.
    staleTime: ({ state }) => (state.data === null ? MISSING_REST_MS : Number.POSITIVE_INFINITY),
    gcTime: Number.POSITIVE_INFINITY,
  });

/** The subtitles listed at the first address, or else at the second. */
export function useSubtitleSidecar(primary?: string | null, secondary?: string | null) {
  // The same list may come to stand at the first place once more is known of the talk.
  const url = primary || secondary || undefined;
  const first = useSubtitleList(url);
  const other = secondary && secondary !== url && (first.isFailed || first.data === null) ? secondary : undefined;
  const second = useSubtitleList(other);
  const { data, isFailed } = other ? second : first;
  return { tracks: data ?? NONE, loading: url !== undefined && data === undefined && !isFailed };
}
