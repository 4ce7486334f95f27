/*
 * Gathers the ids of the talks in both tables, asks the service for them batch by batch, and
 * writes each answer back in one database batch. The batches run one after another and count into
 * one shared result, which is reported after each. A request or write that fails becomes a text in
 * `errors` and the next batch still runs, whereas a failure to read the ids rejects the whole run.
 */
import { eq } from 'drizzle-orm';
import { toError } from '@/core/toError';
import type { LiveStoreDatabase } from '@/data/database/schema';
import type { client as apiClient } from '@/data/services/graphql';
import { type PaginatedVideos, PaginatedVideosDocument } from '@/data/services/operations';
import { extractSubtitlesMetadataUrl, sanitizeVocariPlayerData } from './playerData';

export interface DubbedBackfillResult {
  /** Talks on the device. */
  totalIds: number;
  /**
   * Rounded up: 120 talks in batches of 50 make 3. It is 0 when there are no talks.
   */
  totalBatches: number;
  /** Those that failed included. */
  processedBatches: number;
  /** Talks that the service knew. */
  processed: number;
  /** Rows written. */
  updated: number;
  /**
   * Answered talks with at least one usable stream. One that is not on the device counts too, so
   * this can exceed `updated`.
   */
  withDubbed: number;
  errors: string[];
}

/**
 * The list, its nodes and each single node may be null in the answer; this is a node once all
 * three are ruled out.
 */
type AnsweredTalk = NonNullable<NonNullable<NonNullable<PaginatedVideos['videos']>['nodes']>[number]>;

/** Asks anew for the dubbed streams of every talk on the device. What the service no longer has is cleared. */
export async function runDubbedStreamsBackfill(
  database: LiveStoreDatabase,
  client: Pick<typeof apiClient, 'query'>,
  onProgress?: (result: DubbedBackfillResult) => void,
  batchSize = 50,
): Promise<DubbedBackfillResult> {
  const { videosFromSync, videosFromCache } = database.tables;
  const readIds = async (table: typeof videosFromSync | typeof videosFromCache) =>
    new Set((await database.select({ id: table.id }).from(table)).map(({ id }) => id));
  // The two sets stay apart after the merge below, because `toUpdate` has to know which table
  // holds a talk.
  const [synced, cached] = await Promise.all([readIds(videosFromSync), readIds(videosFromCache)]);
  const ids = [...new Set([...synced, ...cached])];
  const totalBatches = Math.ceil(ids.length / batchSize);
  const result: DubbedBackfillResult = {
    totalIds: ids.length,
    totalBatches,
    processedBatches: 0,
    processed: 0,
    updated: 0,
    withDubbed: 0,
    errors: [],
  };
  // The error list is copied too, so a receiver that keeps a report doesn't see it change with
  // later batches.
  const report = () => onProgress?.({ ...result, errors: [...result.errors] });

  // Counts the talk and returns its update without running it. An empty array makes the caller's
  // `flatMap` drop the talk.
  const toUpdate = (talk: AnsweredTalk, updatedAt: number) => {
    result.processed += 1;
    const patch = readStreams(talk);
    if (!patch) {
      result.errors.push(`parse failed for video ${talk.id}`);
      return [];
    }
    if (patch.hasDubbedStreams) result.withDubbed += 1;
    // The synced table wins for a talk that is in both, so its cached row is left as it was.
    const table = synced.has(talk.id) ? videosFromSync : cached.has(talk.id) ? videosFromCache : undefined;
    if (!table) return [];
    result.updated += 1;
    return database
      .update(table)
      .set({ ...patch, updatedAt })
      .where(eq(table.id, talk.id));
  };

  // Without batches the loop never reports, so the listener gets its one report here.
  if (totalBatches === 0) report();
  for (let batch = 0; batch < totalBatches; batch += 1) {
    try {
      // The last slice may be short: of 120 ids, the third covers 100 to 119. The ids are text in
      // the tables, but the query takes numbers.
      const videosId = ids.slice(batch * batchSize, (batch + 1) * batchSize).map(Number);
      const { data } = await client.query({
        query: PaginatedVideosDocument,
        variables: { videosId },
        fetchPolicy: 'network-only',
      });
      const now = Date.now();
      const talks = data?.videos?.nodes ?? [];
      const [first, ...rest] = talks.flatMap((talk) => (talk ? toUpdate(talk, now) : []));
      // Taking the first one off shows the type checker that the batch isn't empty. With no
      // updates nothing is written.
      if (first) await database.batch([first, ...rest]);
    } catch (failure) {
      result.errors.push(`batch ${batch + 1} failed: ${toError(failure).message}`);
    }
    // Stands after the catch, so that progress reaches `totalBatches` even when requests fail.
    result.processedBatches += 1;
    report();
  }
  return result;
}

/** The columns for what the service told of a talk; undefined when it can't be read. */
function readStreams({ orlemPlayerData, hasDubbedStreams }: AnsweredTalk) {
  // Broken JSON must not look like a talk without dubs: undefined leaves the row alone, while a
  // patch with nulls clears it.
  try {
    const playerData = orlemPlayerData ? JSON.parse(orlemPlayerData) : null;
    // When the service says there are no dubs, streams in the player data are ignored. The
    // subtitles address is read either way.
    const streams = hasDubbedStreams ? sanitizeVocariPlayerData(playerData) : null;
    return {
      dubbedStreams: streams && JSON.stringify(streams),
      hasDubbedStreams: streams !== null,
      subtitlesMetadataUrl: extractSubtitlesMetadataUrl(playerData),
    };
  } catch {
    return undefined;
  }
}
