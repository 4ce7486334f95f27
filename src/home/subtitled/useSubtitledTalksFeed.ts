import { useUserSettingsStore } from '@/account/stores/settings';
import { findLanguageByCode } from '@/data/queries/languages';
import { useDatabaseQuery } from '@/data/queries/useDatabaseQuery';
import { findVideosWithFilters, hasVideosForLanguage, type VideoRecord } from '@/data/queries/videos';
import { useAppLocale } from '@/i18n/LocaleProvider';
import { useHeldRows } from '@/ui/navigation/useHeldInSight';

const NO_TALKS: readonly VideoRecord[] = [];
const idOf = ({ id }: VideoRecord) => id;

export interface SubtitledTalks {
  /** The feed stands in home's place. */
  readonly isActive: boolean;
  /** There are talks with subtitles in the reader's language, and it isn't English; undefined until that is known. */
  readonly hasSubtitledTalks: boolean | undefined;
  readonly videos: readonly VideoRecord[];
  readonly isLoading: boolean;
  readonly subtitleLanguage: string | undefined;
}

/** The talks with subtitles in the language of the app, and whether home shows them alone. */
export function useSubtitledTalksFeed(): SubtitledTalks {
  const locale = useAppLocale();
  const isWanted = useUserSettingsStore((settings) => settings.subtitledTalksOnly);
  const isForeign = locale !== 'en';

  const language = useDatabaseQuery(['language', 'code', locale], (database) => findLanguageByCode(database, locale), {
    enabled: isForeign,
  });
  const languageId = language.data?.id ?? '';
  const isKnown = isForeign && languageId !== '';
  const { data: exists } = useDatabaseQuery(
    ['videos', 'subtitled', 'exists', languageId],
    (database) => hasVideosForLanguage(database, languageId),
    { enabled: isKnown },
  );
  const isUnknownLanguage = language.data === null || language.error !== null;
  const isActive = isWanted && isForeign && exists !== false && !isUnknownLanguage;
  const talks = useDatabaseQuery(
    ['videos', 'subtitled', languageId],
    (database) => findVideosWithFilters(database, { languageId, sortOrder: 'newest' }),
    { enabled: isActive && isKnown },
  );
  // Whoever comes back from one of them finds the others where they were.
  const videos = useHeldRows((isActive && talks.data) || NO_TALKS, idOf, isActive && languageId, 'tab');
  return {
    isActive,
    hasSubtitledTalks: isForeign && !isUnknownLanguage && exists,
    videos,
    isLoading: isActive && (!isKnown || talks.isLoading),
    subtitleLanguage: isActive ? language.data?.code : undefined,
  };
}
