import { useEffect } from 'react';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { fetchVideosByIdsWithFallback } from '@/data/queries/fetchVideosByIdsWithFallback';
import { rereadTalks } from './rereadTalks';

interface Backfill {
  readonly ids: readonly string[];
  /** Each new one asks for another run. */
  readonly refreshNonce: number;
  readonly setBusy: (isBusy: boolean) => void;
  readonly fetchTag: string;
  readonly failureTag: string;
}

/** Fetches the talks that the device lacks; their cards show once they are stored. */
export function useBackfill({ ids, refreshNonce, setBusy, fetchTag, failureTag }: Backfill): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: a pull asks for another run
  useEffect(() => {
    if (ids.length === 0) {
      setBusy(false);
      return;
    }
    let isCurrent = true;
    setBusy(true);
    fetchVideosByIdsWithFallback(ids, fetchTag)
      .then(
        () => isCurrent && rereadTalks(ids),
        (error) => ErrorTracker.logError(failureTag, error, { videoIds: ids }),
      )
      .finally(() => isCurrent && setBusy(false));
    return () => {
      isCurrent = false;
    };
  }, [ids, refreshNonce, setBusy, fetchTag, failureTag]);
}
