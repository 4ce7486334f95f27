import { useCallback, useEffect, useRef, useState } from 'react';
import { wait } from '@/core/withTimeout';
import type { HomeRefreshResult } from '@/homeContent/resolve';

/** A refresh that is over at once would only flicker. */
export const REFRESH_MIN_SPIN_MS = 2_000;

export interface RefreshCallbacks {
  readonly onRefresh: () => HomeRefreshResult | undefined | Promise<HomeRefreshResult | undefined>;
  readonly onPullStart: () => void;
  /** `durationMs` is the refresh's own time, without what it was made to last. */
  readonly onRefreshComplete?: (outcome: HomeRefreshResult, durationMs: number) => void;
  readonly onRefreshError?: (error: unknown) => void;
}

/** Lasts as long as the atom shall turn; a refresh that fails ends it at once. */
export async function spinWhile(refresh: RefreshCallbacks['onRefresh']) {
  const startedAt = Date.now();
  const spin = wait(REFRESH_MIN_SPIN_MS);
  try {
    const outcome = (await refresh()) ?? { success: true, contentUpdated: false };
    const durationMs = Date.now() - startedAt;
    await spin;
    return { outcome, durationMs };
  } finally {
    spin.cancel();
  }
}

/** One refresh at a time. The newest callbacks count; none is called once the screen is gone. */
export function usePullRefreshController(callbacks: RefreshCallbacks) {
  const [refreshing, setRefreshing] = useState(false);
  const latest = useRef(callbacks);
  latest.current = callbacks;
  const isInFlight = useRef(false);
  const isMounted = useRef(false);
  useEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
    };
  }, []);

  const beginPull = useCallback(() => latest.current.onPullStart(), []);
  const beginRefresh = useCallback(async () => {
    if (isInFlight.current) return;
    isInFlight.current = true;
    setRefreshing(true);
    const end = (report: () => void) => {
      isInFlight.current = false;
      if (!isMounted.current) return;
      setRefreshing(false);
      report();
    };
    await spinWhile(() => latest.current.onRefresh()).then(
      ({ outcome, durationMs }) => end(() => latest.current.onRefreshComplete?.(outcome, durationMs)),
      (error: unknown) => end(() => latest.current.onRefreshError?.(error)),
    );
  }, []);
  return { refreshing, beginPull, beginRefresh };
}
