import { create } from 'zustand';
import type { VideoRecord } from '@/data/queries/videos';

export const TimeFrameEnum = { ONE_MONTH: '1month', ONE_YEAR: '1yr', ALL: 'all' } as const;
export type TimeFrame = (typeof TimeFrameEnum)[keyof typeof TimeFrameEnum];

export interface WatchedTopic {
  readonly id: string;
  readonly name: string;
  readonly slug: string;
  readonly count: number;
  readonly videoIds: readonly { readonly id: string; readonly topic: unknown }[];
}

export interface WatchHistorySummary {
  /** Each talk once, with or without a topic. */
  readonly totalTalks: number;
  readonly totalTopics: number;
  readonly topTopics: readonly WatchedTopic[];
  /** The fifth topic, or all from the fifth on as one. */
  readonly otherTopics: readonly WatchedTopic[];
}

/** Whose figures these are; null while nobody is signed in. */
export type AccountKey = string | number | null;

export interface HubData {
  readonly loading: boolean;
  readonly donutData?: WatchHistorySummary;
  readonly timeFrame: TimeFrame;
  readonly allTimeTotalTalks?: number;
  readonly allTimeStatus: 'pending' | 'resolved' | 'failed' | 'skipped';
  readonly allTimeAccountKey?: AccountKey;
  /** What `donutData` counts. */
  readonly periodAggregate?: { readonly timeFrame: TimeFrame; readonly at: number; readonly accountKey: AccountKey };
}

interface LearningHubState {
  readonly hubData: HubData;
  /** The chosen topic. */
  readonly topicData: WatchedTopic | null;
  readonly topicTalks: readonly VideoRecord[];
  setHubData(change: Partial<HubData>): void;
  setTopicData(topic: WatchedTopic | null): void;
  setTopicTalks(talks: readonly VideoRecord[] | ((known: readonly VideoRecord[]) => readonly VideoRecord[])): void;
}

/** What somebody has learned. It outlives the page, not the app. */
export const useLearningHubStore = create<LearningHubState>()((set, get) => ({
  hubData: { loading: true, timeFrame: TimeFrameEnum.ONE_MONTH, allTimeStatus: 'pending' },
  topicData: null,
  topicTalks: [],
  setHubData: (change) => set({ hubData: { ...get().hubData, ...change } }),
  setTopicData: (topicData) => set({ topicData }),
  setTopicTalks: (talks) => set({ topicTalks: typeof talks === 'function' ? talks(get().topicTalks) : talks }),
}));
