import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { isFresh } from '@/core/isFresh';
import type { LiveStoreDatabase } from '@/data/database/schema';
import { getStorageValue, setStorageValue } from '@/data/database/storage';
import { queryClient } from '@/data/queries/client';
import { useDatabase, useDatabaseQuery } from '@/data/queries/useDatabaseQuery';
import { useServiceQuery } from '@/data/queries/useServiceQuery';
import { devicesApi } from '@/data/services/devicesApi';
import { DAY } from '@/ui/metrics';
import { isAnswered } from '../isAnswered';

interface DownloadDetails {
  /** What the service offers of the talk. Outside data; absent where it offers nothing. */
  readonly downloads?: { readonly video?: unknown } | null;
  /** Milliseconds since the epoch. */
  readonly updatedAt?: number;
}

const storageKey = (talkId: string) => `downloadDetails_${talkId}`;
const detailsQueryKey = (talkId: string) => ['video', talkId, 'downloadDetails'] as const;

/** What is stored of a talk's downloads; null for nothing, and for a damaged record. */
export async function readDownloadDetails(database: LiveStoreDatabase, talkId: string) {
  const text = await getStorageValue(database, storageKey(talkId));
  try {
    return text ? (JSON.parse(text) as DownloadDetails | null) : null;
  } catch {
    return null;
  }
}

/** Null where the service says that there is no such talk; rejects for all but its own words. */
export async function fetchDownloadDetails(
  database: LiveStoreDatabase,
  talkId: string,
): Promise<DownloadDetails | null> {
  const answer = await devicesApi.getVideoById<Pick<DownloadDetails, 'downloads'>>(talkId);
  if (!isAnswered(answer)) throw new Error(`No answer about the downloads of talk ${talkId}`);
  // Services say so in passing, too, while they are renewed: what is stored stays.
  if (!answer.ok) return null;
  const details: DownloadDetails = { downloads: answer.data?.downloads, updatedAt: Date.now() };
  await setStorageValue(database, storageKey(talkId), JSON.stringify(details)).catch((error) =>
    ErrorTracker.logError('useIsDownloadable.load', error, { id: talkId }),
  );
  return details;
}

export const hasFiles = ({ downloads }: DownloadDetails): boolean =>
  Array.isArray(downloads?.video) && downloads.video.length > 0;

/** Whether there is anything to download of a talk; undefined while that isn't known. Asked for once a day. */
export function useIsDownloadable(talkId: string | undefined): boolean | undefined {
  const id = talkId ?? '';
  const database = useDatabase();
  const { data: stored } = useDatabaseQuery(detailsQueryKey(id), (open) => readDownloadDetails(open, id), {
    enabled: id !== '',
  });
  const isDue = stored !== undefined && !isFresh(stored?.updatedAt, DAY);
  const { data: answer } = useServiceQuery(
    ['service', 'downloadDetails', id],
    async () => {
      if (!database) throw new Error('Database not available');
      const details = await fetchDownloadDetails(database, id);
      if (details) queryClient.setQueryData(detailsQueryKey(id), details);
      return details;
    },
    { enabled: id !== '' && isDue },
  );
  if (stored) return hasFiles(stored);
  return answer === null ? false : undefined;
}
