import type { ComponentType } from 'react';
import { findAllTopics, findTopicTagsWithoutPopular, type TopicTagRecord } from '@/data/queries/topics';
import { useDatabaseQuery } from '@/data/queries/useDatabaseQuery';

type Topics = readonly TopicTagRecord[];
const NONE: Topics = [];

/** Each empty until it is read. */
export interface TopicsProps {
  readonly popularTopics: Topics;
  /** The popular ones again, under their older name. */
  readonly topics: Topics;
  /** All others. */
  readonly topicTags: Topics;
}

/** Hands a view the topics that talks can be chosen by. */
export function withTopicsObservable<P extends TopicsProps>(View: ComponentType<P>) {
  return function WithTopics(props: Omit<P, keyof TopicsProps>) {
    const { data: popularTopics = NONE } = useDatabaseQuery(['topics', 'popular'], findAllTopics);
    const { data: topicTags = NONE } = useDatabaseQuery(['topicTags', 'withoutPopular'], findTopicTagsWithoutPopular);
    return (
      <View {...(props as unknown as P)} popularTopics={popularTopics} topics={popularTopics} topicTags={topicTags} />
    );
  };
}
