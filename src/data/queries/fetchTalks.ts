import { ApolloError } from '@apollo/client';
import type { LiveStoreDatabase } from '../database/schema';
import { fetchAndPersistVideoFromApi } from './fetchAndPersistVideo';
import type { VideoRecord } from './videos';

/** As many as a phone lets go to one host at a time. */
const MOST_REQUESTS = 5;
/** So many in a row that didn't reach the service: the others wouldn't either. */
const MOST_FAILURES = 3;

interface Options {
  readonly onFailure?: (error: unknown, talkId: string) => void;
  /** After so long no further talk is asked for. */
  readonly forMs?: number;
}

/**
 * Fetches and stores many talks. Resolves to what the service has to say of each, null for "there is none"; those for
 * which no answer came are left out.
 */
export async function fetchTalks(
  database: LiveStoreDatabase,
  talkIds: readonly string[],
  { onFailure, forMs = Number.POSITIVE_INFINITY }: Options = {},
): Promise<ReadonlyMap<string, VideoRecord | null>> {
  const answers = new Map<string, VideoRecord | null>();
  const waiting = [...talkIds];
  const startedAt = performance.now();
  let failures = 0;
  const work = async () => {
    while (failures < MOST_FAILURES && performance.now() - startedAt < forMs) {
      const id = waiting.shift();
      if (id === undefined) return;
      try {
        answers.set(id, await fetchAndPersistVideoFromApi(database, id));
        failures = 0;
      } catch (error) {
        // A talk that the service itself fails to give says nothing about the next one.
        if (error instanceof ApolloError && error.networkError) failures += 1;
        onFailure?.(error, id);
      }
    }
  };
  await Promise.all(Array.from({ length: MOST_REQUESTS }, work));
  return answers;
}
