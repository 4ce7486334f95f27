import { useMemo } from 'react';
import type { LiveStoreDatabase } from '@/data/database/schema';
import { queryClient } from '@/data/queries/client';
import { useDatabaseQuery } from '@/data/queries/useDatabaseQuery';
import { findVideosWithFilters, readCatalogueMark, type VideoFilters, type VideoRecord } from '@/data/queries/videos';
import { type ActiveFilter, filterByType, pluckValues } from './filters/activeFilters';
import type { SortOrder } from './filters/FilterList';

/** Talks found by a search announce themselves to nobody; this often the archive looks for them. */
const LOOK_AGAIN_MS = 30_000;

const ARCHIVE_KEY = ['videos', 'archive'] as const;
const MARK_KEY = ['videos', 'mark'] as const;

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

/** The very same talks wherever they have not changed, so that a list that was read again draws nothing again. */
export function keepTalks(known: readonly VideoRecord[] | undefined, read: readonly VideoRecord[]) {
  if (!known) return read;
  const knownById = new Map(known.map((talk) => [talk.id, talk]));
  const kept = read.map((talk) => {
    const before = knownById.get(talk.id);
    return before?.updatedAt === talk.updatedAt ? before : talk;
  });
  return kept.length === known.length && kept.every((talk, index) => talk === known[index]) ? known : kept;
}

async function lookAgain(database: LiveStoreDatabase): Promise<string> {
  const mark = await readCatalogueMark(database);
  const known = queryClient.getQueryData(MARK_KEY);
  if (known !== undefined && known !== mark) void queryClient.invalidateQueries({ queryKey: ARCHIVE_KEY });
  return mark;
}

/** All talks on the device that pass the filters, in order; none while they are first read. */
export function useArchive(filters: readonly ActiveFilter[], sortOrder: SortOrder) {
  const query = useMemo(() => archiveQueryOf(filters, sortOrder), [filters, sortOrder]);
  useDatabaseQuery(MARK_KEY, lookAgain, { refetchInterval: LOOK_AGAIN_MS });
  return useDatabaseQuery(
    [...ARCHIVE_KEY, JSON.stringify(query)],
    (database) => findVideosWithFilters(database, query),
    { structuralSharing: (known, read) => keepTalks(known as VideoRecord[] | undefined, read as VideoRecord[]) },
  );
}
