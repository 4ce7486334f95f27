import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { getLiveStoreDatabase } from '@/data/database/front';
import { fetchAndPersistVideoFromApi } from '@/data/queries/fetchAndPersistVideo';
import { findVideosByIds, type VideoRecord } from '@/data/queries/videos';

const IDS_IN_MESSAGE = 10;

/** Ids that nobody knows, each reported once in a run of the app. */
const reported = new Set<string>();

/**
 * The talks of a user's list in its order. What the catalogue lacks is fetched and stored first; what nobody knows is
 * left out. `source` names the caller in reports.
 */
export async function fetchVideosByIdsWithFallback(
  videoIds: readonly (string | number)[],
  source: string,
): Promise<VideoRecord[]> {
  const ids = videoIds.map(String);
  if (ids.length === 0) return [];
  const database = await getLiveStoreDatabase();
  if (!database) return [];

  const stored = await findVideosByIds(database, ids);
  const missing = withoutTalk(ids, stored);
  if (missing.length === 0) return stored;

  await Promise.all(
    missing.map((videoId) =>
      fetchAndPersistVideoFromApi(database, videoId).catch((error: unknown) =>
        ErrorTracker.logError('fetchVideosByIdsWithFallback', error, { videoId }),
      ),
    ),
  );
  const videos = await findVideosByIds(database, ids);
  reportUnresolved(withoutTalk(ids, videos), { source, requested: ids.length, resolved: videos.length });
  return videos;
}

function withoutTalk(ids: readonly string[], videos: readonly VideoRecord[]): string[] {
  const known = new Set(videos.map(({ id }) => id));
  return [...new Set(ids)].filter((id) => !known.has(id));
}

function reportUnresolved(
  unresolvedIds: readonly string[],
  call: { readonly source: string; readonly requested: number; readonly resolved: number },
): void {
  if (unresolvedIds.every((id) => reported.has(id))) return;
  for (const id of unresolvedIds) reported.add(id);
  const others = unresolvedIds.length - IDS_IN_MESSAGE;
  const listed = unresolvedIds.slice(0, IDS_IN_MESSAGE).join(', ') + (others > 0 ? ` (+${others} more)` : '');
  ErrorTracker.logError(
    'fetchVideosByIdsWithFallback.unresolved',
    new Error(`${unresolvedIds.length} of ${call.requested} unresolved from ${call.source}: ${listed}`),
    { ...call, unresolvedIds },
  );
}
