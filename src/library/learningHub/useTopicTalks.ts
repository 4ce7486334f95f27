import { useCallback, useEffect, useRef, useState } from 'react';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { fetchVideosByIdsWithFallback } from '@/data/queries/fetchVideosByIdsWithFallback';
import { useLearningHubStore } from './store';

const FIRST_PAGE = 12;
const NEXT_PAGE = 8;

/** The talks behind the chosen topic, a page at a time. The earlier topic's stay until the first of the new one come. */
export function useTopicTalks() {
  const topic = useLearningHubStore(({ topicData }) => topicData);
  const generation = useRef(0);
  const requested = useRef(0);
  const [hasMore, setHasMore] = useState(false);
  const [isLoadingMore, setLoadingMore] = useState(false);
  const isLoading = useRef(false);

  useEffect(() => {
    generation.current += 1;
    const run = generation.current;
    requested.current = 0;
    isLoading.current = false;
    setHasMore(false);
    setLoadingMore(false);
    if (!topic) return;
    const ids = topic.videoIds.map(({ id }) => String(id));
    fetchVideosByIdsWithFallback(ids.slice(0, FIRST_PAGE), 'LearningHub.topicTalks').then(
      ({ videos }) => {
        if (generation.current !== run) return;
        useLearningHubStore.getState().setTopicTalks(videos);
        requested.current = Math.min(FIRST_PAGE, ids.length);
        setHasMore(ids.length > FIRST_PAGE);
      },
      (error) => ErrorTracker.logError('LearningHub.fetchTopicData', error, { topicId: topic.id }),
    );
  }, [topic]);

  const loadMore = useCallback(async () => {
    if (!topic || isLoading.current || !hasMore) return;
    const run = generation.current;
    const from = requested.current;
    const ids = topic.videoIds.slice(from, from + NEXT_PAGE).map(({ id }) => String(id));
    if (ids.length === 0) return setHasMore(false);
    isLoading.current = true;
    setLoadingMore(true);
    try {
      const { videos } = await fetchVideosByIdsWithFallback(ids, 'LearningHub.topicTalks.more');
      if (generation.current !== run) return;
      useLearningHubStore.getState().setTopicTalks((known) => [...known, ...videos]);
      requested.current = from + ids.length;
      setHasMore(requested.current < topic.videoIds.length);
    } catch (error) {
      ErrorTracker.logError('LearningHub.loadMoreTopicTalks', error, { topicId: topic.id, loaded: from });
    } finally {
      if (generation.current === run) {
        isLoading.current = false;
        setLoadingMore(false);
      }
    }
  }, [topic, hasMore]);
  return { topic, hasMore, isLoadingMore, loadMore };
}
