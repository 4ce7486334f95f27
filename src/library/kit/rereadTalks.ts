import { queryClient } from '@/data/queries/client';
import { videoQueryKey } from '@/talks/queries';

/** Has the cards of these talks read them anew. */
export function rereadTalks(ids: readonly string[]): void {
  for (const id of ids) void queryClient.invalidateQueries({ queryKey: videoQueryKey(id), exact: true });
}
