import { hashKey } from '@tanstack/react-query';
import { queryClient } from '@/data/queries/client';
import { videoQueryKey } from '@/talks/queries';

/** Has the cards of these talks read them anew. */
export function rereadTalks(ids: readonly string[]): void {
  const wanted = new Set(ids.map((id) => hashKey(videoQueryKey(id))));
  // One walk through the cache for all: one for each of many talks would hold up a finger on the list.
  void queryClient.invalidateQueries({ predicate: ({ queryHash }) => wanted.has(queryHash) });
}
