import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { readFetchedNotes } from '@/data/database/fetchedTalks';
import { getLiveStoreDatabase } from '@/data/database/front';
import { fetchTalks } from '@/data/queries/fetchTalks';
import { findVideosByIds, type VideoRecord } from '@/data/queries/videos';

const IDS_IN_MESSAGE = 10;

/** Ids that nobody knows, each reported once in a run of the app. */
const reported = new Set<string>();
/** The same for those that failed: a screen asks for them until there is an answer. */
const reportedFailures = new Set<string>();

export interface ListedTalks {
  /** In the order asked for, as far as there are any. */
  readonly videos: readonly VideoRecord[];
  /** Talks for which no answer came: there may be more to show once they are asked for again. */
  readonly failedIds: readonly string[];
}

/**
 * The talks of a user's list. What the catalogue lacks is fetched and stored first; what nobody knows is left out, and
 * isn't asked for again for a day. `source` names the caller in reports.
 */
export async function fetchVideosByIdsWithFallback(
  videoIds: readonly (string | number)[],
  source: string,
): Promise<ListedTalks> {
  const ids = videoIds.map(String);
  if (ids.length === 0) return { videos: [], failedIds: [] };
  const database = await getLiveStoreDatabase();
  if (!database) return { videos: [], failedIds: ids };

  const stored = await findVideosByIds(database, ids);
  const { partly, absent } = await readFetchedNotes(database, ids);
  const missing = withoutTalk(ids, stored);
  const wanted = [...new Set([...missing.filter((id) => !absent.has(id)), ...partly])];

  const answers = await fetchTalks(database, wanted, { onFailure: reportFailure });
  const videos = wanted.length > 0 ? await findVideosByIds(database, ids) : stored;
  reportUnresolved(withoutTalk(ids, videos), { source, requested: ids.length, resolved: videos.length });
  return { videos, failedIds: wanted.filter((id) => !answers.has(id)) };
}

function withoutTalk(ids: readonly string[], videos: readonly VideoRecord[]): string[] {
  const known = new Set(videos.map(({ id }) => id));
  return [...new Set(ids)].filter((id) => !known.has(id));
}

function reportFailure(error: unknown, videoId: string): void {
  if (reportedFailures.has(videoId)) return;
  reportedFailures.add(videoId);
  ErrorTracker.logError('fetchVideosByIdsWithFallback', error, { videoId });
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
