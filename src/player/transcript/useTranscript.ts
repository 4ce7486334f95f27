import { useEffect, useMemo, useRef, useState } from 'react';
import type { TranslationInfo } from '@/data/services/operations';
import { useAppLocale } from '@/i18n/LocaleProvider';
import {
  DEFAULT_TRANSCRIPT_LANGUAGE,
  mapCuesWithDetailedTiming,
  resolveInitialTranscriptLanguage,
  type TranscriptParagraph,
} from './transcriptCues';
import { useTimedCues } from './useTimedCues';
import { useTranscriptText } from './useTranscriptText';

/** A text that can be read; its paragraphs are none where nobody knows when they are said. */
interface TimedTranscript {
  readonly language: TranslationInfo['language'] | undefined;
  readonly paragraphs: readonly TranscriptParagraph[];
}

const NOTHING: TimedTranscript = { language: undefined, paragraphs: [] };

/**
 * A talk's transcript in one language after another. The text of the last one stays until that of the next is complete,
 * or fails to come: nobody should read one language under the name of another for long.
 */
export function useTranscript(videoId: string) {
  const [language, setLanguage] = useState(DEFAULT_TRANSCRIPT_LANGUAGE);
  const text = useTranscriptText(videoId, language);
  const { languages, cues, isFailed } = useTimedCues(videoId, language);

  const appLocale = useAppLocale();
  useEffect(() => {
    if (languages.length === 0 || languages.some(({ languageCode }) => languageCode === language)) return;
    setLanguage(resolveInitialTranscriptLanguage(languages, appLocale));
  }, [languages, language, appLocale]);

  const translation = text.data;
  const merged = useMemo((): TimedTranscript | undefined => {
    if (translation === undefined || !cues) return undefined;
    if (!translation?.paragraphs || cues.length === 0) return NOTHING;
    const paragraphs = translation.paragraphs.map((paragraph) => ({ cues: paragraph.cues ?? [] }));
    return { language: translation.language, paragraphs: mapCuesWithDetailedTiming(paragraphs, cues) };
  }, [translation, cues]);
  const shown = useRef(NOTHING);
  if (merged) shown.current = merged;
  else if (text.isFailed || isFailed) shown.current = NOTHING;

  return { language, setLanguage, languages, translation, transcript: shown.current, isLoading: !merged };
}
