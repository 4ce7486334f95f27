import { useMemo, useRef } from 'react';
import { useSubtitleSidecar } from '../subtitles/sidecar';
import { normalizeSubtitleCode } from '../subtitles/subtitleChoice';
import { useTimedCues } from './timedCues';
import { sortLanguages, type TranscriptLanguageOption, type TranscriptTimingCue } from './transcriptCues';

interface TranscriptSource {
  readonly languages: readonly TranscriptLanguageOption[];
  /** Where the files with the times are listed. */
  readonly metadataUrl?: string;
}

const UNKNOWN: TranscriptSource = { languages: [] };
const NO_CUES: readonly TranscriptTimingCue[] = [];

/** The talks service's word on a talk's media, or nothing of use. */
function readPlayerData(json: string | undefined): TranscriptSource {
  if (!json) return UNKNOWN;
  try {
    const { languages, resources } = JSON.parse(json);
    const metadataUrl = resources?.hls?.metadata;
    return {
      languages: Array.isArray(languages) ? sortLanguages(languages) : [],
      metadataUrl: typeof metadataUrl === 'string' ? metadataUrl : undefined,
    };
  } catch {
    return UNKNOWN;
  }
}

/** The languages of a talk's transcript, and the timed cues of one of them. What is known stays while more is asked. */
export function useFetchSubtitles(playerData: string | null | undefined, language: string) {
  const known = useRef<string>(undefined);
  if (playerData) known.current = playerData;
  const source = known.current;
  const { languages, metadataUrl } = useMemo(() => readPlayerData(source), [source]);
  const sidecar = useSubtitleSidecar(metadataUrl);
  const code = normalizeSubtitleCode(language);
  const uri = sidecar.tracks.find((track) => normalizeSubtitleCode(track.language) === code)?.uri;
  const cues = useTimedCues(uri);
  return { languages, subtitles: cues ?? NO_CUES, loading: sidecar.loading || !cues };
}
