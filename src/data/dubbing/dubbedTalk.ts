import { useDatabaseQuery } from '@/data/queries/useDatabaseQuery';
import { findVideoVocariData } from '@/data/queries/videos';

const RETRY = { retry: 3, retryDelay: 1_000 };

/** A talk's dubbed streams and where its subtitles are listed. */
export function useVideoVocariData(videoId: string | number | null | undefined) {
  const id = String(videoId ?? '');
  return useDatabaseQuery(['videoHasDubbedStreams', id], (database) => findVideoVocariData(database, id), {
    ...RETRY,
    enabled: id !== '',
  });
}

/** False while it is not known. */
export function useVideoHasDubbedStreams(videoId: string | number | null | undefined): boolean {
  return useVideoVocariData(videoId).data?.hasDubbedStreams ?? false;
}

/** A download holds one voice, so talks with several aren't newly downloaded; what is on the device stays. */
export function isDownloadDisabledForDub(talk: {
  readonly hasDubbedStreams: boolean;
  readonly isDownloaded: boolean;
  readonly isDownloading: boolean;
}): boolean {
  return talk.hasDubbedStreams && !talk.isDownloaded && !talk.isDownloading;
}

/** The language heard; undefined for a talk with one voice. */
export function resolveAudioDubbedLanguage(
  hasDubbedStreams: boolean,
  isEnabled: boolean,
  selectedLanguage: string | null | undefined,
  originalLanguage: string,
): string | undefined {
  if (!hasDubbedStreams) return undefined;
  return (isEnabled && selectedLanguage) || originalLanguage;
}

export const buildVocariTogglePayload = <Base extends object>(change: {
  readonly base: Base;
  readonly state: boolean;
  readonly previousState: boolean;
  readonly dubbedLanguage: string;
}) => ({
  ...change.base,
  vocari_toggle_state: change.state,
  vocari_toggle_previous_state: change.previousState,
  dubbed_language: change.dubbedLanguage,
});

export const buildSetDubbedLanguagePayload = <Base extends object>(change: {
  readonly base: Base;
  readonly dubbedLanguage: string;
}) => ({ ...change.base, dubbed_language: change.dubbedLanguage });
