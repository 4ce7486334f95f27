import { HOSTS } from '@/platform/hosts';

/** A content sync of talks is due when the last one is older than this. */
export const datasyncUpdateInterval = 3_600_000;

/** State of one talk's download. */
export const DOWNLOADS_STATES = {
  PENDING: 'PENDING',
  DONE: 'DONE',
  FAILED: 'FAILED',
  PAUSED: 'PAUSED',
  DOWNLOADING: 'DOWNLOADING',
  STOPPED: 'STOPPED',
} as const;
export type DOWNLOADS_STATES = (typeof DOWNLOADS_STATES)[keyof typeof DOWNLOADS_STATES];

export const TOAST_IDS = { NOT_AUTHED_WARN: 'notAuthedWarningToast', SIGNED_OUT: 'signedOutToast' } as const;
/** In milliseconds. */
export const TOAST_TIMEOUTS = { SIGN_IN_WARN: 15_000 } as const;

/** Key-value key: "true" or "false", the newsletter choice made when signing in. */
export const STORAGE_ACCEPTED_RECOMMENDATIONS = 'STORAGE_ACCEPTED_RECOMMENDATIONS';

/** Beginnings of in-app links; compare them with the lower-case link. */
export const DEEP_LINKS = {
  MY_LIBRARY: 'vyk://mylibrary',
  PODCASTS: 'vyk://podcasts',
  VIDEOS: 'vyk://videos',
} as const;

/** Key-value key of the last known experiment flags. */
export const GROWTHBOOK_FLAGS_STORAGE_KEY = 'GROWTHBOOK_FLAGS_STORAGE_KEY';
export const GROWTHBOOK_FEATURES_CACHE_KEY = 'growthbook_features_cache_v1';
/** Stands for the user in experiments while nobody is signed in. */
export const GROWTHBOOK_UUID_COOKIE_NAME = 'anonymous_growthbook_uuid_v2';
export const GROWTHBOOK_FLAGS = {
  DISPLAY_UPDATE_POP_UP: 'vykApp-displayUpdatePopUp',
  ONBOARD_WORKFLOW_TEST: 'vykApp-onboardWorkflowTest',
  HOME_RIBBONS_TEST: 'vykApp-homeRibbonsTest',
} as const;

export interface GrowthbookFlags {
  readonly updatePopupDisplayed: boolean;
  readonly newFeatBadgeEnabled: boolean;
  readonly homeRibbonsTest: string;
}
/** What holds until any flags are known. */
export const GROWTHBOOK_DEFAULT_FLAGS: GrowthbookFlags = {
  updatePopupDisplayed: false,
  newFeatBadgeEnabled: false,
  homeRibbonsTest: '',
};

/** Followed by a talk's slug, this is the page view that the marketing profile records. */
export const SAILTHRU_TRACKING_BASE_TALK_URL = `${HOSTS.www}/talks/`;
export const SAILTHRU_MASTER_LIST = { 'Master List': 1 } as const;

/** Routes outside the app proper. */
export const ONBOARDING_SCREENS_LIST = [
  'WelcomeScreen',
  'TopicsScreen',
  'SignInScreen',
  'SignInPasswordScreen',
  'SignUpScreen',
  'ForgotPasswordScreen',
  'ForgotPasswordSuccessScreen',
  'LaunchingScreen',
] as const;

/** Keys under which tab screens register their lists and the tab bar reports presses. */
export const BOTTOM_TABS_SCREEN_NAMES = {
  HOME: 'Home',
  MY_LIBRARY: 'My Library',
  PODCASTS: 'Podcasts',
  SEARCH: 'Search',
  SURPRISE_ME: 'Surprise Me',
  LIBRARY: 'Library',
} as const;
