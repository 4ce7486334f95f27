/*
 * Turns calls for talks, lists, accounts and recommendations into requests through one shared REST
 * client. Methods fill their values into a path and hand it to small helpers, which meet in a
 * single function that adds the token. That function also watches for 401 on signed requests and
 * tells the registered listeners before the caller gets the answer.
 */
import { appVersionHeaders } from '@/core/version';
import { DEVICES_API } from './endpoints';
import { type ApiResponse, createRestClient, httpMonitors } from './http';

/**
 * Applies unless a call brings its own limit, as getVideoById can.
 */
const TIMEOUT_MS = 10_000;

const client = createRestClient({
  baseUrl: DEVICES_API.domain,
  headers: { 'Cache-Control': 'no-cache', ...appVersionHeaders },
  timeoutMs: TIMEOUT_MS,
});
httpMonitors(client);

type Id = string | number;
type Answer<T = unknown> = Promise<ApiResponse<T>>;

/** Fills one placeholder; what comes from outside can never add to the path or the query. */
const fill = (path: string, placeholder: string, value: Id) =>
  path.replace(placeholder, () => encodeURIComponent(value));

/**
 * Shared by all calls. Being a set, it holds a listener once even if it is added twice, and the
 * first stop then removes it.
 */
const refusals = new Set<(token: string) => void>();

/** Calls back with the token of each signed request that the service answers with 401. Returns the way to stop. */
export function onSessionRefused(listener: (token: string) => void): () => void {
  refusals.add(listener);
  return () => void refusals.delete(listener);
}

/**
 * Only undefined means unsigned. An empty string would still count as a token, be sent as an empty
 * header and be reported on a 401.
 */
async function request<T>(options: Parameters<typeof client.request>[0], token?: string): Answer<T> {
  if (token === undefined) return client.request<T>(options);
  // Replaces any headers in the options; the helpers pass none, and the client's own headers are
  // still sent.
  const answer = await client.request<T>({ ...options, headers: { 'X-Access-Token': token } });
  // Listeners run synchronously and must not throw: that would reject the caller's request and
  // leave later listeners untold. A request that got no answer has no status and tells nobody.
  if (answer.status === 401) for (const tell of refusals) tell(token);
  return answer;
}

/**
 * An undefined timeout leaves the client's default in force.
 */
const get = <T>(path: string, token?: string, timeoutMs?: number): Answer<T> => request<T>({ path, timeoutMs }, token);
/**
 * Without a payload the body is {}, also when undefined is passed explicitly.
 */
const post = <T>(path: string, token?: string, json: unknown = {}): Answer<T> =>
  request<T>({ method: 'POST', path, body: { json } }, token);
const remove = (path: string, token: string): Answer => request({ method: 'DELETE', path }, token);

/** The maker's devices service. Nothing here throws, retries or reports: callers decide by the outcome. */
export const devicesApi = {
  CONSTANTS: DEVICES_API,

  // With talk 7 the path becomes /v1/favorites/t/7/react_native_v1.json. Adding and removing share
  // this path and differ by method.
  addFavorite: (talkId: Id, token: string) => post(fill(DEVICES_API.handleFavorites, ':id', talkId), token),
  addHistory: (talkId: Id, token: string) => post(fill(DEVICES_API.handleHistory, ':id', talkId), token),
  addQueue: (talkId: Id, token: string) => post(fill(DEVICES_API.handleQueue, ':id', talkId), token),
  removeFavorite: (talkId: Id, token: string) => remove(fill(DEVICES_API.handleFavorites, ':id', talkId), token),
  removeQueue: (talkId: Id, token: string) => remove(fill(DEVICES_API.handleQueue, ':id', talkId), token),
  getFavorites: (token: string) => get(DEVICES_API.favorites, token),
  getHistory: (token: string) => get(DEVICES_API.history, token),
  getQueue: (token: string) => get(DEVICES_API.queue, token),

  createSession: <T = { session?: string; state?: string }>(token?: string) =>
    post<T>(DEVICES_API.createSession, token || undefined),
  // Goes past the post helper, which would add a {} body.
  signIn: (token: string) => request({ method: 'POST', path: DEVICES_API.signIn }, token),
  getProfile: <T = Record<string, unknown>>(token: string) => get<T>(DEVICES_API.profile, token),
  sendActivity: (activity: unknown, token: string) => post(DEVICES_API.activity, token, activity),

  getConfigDAI: () => get(DEVICES_API.configDAI),
  getPodcasts: () => get(DEVICES_API.podcasts),
  getRibbons: () => get(DEVICES_API.ribbons),
  getSpeakerExtrasById: (talkId: Id) => get(fill(DEVICES_API.speakerExtrasById, ':id', talkId)),
  // Takes an id or a slug in the same place and sends no token, so a 401 here reaches no listener.
  getVideoById: <T = Record<string, unknown>>(idOrSlug: Id, { timeoutMs }: { readonly timeoutMs?: number } = {}) =>
    get<T>(fill(DEVICES_API.videoById, ':id', idOrSlug), undefined, timeoutMs),
  getViewsById: <T = { value?: unknown }>(talkId: Id) => get<T>(fill(DEVICES_API.viewsById, ':id', talkId)),
  // The defaults give q=vyk and limit=10, but an empty query is not replaced and is sent as it is.
  // Braces in the query are encoded, so its text cannot pass for a placeholder.
  search: <T = { data?: unknown; included?: unknown }>(query = 'vyk', limit = 10) =>
    get<T>(fill(fill(DEVICES_API.search, '{limit}', limit), '{query}', query)),

  getIsDeletedUser: (token: string, userId: Id) => get(fill(DEVICES_API.isDeleted, ':vyk_user_id', userId), token),
  setDeletedUser: (token: string, userId: Id) => post(fill(DEVICES_API.deleteUser, ':vyk_user_id', userId), token),
  deleteSailthruUser: (token: string, userId: Id) =>
    remove(fill(DEVICES_API.deleteSailthruUser, ':vyk_user_id', userId), token),
  // Encoding turns a plus sign in the address into %2B; left bare, it could be read as a space.
  getVars: <T = { keys?: { cookie?: string } }>(email: string) =>
    get<T>(`${DEVICES_API.getVars}?email=${encodeURIComponent(email)}`),
  // The talk is left out of the query when its id is missing, empty or 0.
  getPersonalizedContent: <T = unknown>(sectionId: Id, sailthruCookie: string, talkId?: Id) =>
    get<T>(
      `${DEVICES_API.getPersonalizedContent}?sailthru_cookie=${encodeURIComponent(sailthruCookie)}` +
        `&section_id=${encodeURIComponent(sectionId)}${talkId ? `&talk_id=${encodeURIComponent(talkId)}` : ''}`,
    ),
} as const;
