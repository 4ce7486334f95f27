import { useServiceQuery } from '@/data/queries/useServiceQuery';
import { type Transcript, TranscriptDocument } from '@/data/services/operations';
import { queryPartly } from '@/data/services/queryOnce';
import { DEFAULT_TRANSCRIPT_LANGUAGE } from './transcriptCues';

type Translation = NonNullable<Transcript['translation']>;

export async function askForTranslation(id: string, language: string): Promise<Translation | null> {
  const { data, hasErrors } = await queryPartly(TranscriptDocument, { id, language });
  if (data?.translation) return data.translation;
  if (!data || hasErrors) throw new Error('No answer about the transcript');
  return null;
}

/** What a talk says, in one language; null where nobody has written it down. */
export const useTranscriptText = (videoId: string | undefined, language: string) =>
  useServiceQuery(['service', 'transcript', videoId, language], () => askForTranslation(videoId ?? '', language), {
    enabled: Boolean(videoId),
  });

/** Whether there is something to read; undefined until it is known. */
export function useHasTranscript(videoId: string | undefined): boolean | undefined {
  const { data } = useTranscriptText(videoId, DEFAULT_TRANSCRIPT_LANGUAGE);
  return data === undefined ? undefined : data !== null;
}
