import type { VideoRecord } from '@/data/queries/videos';
import { useRelatedVideosFromVideo } from '@/talks/queries';
import { useHeldRows } from '@/ui/navigation/useHeldInSight';

const NONE: readonly VideoRecord[] = [];
const idOf = ({ id }: VideoRecord) => id;

/** What to watch after a talk, the same for as long as its page is looked at; undefined until it is read. */
export function useWatchNext(videoId: string): readonly VideoRecord[] | undefined {
  const { data } = useRelatedVideosFromVideo(videoId);
  const related = useHeldRows(data ?? NONE, idOf, videoId);
  return data && related;
}
