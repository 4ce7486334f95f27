import { hashKey } from '@tanstack/react-query';
import { queryClient } from '@/data/queries/client';
import { TALK_LIST, videoQueryKey } from './queries';

/** Has the cards of these talks, and the lists that hold talks as records, read them anew. */
export function rereadTalks(ids: readonly string[]): void {
  const wanted = new Set(ids.map((id) => hashKey(videoQueryKey(id))));
  // One walk through the cache for all: one for each of many talks would hold up a finger on the list.
  void queryClient.invalidateQueries({
    predicate: ({ queryHash, queryKey }) => wanted.has(queryHash) || queryKey[0] === TALK_LIST,
  });
}
