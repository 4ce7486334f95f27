/*
 * Holds the props of the talk and podcast pages for stacks to spread on their own Stack.Screen, as
 * a navigator takes no wrapper component in its place.
 */
import { routeIds } from '@/core/navigation/routes';
import { VideoScreen } from '@/discover/talk/VideoScreen';
import { PodcastDetailsScreen } from '@/podcasts/PodcastDetailsScreen';

// Pages that open within several tabs.

export const TALK_PAGE = {
  name: 'VideoScreen',
  component: VideoScreen,
  getId: routeIds.VideoScreen,
  options: { title: '' },
  initialParams: { contentDiscoveryPageType: 'Talk' },
} as const;

/**
 * Params passed on opening win over these initial ones.
 */
export const PODCAST_PAGE = {
  name: 'PodcastDetailsScreen',
  component: PodcastDetailsScreen,
  getId: routeIds.PodcastDetailsScreen,
  initialParams: { contentDiscoveryPageType: 'Podcast' },
} as const;
