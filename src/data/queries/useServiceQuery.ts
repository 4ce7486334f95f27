import { type Query, useQuery } from '@tanstack/react-query';
import { useIsLookedAt } from '@/ui/navigation/useIsLookedAt';

/** Apart from what is read from the database: whoever writes a talk invalidates all beneath `['video', id]`. */
export type ServiceQueryKey = readonly ['service', ...unknown[]];

export interface ServiceQueryOptions {
  readonly enabled?: boolean;
  /** How long an answer counts before a screen that opens asks again; five minutes unless told. */
  readonly staleTime?: number | ((query: Pick<Query, 'state'>) => number);
  /** How long an answer is kept that no screen shows; half an hour unless told. */
  readonly gcTime?: number;
}

export interface ServiceQueryResult<T> {
  /** Absent until there is an answer. "There is none" is one, and is told as null. */
  readonly data: T | undefined;
  /** The last try failed, or there is no network; false again once there is an answer. */
  readonly isFailed: boolean;
}

// A service that stumbles has soon found its feet; one that is down isn't asked more than twice a minute.
const FIRST_REST_MS = 3_000;
const LONGEST_REST_MS = 30_000;
const REST_GROWTH = 1.5;

/** When a query that failed is tried again. */
export const restAfter = (failures: number) =>
  Math.min(FIRST_REST_MS * REST_GROWTH ** Math.max(failures - 1, 0), LONGEST_REST_MS);

const isUnanswered = ({ state }: Pick<Query, 'state'>) => state.status !== 'success';

/**
 * Asks a service for what a screen shows. A failure is never an answer: it is asked again until there is one, or nobody
 * looks. So `ask` rejects for all that is none: no network, a failing or busy service, a web page, half an answer. The
 * next try follows at once when the network returns or the person comes back to the app.
 */
export function useServiceQuery<T>(
  key: ServiceQueryKey,
  ask: (signal: AbortSignal) => Promise<T>,
  options: ServiceQueryOptions = {},
): ServiceQueryResult<T> {
  const isLookedAt = useIsLookedAt();
  const { data, errorUpdateCount, isPaused } = useQuery({
    ...options,
    queryKey: key,
    queryFn: ({ signal }) => ask(signal),
    subscribed: isLookedAt,
    // The cache's own retries sit out their delay although the network is back.
    retry: false,
    refetchInterval: ({ state }) => (state.status === 'error' ? restAfter(state.errorUpdateCount) : false),
    refetchOnReconnect: isUnanswered,
    refetchOnWindowFocus: isUnanswered,
  });
  return { data, isFailed: data === undefined && (isPaused || errorUpdateCount > 0) };
}
