import { useEffect, useMemo, useRef, useState } from 'react';
import { type TranslationInfo, usePlayerDataQuery, useTranscriptQuery } from '@/data/services/operations';
import { useAppLocale } from '@/i18n/LocaleProvider';
import {
  DEFAULT_TRANSCRIPT_LANGUAGE,
  mapCuesWithDetailedTiming,
  resolveInitialTranscriptLanguage,
  type TranscriptParagraph,
} from './transcriptCues';
import { useFetchSubtitles } from './useFetchSubtitles';

/** A text that can be read; its paragraphs are none where nobody knows when they are said. */
interface TimedTranscript {
  readonly language: TranslationInfo['language'] | undefined;
  readonly paragraphs: readonly TranscriptParagraph[];
}

const NOTHING: TimedTranscript = { language: undefined, paragraphs: [] };

/** A talk's transcript in one language after another. The text of the last one stays until that of the next is complete. */
export function useTranscript(videoId: string) {
  const [language, setLanguage] = useState(DEFAULT_TRANSCRIPT_LANGUAGE);
  const document = useTranscriptQuery({ variables: { id: videoId, language } });
  const media = usePlayerDataQuery({ variables: { id: [Number(videoId)], isPublished: [true, false], language } });
  const playerData = media.data?.videos?.nodes?.[0]?.playerData;
  const { languages, subtitles, loading } = useFetchSubtitles(playerData, language);

  const appLocale = useAppLocale();
  useEffect(() => {
    if (languages.length === 0 || languages.some(({ languageCode }) => languageCode === language)) return;
    setLanguage(resolveInitialTranscriptLanguage(languages, appLocale));
  }, [languages, language, appLocale]);

  const translation = document.data?.translation;
  const merged = useMemo((): TimedTranscript => {
    if (!translation?.paragraphs || subtitles.length === 0) return NOTHING;
    const paragraphs = translation.paragraphs.map(({ cues }) => ({ cues: cues ?? [] }));
    return { language: translation.language, paragraphs: mapCuesWithDetailedTiming(paragraphs, subtitles) };
  }, [translation, subtitles]);
  const isLoading = document.loading || media.loading || loading;
  const shown = useRef(NOTHING);
  if (!isLoading) shown.current = merged;

  return { language, setLanguage, languages, translation, transcript: shown.current, isLoading };
}
