import { HOSTS } from '@/platform/hosts';

/** The devices service. Paths stand behind `domain`; ":id" and the like are filled in by its client. */
export const DEVICES_API = {
  domain: `${HOSTS.devices}/api`,
  activity: '/v3/activity/react_native_v1.json',
  configDAI: '/v1/appconfig/dai.json',
  createSession: '/v1/users/session/new/react_native_v1.json',
  favorites: '/v2/favorites/react_native_v1.json',
  handleFavorites: '/v1/favorites/t/:id/react_native_v1.json',
  handleHistory: '/v1/watched/t/:id/react_native_v1.json',
  handleQueue: '/v1/queue/t/:id/react_native_v1.json',
  history: '/v2/watched/react_native_v1.json',
  podcasts: '/v1/podcasts/react_native_v1.json',
  profile: '/v1/profile/react_native_v1.json',
  queue: '/v2/queue/react_native_v1.json',
  ribbons: '/v3/ribbons/talks',
  search: '/v2/search?q={query}&limit={limit}',
  signIn: '/v1/users/signin/react_native_v1.json',
  speakerExtrasById: '/v1/videos/:id/speaker_extras/react_native_v1.json',
  videoById: '/v2/videos/:id/react_native_v2.json',
  viewsById: '/v1/videos/:id/viewcount/react_native_v1.json',
  isDeleted: '/v1/users/:vyk_user_id/deactivated/react_native_v1.json',
  deleteUser: '/v1/users/:vyk_user_id/deactivate/react_native_v1.json',
  deleteSailthruUser: '/v1/sailthru/delete_user/:vyk_user_id/react_native_v1.json',
  getVars: '/v1/sailthru/get_vars',
  getPersonalizedContent: '/v1/sailthru/get_personalized_content',
} as const;

/** The catalogue's change files; "{id}" stands for a sync cursor, "{language}" for a language code. */
export const DATA_SYNC = {
  domain: HOSTS.cdn,
  domainProduction: HOSTS.cdn,
  domainStaging: HOSTS.cdn,
  WATERMELON_CURRENT: '/data/v2/current_watermelon_sync_v1.json',
  WATERMELON_DIFF: '/data/v2/diff/watermelon_sync_v1/{id}.json',
  WATERMELON_BASE: '/data/v2/base/{id}.json',
  WATERMELON_TRANSLATIONS_CURRENT: '/data/v2/translations/{language}/current.json',
  WATERMELON_TRANSLATIONS_BASE: '/data/v2/translations/{language}/base/{id}.json',
  WATERMELON_TRANSLATIONS_DIFF: '/data/v2/translations/{language}/diff/watermelon_sync_v1/{id}.json',
} as const;

export const DOWNLOAD_SERVICE = {
  domain: HOSTS.download,
  /** A talk's file: small for "SD", large for anything else. */
  buildTalkUrl: (talkId: string | number, resolution?: string): string =>
    `${HOSTS.download}/talks/${talkId}/${resolution === 'SD' ? '180k' : '1200k'}.mp4`,
} as const;

export const GRAPHQL_API = { domain: HOSTS.graphql, endpoint: `${HOSTS.graphql}/graphql` } as const;

/** A talk's slug behind it gives its page on the web site. */
export const VYK_TALK_URL = `${HOSTS.www}/talks/`;

/** How the client of the auth service is set up, so that accounts live on the same hosts as all else. */
export const AUTH_SERVICE = {
  /** Credentials go to the devices service, not to a web session. */
  useDevicesCredentials: true,
  emailReturnUrl: (): string => `${HOSTS.www}/users/auth/vyk_oauth2?redirect=${encodeURIComponent(HOSTS.www)}`,
  devicesBaseUrl: DEVICES_API.domain.replace('/api', ''),
  authBaseUrl: HOSTS.auth,
} as const;
