import { type Query, type QueryKey, type UseQueryOptions, useQuery } from '@tanstack/react-query';
import { createContext, type ReactNode, useContext } from 'react';
import type { LiveStoreDatabase } from '../database/schema';
import { COLLECTION_TIME_MS } from './client';

const DatabaseContext = createContext<LiveStoreDatabase | null>(null);

/** Hands the open database, or null while it is opening, to everything below. */
export function DatabaseProvider(props: {
  readonly database: LiveStoreDatabase | null;
  readonly children?: ReactNode;
}) {
  return <DatabaseContext.Provider value={props.database}>{props.children}</DatabaseContext.Provider>;
}

export function useDatabase(): LiveStoreDatabase | null {
  return useContext(DatabaseContext);
}

const DATABASE_SOURCE = 'liveStore';

export type DatabaseQueryOptions<T> = Omit<
  UseQueryOptions<T, Error, T, QueryKey>,
  'queryKey' | 'queryFn' | 'enabled'
> & {
  readonly enabled?: boolean;
};

export interface DatabaseQueryResult<T> {
  /** Absent until the first load has ended. */
  readonly data: T | undefined;
  readonly isLoading: boolean;
  readonly isFetching: boolean;
  readonly error: Error | null;
  /** Loads now, also where the query is not enabled. */
  readonly refetch: () => Promise<unknown>;
}

/** How the cache reads from the database, also for code that reads ahead of a screen. */
export function databaseQueryOptions<T>(
  database: LiveStoreDatabase | null,
  queryKey: QueryKey,
  queryFn: (database: LiveStoreDatabase) => Promise<T>,
  options: Omit<DatabaseQueryOptions<T>, 'enabled'> = {},
) {
  return {
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: COLLECTION_TIME_MS,
    networkMode: 'always' as const, // a phone without a network still has its database
    ...options,
    meta: { ...options.meta, source: DATABASE_SOURCE },
    queryKey,
    queryFn: async () => {
      if (!database) throw new Error('Database not available');
      return queryFn(database);
    },
  };
}

/**
 * Reads the database and shares the answer under `queryKey` with every screen that asks the same. The answer stands until
 * somebody who wrote to the database invalidates it; ids in keys are texts.
 */
export function useDatabaseQuery<T>(
  queryKey: QueryKey,
  queryFn: (database: LiveStoreDatabase) => Promise<T>,
  { enabled = true, ...options }: DatabaseQueryOptions<T> = {},
): DatabaseQueryResult<T> {
  const database = useDatabase();
  // The result as it is: who reads only its data is drawn anew for other data alone, not for each look at the database.
  return useQuery({
    ...databaseQueryOptions(database, queryKey, queryFn, options),
    enabled: enabled && database !== null,
  });
}

/** Picks the database's queries out of the cache: whoever changes many rows invalidates them all with this. */
export function isDatabaseQuery(query: Pick<Query, 'meta'>): boolean {
  return query.meta?.source === DATABASE_SOURCE;
}

/** The key of a talk's texts in a language of the interface. */
export function videoTranslationQueryKey(
  videoId: string | number | null | undefined,
  locale: string | null | undefined,
) {
  return [
    'video',
    videoId === null || videoId === undefined ? videoId : String(videoId),
    'translation',
    locale,
  ] as const;
}
