import { findLanguageByCode } from '../queries/languages';
import { type DatabaseQueryResult, useDatabaseQuery, videoTranslationQueryKey } from '../queries/useDatabaseQuery';
import { getVideoTranslation, type VideoTranslationRecord } from '../queries/videos';

/** A talk's texts in a language of the interface; null where there are none. */
export function useVideoTranslation(
  videoId: string | number | null | undefined,
  locale: string | null | undefined,
): DatabaseQueryResult<VideoTranslationRecord | null> {
  // not built yet: asks the service for texts that are missing.
  return useDatabaseQuery(
    videoTranslationQueryKey(videoId, locale),
    async (database) => {
      const language = await findLanguageByCode(database, locale ?? '');
      return language ? getVideoTranslation(database, String(videoId), language.id) : null;
    },
    { enabled: Boolean(videoId && locale) },
  );
}
