import { useMemo } from 'react';
import type { SortOrder } from '@/data/queries/talkCatalogue';
import { useDatabaseQuery } from '@/data/queries/useDatabaseQuery';
import { findVideoIdsWithFilters, type VideoFilters } from '@/data/queries/videos';
import { useAppLocale } from '@/i18n/LocaleProvider';
import { readCardsAhead } from '@/talks/queries';
import { type ActiveFilter, filterByType, pluckValues } from './filters/activeFilters';

/** Talks that a search stored announce themselves to nobody; this often the archive looks for them. */
const LOOK_AGAIN_MS = 30_000;
/** As many as a large screen shows. */
const FIRST_CARDS = 16;

export function archiveQueryOf(filters: readonly ActiveFilter[], sortOrder: SortOrder): VideoFilters {
  const valuesOf = (type: ActiveFilter['type']) => pluckValues(filterByType(filters, type));
  const [topicTags, [languageId], durationFilters] = [valuesOf('topics'), valuesOf('languages'), valuesOf('duration')];
  return {
    ...(topicTags.length > 0 && { topicTags }),
    ...(languageId !== undefined && { languageId }),
    ...(durationFilters.length > 0 && { durationFilters }),
    sortOrder,
  };
}

/**
 * The ids of all talks on the device that pass the filters, in order; none while they are first read. Thousands of whole
 * talks would hold the app up each time; the cards read theirs as they come into sight.
 */
export function useArchive(filters: readonly ActiveFilter[], sortOrder: SortOrder) {
  const locale = useAppLocale();
  const query = useMemo(() => archiveQueryOf(filters, sortOrder), [filters, sortOrder]);
  return useDatabaseQuery(
    ['videos', 'archive', JSON.stringify(query)],
    async (database) => {
      const ids = await findVideoIdsWithFilters(database, query);
      await readCardsAhead(database, ids.slice(0, FIRST_CARDS), locale);
      return ids;
    },
    // Whoever shows the talks hears of other talks, not of each look.
    { refetchInterval: LOOK_AGAIN_MS, notifyOnChangeProps: ['data', 'isLoading'] },
  );
}
