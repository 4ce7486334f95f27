import { useCallback, useEffect, useMemo, useState } from 'react';
import { useTalkList } from '@/talks/queries';
import { useBackfill } from '@/talks/useBackfill';
import { useLearningHubStore, type WatchedTopic } from './store';

const FIRST_PAGE = 12;
const NEXT_PAGE = 8;

/** How many of its talks were asked for. */
interface Pages {
  readonly topic: WatchedTopic | null;
  readonly count: number;
}

/** The talks behind the chosen topic, a page at a time. The earlier topic's stay until the first of the new one come. */
export function useTopicTalks() {
  const topic = useLearningHubStore(({ topicData }) => topicData);
  const [pages, setPages] = useState<Pages>({ topic, count: FIRST_PAGE });
  const count = pages.topic === topic ? pages.count : FIRST_PAGE;
  const ids = useMemo(() => (topic?.videoIds ?? []).slice(0, count).map(({ id }) => String(id)), [topic, count]);
  const { isBusy } = useBackfill(ids, {
    fetchTag: count > FIRST_PAGE ? 'LearningHub.topicTalks.more' : 'LearningHub.topicTalks',
    failureTag: count > FIRST_PAGE ? 'LearningHub.loadMoreTopicTalks' : 'LearningHub.fetchTopicData',
  });
  const { data: talks } = useTalkList(ids, { enabled: topic !== null });

  // A page shows as a whole; of one that a service can't complete now, what there is.
  const isLoading = isBusy || !talks;
  const [shown, setShown] = useState<Pages>();
  useEffect(() => {
    if (!topic || isLoading) return;
    useLearningHubStore.getState().setTopicTalks(talks);
    setShown({ topic, count });
  }, [topic, count, isLoading, talks]);

  const hasMore = topic !== null && shown?.topic === topic && shown.count < topic.videoIds.length;
  const loadMore = useCallback(() => {
    if (hasMore && !isLoading) setPages({ topic, count: count + NEXT_PAGE });
  }, [topic, count, hasMore, isLoading]);
  return { topic, hasMore, isLoadingMore: hasMore && isLoading, loadMore };
}
