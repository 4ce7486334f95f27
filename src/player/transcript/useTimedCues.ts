import { useMemo, useRef } from 'react';
import { useServiceQuery } from '@/data/queries/useServiceQuery';
import { PlayerDataDocument } from '@/data/services/operations';
import { queryPartly } from '@/data/services/queryOnce';
import { useSubtitleList } from '../subtitles/sidecar';
import { normalizeSubtitleCode } from '../subtitles/subtitleChoice';
import { useSubtitleFile } from '../subtitles/useSubtitleFile';
import { parseWebVTT, sortLanguages, type TranscriptLanguageOption, type TranscriptTimingCue } from './transcriptCues';

interface TranscriptSource {
  readonly languages: readonly TranscriptLanguageOption[];
  /** Where the files with the times are listed. */
  readonly metadataUrl?: string;
}

const UNKNOWN: TranscriptSource = { languages: [] };

/** The talks service's word on a talk's media, or nothing of use. */
function readPlayerData(json: string | null | undefined): TranscriptSource {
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

async function askForPlayerData(videoId: string, language: string): Promise<string | null> {
  const variables = { id: [Number(videoId)], isPublished: [true, false], language };
  const { data, hasErrors } = await queryPartly(PlayerDataDocument, variables);
  const playerData = data?.videos?.nodes?.[0]?.playerData;
  if (!playerData && (!data?.videos || hasErrors)) throw new Error('No answer about the talk’s media');
  return playerData ?? null;
}

/** The languages of a talk's transcript, and when each cue is said in one of them; undefined until that is known. */
export function useTimedCues(videoId: string, language: string) {
  const media = useServiceQuery(['service', 'playerData', videoId, language], () =>
    askForPlayerData(videoId, language),
  );
  // What is known of the talk stays while the service is asked about another language.
  const known = useRef<string>(undefined);
  if (media.data) known.current = media.data;
  const source = known.current;
  const { languages, metadataUrl } = useMemo(() => readPlayerData(source), [source]);

  const list = useSubtitleList(metadataUrl);
  const code = normalizeSubtitleCode(language);
  const uri = list.data?.find((track) => normalizeSubtitleCode(track.language) === code)?.uri;
  const file = useSubtitleFile(uri);
  const isKnown =
    media.data !== undefined && (!metadataUrl || (list.data !== undefined && (!uri || file.data !== undefined)));
  const text = file.data;
  const cues = useMemo((): readonly TranscriptTimingCue[] | undefined => {
    if (!isKnown) return undefined;
    return text ? parseWebVTT(text) : [];
  }, [isKnown, text]);
  return { languages, cues, isFailed: media.isFailed || list.isFailed || file.isFailed };
}
