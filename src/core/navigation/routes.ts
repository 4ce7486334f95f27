import type { NavigatorScreenParams } from '@react-navigation/native';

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

/** What is read of whichever screen is in front: by the theme, the system's bars and the reports on it. */
interface CommonParams {
  readonly forceTheme?: 'light' | 'dark' | null;
  readonly statusBarHidden?: boolean;
  readonly contentDiscoveryPageType?: string;
  readonly sourceContext?: string;
  readonly sourceContextEngagement?: string;
  readonly topic?: string | null;
  readonly toggleState?: 'on' | 'off';
}

/** What the talk page is opened with; each caller gives what it knows. */
export interface VideoScreenParams extends CommonParams {
  readonly id: string;
  readonly startPlaying?: boolean;
  readonly keepPlaying?: boolean;
  readonly isNativeAutoAdvance?: boolean;
  readonly initialSubtitleLanguageId?: string;
  readonly searchKeywords?: string;
  readonly activeFilters?: unknown;
  readonly languageFilter?: string;
  /** The route that was in front when the talk was opened. */
  readonly previousRoute?: unknown;
  readonly headerTitleText?: string;
  readonly fetchFromApi?: boolean;
}

export interface PodcastDetailsScreenParams extends CommonParams {
  readonly id: string;
  readonly title?: string | null;
  readonly episodeId?: string;
  readonly startPlaying?: boolean;
  readonly episodeRequestId?: number;
}

export interface DiscoverScreenParams extends CommonParams {
  readonly clearSearch?: boolean;
  readonly searchText?: string;
}

export interface SurpriseMeScreenParams extends CommonParams {
  readonly id?: string;
  readonly addSafeArea?: boolean;
}

/** Where a sign-in goes on to once it has succeeded. */
interface SignInParams extends CommonParams {
  readonly navigateBackAfterSignIn?: unknown;
}

export interface SignInScreenParams extends SignInParams {
  /** The skip link goes back instead of entering the app without an account. */
  readonly canGoBack?: boolean;
}

/** Set where the choice interrupts a sign-in, which then goes on. */
export interface TopicsScreenParams extends SignInParams {
  readonly isSigningIn?: boolean;
  readonly signInSource?: string;
  readonly socialNetwork?: string;
}

export interface SignUpNameScreenParams extends SignInParams {
  readonly email?: string;
  readonly firstName?: string;
  readonly lastName?: string;
  readonly socialNetwork?: string;
}

type Common = CommonParams | undefined;

/** Every screen and navigator of the app by its name, with what it is opened with. */
export type Screens = {
  // The way into the app.
  LaunchingScreen: Common;
  WelcomeScreen: Common;
  TopicsScreen: TopicsScreenParams | undefined;
  SignInScreen: SignInScreenParams | undefined;
  SignInPasswordScreen: SignInParams | undefined;
  SignUpScreen: SignInParams | undefined;
  SignUpNameScreen: SignUpNameScreenParams | undefined;
  ForgotPasswordScreen: Common;
  ForgotPasswordSuccessScreen: Common;

  // The app proper: its tabs, each a stack. Settings and Surprise Me also open within other tabs.
  OnBoardedNav: Within<'HomeStack' | 'DiscoverStack' | 'SurpriseMeStack' | 'PodcastsStack' | 'LibraryStack'>;
  HomeStack: Within<'HomeScreen' | 'VideoScreen' | 'SettingsStack' | 'SurpriseMeStack'>;
  DiscoverStack: Within<'DiscoverScreen' | 'VideoScreen'>;
  SurpriseMeStack: (Within<'SurpriseMeScreen' | 'VideoScreen' | 'SettingsStack'> & SurpriseMeStackParams) | undefined;
  PodcastsStack: Within<'PodcastListScreen' | 'PodcastDetailsScreen'>;
  LibraryStack: Within<'LibraryTab' | 'VideoScreen' | 'PodcastDetailsScreen' | 'SettingsStack' | 'SurpriseMeStack'>;
  SettingsStack: Within<SettingsRoute | 'VideoScreen' | 'PodcastDetailsScreen'>;

  HomeScreen: Common;
  DiscoverScreen: DiscoverScreenParams | undefined;
  SurpriseMeScreen: SurpriseMeScreenParams | undefined;
  PodcastListScreen: Common;
  VideoScreen: VideoScreenParams;
  PodcastDetailsScreen: PodcastDetailsScreenParams;

  // The Library and its pages.
  LibraryTab: Within<'History' | 'Saved' | 'Downloads' | 'KeepWatching' | 'KeepListening'>;
  History: Common;
  Saved: Common;
  Downloads: Common;
  KeepWatching: Common;
  KeepListening: Common;

  SettingsScreen: Common;
  UserSettingsScreen: Common;
  UserLanguagesScreen: Common;
  UserAppLanguageScreen: Common;
  UserVideoResolutionScreen: Common;
  UserSubtitleScreen: Common;
  UserNotificationsScreen: Common;
  UserNotificationPersonalizedRecommendationsScreen: Common;
  UserNotificationNewOnVykScreen: Common;
  UserInterestsScreen: Common;
  UserFeedbackScreen: Common;
  UserAboutVYKScreen: Common;
  UserDeleteAccount: Common;
  UserDubbedBackfillScreen: Common;
};

type SettingsRoute = 'SettingsScreen' | Extract<keyof Screens, `User${string}`>;

/** The stack has a header of its own except as a tab. */
interface SurpriseMeStackParams {
  readonly headerShown?: boolean;
}

export type ScreenName = keyof Screens;

/** A navigator is opened as it was left, or at one of its screens. */
type Within<Name extends ScreenName> = NavigatorScreenParams<Pick<Screens, Name>> | undefined;

/** A screen with its parameters, as one record. */
export type Destination = {
  [Name in ScreenName]: { readonly name: Name; readonly params?: Screens[Name] };
}[ScreenName];

/** What follows a screen's name: its parameters, which may be left out only where the screen needs none. */
export type ParamsOf<Name extends ScreenName> = undefined extends Screens[Name]
  ? [params?: Screens[Name]]
  : [params: Screens[Name]];

declare global {
  namespace ReactNavigation {
    // `useNavigation` goes by these names, too.
    interface RootParamList extends Screens {}
  }
}

/**
 * One page for each talk or podcast episode on a stack: `getId` of the screen with that name.
 * Without it, opening a second talk would overwrite the page of the first.
 */
export const routeIds = {
  VideoScreen: ({ params }: { params?: { id?: unknown } }) => `VideoScreen_${params?.id}`,
  PodcastDetailsScreen: ({ params }: { params?: { id?: unknown; episodeId?: unknown } }) =>
    `PodcastDetailsScreen?id=${params?.id}${params?.episodeId ? `&episodeId=${params.episodeId}` : ''}`,
} as const;
