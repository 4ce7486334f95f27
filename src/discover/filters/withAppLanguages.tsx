import { type ComponentType, useMemo } from 'react';
import { findLanguagesByCodesUsedInVideos, type LanguageRecord, toRecord } from '@/data/queries/languages';
import { useDatabaseQuery } from '@/data/queries/useDatabaseQuery';
import { useLocaleVersion } from '@/i18n/LocaleProvider';
import { availableSubtitleLanguages } from '@/i18n/languages';

/** Languages of the catalogue that are offered nowhere. */
const EXCLUDED_IDS = ['4', '12', '62', '92', '99', '168', '181'];

const QUERY_KEY = ['languages', 'subtitles', availableSubtitleLanguages, EXCLUDED_IDS];
const NONE: readonly LanguageRecord[] = [];

export interface AppLanguagesProps {
  /** In which some talk has subtitles, by name; none until they are read. */
  readonly languages: readonly LanguageRecord[];
}

/** Hands a view the languages that talks can be chosen by, and subtitles be read in. */
export function withAppLanguages<P extends AppLanguagesProps>(View: ComponentType<P>) {
  return function WithAppLanguages(props: Omit<P, keyof AppLanguagesProps>) {
    const { data = NONE } = useDatabaseQuery(QUERY_KEY, (database) =>
      findLanguagesByCodesUsedInVideos(database, availableSubtitleLanguages, EXCLUDED_IDS),
    );
    const localeVersion = useLocaleVersion();
    // biome-ignore lint/correctness/useExhaustiveDependencies: the labels follow the language of the interface.
    const languages = useMemo(() => data.map(toRecord), [data, localeVersion]);
    return <View {...(props as unknown as P)} languages={languages} />;
  };
}
