/** Names of the main stacks and of the screen that each starts with. */
export const NAV_ROUTES = {
  SURPRISE_ME: {
    NAV: 'SurpriseMeNav',
    STACK: 'SurpriseMeStack',
    SCREEN: 'SurpriseMeScreen',
    SCREEN_CONTEXT: 'SurpriseMe',
  },
  HOME: { STACK: 'HomeStack', SCREEN: 'HomeScreen' },
  DISCOVER: { STACK: 'DiscoverStack', SCREEN: 'DiscoverScreen' },
  SETTINGS: { STACK: 'SettingsStack', SCREEN: 'SettingsScreen' },
  LIBRARY: { STACK: 'LibraryStack', SCREEN: 'LibraryScreen' },
  HISTORY: { STACK: 'HistoryStack', SCREEN: 'HistoryScreen' },
  TOPIC: { STACK: 'TopicStack', SCREEN: 'TopicScreen' },
} as const;

export type RouteParams = Readonly<Record<string, unknown>>;

/** What the talk page is opened with; each caller gives what it knows. */
export interface VideoScreenParams {
  readonly id: string;
  readonly sourceContext?: string;
  readonly startPlaying?: boolean;
  readonly keepPlaying?: boolean;
  readonly isNativeAutoAdvance?: boolean;
  readonly initialSubtitleLanguageId?: string;
  readonly searchKeywords?: string;
  readonly activeFilters?: unknown;
  readonly languageFilter?: string;
  readonly topic?: string;
  readonly contentDiscoveryPageType?: string;
  /** The route that was in front when the talk was opened. */
  readonly previousRoute?: unknown;
  readonly headerTitleText?: string;
  readonly fetchFromApi?: boolean;
}

export interface PodcastDetailsScreenParams {
  readonly id: string;
  readonly title?: string;
  readonly sourceContext?: string;
  readonly episodeId?: string;
  readonly startPlaying?: boolean;
  readonly episodeRequestId?: number;
  readonly contentDiscoveryPageType?: string;
}

/**
 * One page for each talk, podcast episode or surprise on a stack: `getId` of the screen with that name.
 * Without it, opening a second talk would overwrite the page of the first.
 */
export const routeIds = {
  VideoScreen: ({ params }: { params?: { id?: unknown } }) => `VideoScreen_${params?.id}`,
  PodcastDetailsScreen: ({ params }: { params?: { id?: unknown; episodeId?: unknown } }) =>
    `PodcastDetailsScreen?id=${params?.id}${params?.episodeId ? `&episodeId=${params.episodeId}` : ''}`,
  SurpriseMeScreen: ({ params }: { params?: { id?: unknown } }) =>
    params?.id === undefined ? undefined : `SurpriseMe_${params.id}`,
} as const;
