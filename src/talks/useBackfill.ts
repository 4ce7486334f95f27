import { useEffect, useState } from 'react';
import { useDownloadStore } from '@/account/stores/downloads';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { fetchVideosByIdsWithFallback } from '@/data/queries/fetchVideosByIdsWithFallback';
import { useServiceQuery } from '@/data/queries/useServiceQuery';
import { rereadTalks } from './rereadTalks';

interface Options {
  /** Names the list in reports. */
  readonly fetchTag: string;
  readonly failureTag: string;
  /** Each new one asks for another run. */
  readonly refreshNonce?: number;
  readonly setBusy?: (isBusy: boolean) => void;
}

interface Backfill {
  readonly isBusy: boolean;
  /** Talks that neither the catalogue nor the service nor the device has. */
  readonly absentIds: readonly string[];
}

const NONE: readonly string[] = [];

/**
 * Fetches the talks of a user's list that the device lacks: lists come from an account and may name talks that this
 * device has never heard of. Their cards show once they are stored.
 */
export function useBackfill(
  ids: readonly string[],
  { fetchTag, failureTag, refreshNonce = 0, setBusy }: Options,
): Backfill {
  // What was found out holds while a shorter or longer list is looked through, and while some talks get no answer.
  const [absentIds, setAbsentIds] = useState(NONE);
  const fetchMissing = async (): Promise<readonly string[]> => {
    const { videos, failedIds } = await fetchVideosByIdsWithFallback(ids, fetchTag).catch((error) => {
      ErrorTracker.logError(failureTag, error, { videoIds: ids });
      throw error;
    });
    rereadTalks(ids);
    const known = new Set([...videos.map(({ id }) => id), ...failedIds]);
    const { downloads } = useDownloadStore.getState();
    const absent = ids.filter((id) => !known.has(id) && downloads[id]?.state !== 'DONE');
    if (failedIds.length === 0) return absent;
    setAbsentIds(absent);
    throw new Error(`No answer for ${failedIds.length} of ${ids.length} talks`);
  };
  const isAsked = ids.length > 0;
  const key = ['service', 'backfill', fetchTag, refreshNonce, ids] as const;
  const { data, isFailed } = useServiceQuery(key, fetchMissing, { enabled: isAsked });
  const isBusy = isAsked && !data && !isFailed;
  useEffect(() => setBusy?.(isBusy), [setBusy, isBusy]);
  if (data && data !== absentIds) setAbsentIds(data);
  return { isBusy, absentIds };
}
