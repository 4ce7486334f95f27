import { inArray } from 'drizzle-orm';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { toError } from '@/core/toError';
import { getLiveStoreDatabase } from '@/data/database/front';
import { type LiveStoreDatabase, videoViewCount } from '@/data/database/schema';
import { queryClient } from '@/data/queries/client';
import { gather } from '@/data/queries/gather';
import { type DatabaseQueryResult, useDatabaseQuery } from '@/data/queries/useDatabaseQuery';
import { createOrUpdateVideoViewCount, type VideoViewCountRecord } from '@/data/queries/videos';
import { devicesApi } from '@/data/services/devicesApi';

/** Every card that is drawn asks for its talk's count; nobody minds one that is a few hours old. */
const FRESH_MS = 21_600_000;

const recordOf = gather(async (database, ids) => {
  const records = await database
    .select()
    .from(videoViewCount)
    .where(inArray(videoViewCount.id, [...ids]));
  return new Map(records.map((record) => [record.id, record]));
});

export const viewCountQueryKey = (videoId: string) => ['video', videoId, 'viewCount'] as const;

export const readViewCount = async (database: LiveStoreDatabase, videoId: string) =>
  (await recordOf(database, videoId))?.viewCount ?? null;

/** The stored count; null while none is stored. */
export function useVideoViewCount(videoId: string | number | null | undefined): DatabaseQueryResult<number | null> {
  const id = String(videoId ?? '');
  return useDatabaseQuery(viewCountQueryKey(id), (database) => readViewCount(database, id), { enabled: id !== '' });
}

export { useVideoViewCount as useVideoViewCountFromVideo };

export function isViewCountFresh(
  stored: Pick<VideoViewCountRecord, 'viewCount' | 'updatedAt'> | null,
  nowMs: number,
): boolean {
  return stored !== null && stored.viewCount > 0 && nowMs <= stored.updatedAt + FRESH_MS;
}

/**
 * A phone lets few requests go to one host at a time, and likes, profiles and sign-ins go to the same one: the counts of
 * a whole page of cards must not stand in their way.
 */
const MOST_REQUESTS = 3;
let requests = 0;
/** Talks whose count is still to be asked for, in the order of their cards. */
const wanted = new Set<string>();

/** Asks the service for a talk's count unless a fresh one is stored. Never fails; nobody waits for it. */
export async function updateVideoViews(videoId: string | number | null | undefined): Promise<void> {
  const id = String(videoId ?? '');
  if (!id) return;
  try {
    const database = await getLiveStoreDatabase();
    if (!database) return;
    if (isViewCountFresh((await recordOf(database, id)) ?? null, Date.now())) return;
    wanted.add(id);
    if (requests < MOST_REQUESTS) await fetchWanted(database);
  } catch (error) {
    report(error, id);
  }
}

async function fetchWanted(database: LiveStoreDatabase): Promise<void> {
  requests += 1;
  for (const id of wanted) {
    wanted.delete(id);
    await fetchCount(database, id).catch((error) => report(error, id));
  }
  requests -= 1;
}

async function fetchCount(database: LiveStoreDatabase, id: string): Promise<void> {
  const { ok, data } = await devicesApi.getViewsById(id);
  if (!ok || typeof data?.value !== 'number') return;
  await createOrUpdateVideoViewCount(database, id, data.value);
  await queryClient.invalidateQueries({ queryKey: viewCountQueryKey(id) });
}

const report = (error: unknown, videoId: string) =>
  ErrorTracker.logError(toError(error), { context: { service: 'updateVideoViews', videoId } });
