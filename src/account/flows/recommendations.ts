import { toError } from '@/core/toError';
/**
 * A signed-in user's recommended talks: from the marketing service into the catalogue, the user store and home. Home may
 * have changed hands after any wait, so each answer is checked before it is kept.
 */

import {
  type RecommendedRecord,
  resolveRecommendations,
  SAILTHRU_COOKIE_KEY,
  SailthruClient,
  SailthruSections,
  sections,
} from '@/account/sailthru';
import { useUserStore } from '@/account/stores/user';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import type { RecommendedTalk, UserProfile } from '@/core/userTypes';
import { wait, withTimeout } from '@/core/withTimeout';
import { getLiveStoreDatabase } from '@/data/database/front';
import { logWithColor } from '@/data/database/log';
import type { LiveStoreDatabase } from '@/data/database/schema';
import { queryClient } from '@/data/queries/client';
import { fetchAndPersistVideoFromApi } from '@/data/queries/fetchAndPersistVideo';
import { updateUserRecommendations } from '@/data/queries/userLists';
import { findVideosByIds } from '@/data/queries/videos';
import { devicesApi } from '@/data/services/devicesApi';
import {
  beginHomeEnrichment,
  completeHomeEnrichment,
  failHomeEnrichment,
  getHomePreparationState,
  isHomeIdentityCurrent,
  registerHomeEnrichmentRequester,
} from '@/homeContent/homePreparation';
import { keyValue } from '@/platform/keyValue';
import { optionalLoginWork } from './helpers';
import { serializeLoginHomeData } from './serializeLoginHomeData';
import { noteTopicsTold, tellTopics } from './tellTopics';
import { updateTopics } from './topics';

const REGISTRATION_MS = 5_000;
/** After a sign-in the service may need a moment to know the user's topics. */
const TOPICS_MS = 2_000;
const TOPICS_INTERVAL_MS = 500;

type IsCurrent = () => boolean;
const always: IsCurrent = () => true;

/** Tells the marketing SDK who is here, once for all who ask; after a failure, again for the next. */
export function createSailthruIdentityRegistration(email: string): () => Promise<boolean> {
  let held: Promise<boolean> | undefined;
  const register = async (): Promise<boolean> => {
    const registration = Promise.resolve()
      .then(() => SailthruClient.setUserLoggedIn(email))
      .catch(() => false);
    const isRegistered = (await withTimeout(registration, REGISTRATION_MS)) === true;
    if (!isRegistered) held = undefined;
    else if (email) void optionalLoginWork(tellTopics, email);
    return isRegistered;
  };
  return () => {
    held ??= register();
    return held;
  };
}

interface RequesterOptions {
  readonly identity: string;
  readonly email: string;
  readonly prepareSailthruIdentity?: () => Promise<boolean>;
}

/** What home's preparation calls whenever it needs this account's recommendations. It serves nobody else. */
export function createHomeRecommendationsRequester({
  identity,
  email,
  prepareSailthruIdentity = createSailthruIdentityRegistration(email),
}: RequesterOptions) {
  const { identityGeneration } = getHomePreparationState();
  const isOwnHome = () =>
    isHomeIdentityCurrent(identity) && getHomePreparationState().identityGeneration === identityGeneration;

  return async (requested: string, isCurrent = always): Promise<readonly RecommendedTalk[]> => {
    const { generation } = getHomePreparationState();
    const isStillCurrent = () => isCurrent() && isOwnHome() && getHomePreparationState().generation === generation;
    const assertCurrent = () => {
      if (requested !== identity || !isStillCurrent()) throw new Error('Home identity changed');
    };
    assertCurrent();

    const getCookie = async (): Promise<string> => {
      await prepareSailthruIdentity();
      assertCurrent();
      const { ok, data } = await devicesApi.getVars(email);
      assertCurrent();
      const cookie = ok ? data?.keys?.cookie : undefined;
      if (!cookie) throw new Error('Missing personalized Sailthru cookie');
      await serializeLoginHomeData(async () => {
        if (isStillCurrent()) await keyValue.set(SAILTHRU_COOKIE_KEY, cookie);
      });
      assertCurrent();
      return cookie;
    };
    return requestHomeRecommendations(identity, getCookie, { isCurrent: isStillCurrent });
  };
}

let latestRequest = 0;
let latestOwningRequest = 0;

interface RequestOptions {
  /** Home waits for this request and learns how it ended. */
  readonly ownsHomeEnrichment?: boolean;
  readonly isCurrent?: IsCurrent;
}

type CookieSource = string | (() => Promise<string | null | undefined>);

/** Fetches, keeps and answers the talks recommended to the account. Without a cookie source the stored cookie is used. */
export async function requestHomeRecommendations(
  identity: string,
  cookieSource?: CookieSource | null,
  { ownsHomeEnrichment = true, isCurrent = always }: RequestOptions = {},
): Promise<readonly RecommendedTalk[]> {
  if (!isCurrent()) throw new Error('Home request superseded');
  latestRequest += 1;
  if (ownsHomeEnrichment) latestOwningRequest += 1;
  const request = latestRequest;
  const owningRequest = latestOwningRequest;
  const { generation } = getHomePreparationState();
  // Before the first wait: home's preparation takes the attempt that began within its call for its own.
  const attempt = ownsHomeEnrichment ? beginHomeEnrichment(identity) : undefined;

  const assertCurrent = () => {
    const isLatest = latestOwningRequest === owningRequest && (ownsHomeEnrichment || latestRequest === request);
    const isSameHome = isHomeIdentityCurrent(identity) && getHomePreparationState().generation === generation;
    if (!isCurrent() || !isSameHome || !isLatest) throw new Error('Home identity changed during enrichment');
  };

  try {
    assertCurrent();
    const cookie = await readCookie(cookieSource);
    assertCurrent();
    if (!cookie) throw new Error('Missing Sailthru cookie');
    const talks = await fetchRecommendations(cookie, assertCurrent);
    const kept = await keepRecommendations(talks, assertCurrent);
    void queryClient.invalidateQueries({ queryKey: ['userList'] });
    if (attempt !== undefined) {
      const ids = kept.map(({ id }) => String(id));
      completeHomeEnrichment(identity, attempt, ids, tokensOf(kept));
    }
    return kept;
  } catch (error) {
    if (attempt !== undefined) failHomeEnrichment(identity, attempt);
    throw error;
  }
}

async function readCookie(source: CookieSource | null | undefined): Promise<string | null | undefined> {
  if (typeof source === 'function') return source();
  return source ?? keyValue.get(SAILTHRU_COOKIE_KEY);
}

/**
 * Every recommended talk that there still is. One that nobody has told about in time makes the set incomplete, and home
 * keeps what it has; one that was deleted is left out, or it would keep home from ever changing again.
 */
async function fetchRecommendations(cookie: string, assertCurrent: () => void): Promise<readonly RecommendedRecord[]> {
  const { ok, data } = await devicesApi.getPersonalizedContent(sections[SailthruSections.Recommendations], cookie);
  assertCurrent();
  if (!ok || !Array.isArray(data)) throw new Error('Personalized recommendations failed');
  const { talks, unanswered } = await resolveRecommendations(data);
  assertCurrent();
  if (unanswered > 0) throw new Error('Personalized recommendations are incomplete');
  return talks;
}

const hasId = (talk: RecommendedRecord): talk is RecommendedTalk => Boolean(talk.id);

async function keepRecommendations(
  talks: readonly RecommendedRecord[],
  assertCurrent: () => void,
): Promise<readonly RecommendedTalk[]> {
  const known = talks.filter(hasId);
  const database = await getLiveStoreDatabase();
  assertCurrent();
  if (!database) throw new Error('Home database unavailable');
  const kept = await keepAvailableRecommendations(database, known, assertCurrent);
  if (kept.length === 0 && known.length < talks.length) {
    throw new Error('Personalized recommendations are unavailable');
  }
  await serializeLoginHomeData(async () => {
    assertCurrent();
    const ids = kept.map(({ id }) => String(id));
    await updateUserRecommendations(database, ids);
  });
  assertCurrent();
  return kept;
}

/** The talks that the catalogue has or can get, in their order. */
export async function keepAvailableRecommendations(
  database: LiveStoreDatabase,
  talks: readonly RecommendedTalk[],
  assertCurrent: () => void,
): Promise<readonly RecommendedTalk[]> {
  const ids = [...new Set(talks.map(({ id }) => String(id)))];
  const available = new Set((await findVideosByIds(database, ids)).map(({ id }) => id));
  assertCurrent();
  const missing = ids.filter((id) => !available.has(id));
  const fetched = await Promise.all(missing.map((id) => fetchAndPersistVideoFromApi(database, id)));
  assertCurrent();
  missing.forEach((id, index) => {
    if (fetched[index]) available.add(id);
  });
  return talks.filter(({ id }) => available.has(String(id)));
}

const tokensOf = (talks: readonly RecommendedTalk[]): Readonly<Record<string, string>> =>
  Object.fromEntries(
    talks.flatMap(({ id, recommendationToken }) => (recommendationToken ? [[String(id), recommendationToken]] : [])),
  );

/** For who refreshes their library: home goes on with what it has. */
export async function getRecommendations(
  userId: string | number,
  isCurrent?: IsCurrent,
): Promise<readonly RecommendedTalk[]> {
  try {
    return await requestHomeRecommendations(String(userId), undefined, { ownsHomeEnrichment: false, isCurrent });
  } catch (error) {
    const failure = toError(error);
    ErrorTracker.logError(failure, { context: 'getRecommendations', userId });
    throw error;
  }
}

/** The topics that the marketing service knows of the user who is registered with it; nothing when it can't tell. */
export async function getSailthruMotopicatorSettings(
  _email: string,
  isSigningIn = false,
): Promise<readonly string[] | undefined> {
  const deadline = Date.now() + TOPICS_MS;
  for (;;) {
    const topics = await readTopics();
    const isLast = !isSigningIn || deadline - Date.now() < TOPICS_INTERVAL_MS;
    if (!topics || topics.length > 0 || isLast) return topics;
    await wait(TOPICS_INTERVAL_MS);
  }
}

/** Nothing when reading again would not help. */
async function readTopics(): Promise<readonly string[] | undefined> {
  try {
    const variables = await SailthruClient.getLoggedInUserData();
    if (!variables) {
      console.warn('[Sailthru] getProfileVars returned no data');
      return undefined;
    }
    const topics = SailthruClient.getUserTopicsFromProfile(variables);
    logWithColor(`[Sailthru] Fetched ${topics.length} topics from profile`, 'green');
    return topics;
  } catch (error) {
    const failure = toError(error);
    ErrorTracker.logError(failure, { context: 'getSailthruMotopicatorSettings' });
    return undefined;
  }
}

/** Renews what the store keeps of the recommendations. Work that somebody newer has taken over ends without a word. */
export async function refreshRecommendedList(
  request: ReturnType<typeof createHomeRecommendationsRequester>,
  identity: string,
  isCurrent: IsCurrent,
): Promise<void> {
  try {
    const talks = await request(identity, isCurrent);
    if (isCurrent()) useUserStore.getState().setRecommendations(talks);
  } catch (error) {
    if (isCurrent()) throw error;
  }
}

/** The user has just chosen topics, or none: the marketing service learns of it, and its recommendations follow. */
export async function syncCompletedTopics(
  profile: UserProfile | null | undefined,
  identity: string | null,
  isCurrent: IsCurrent,
): Promise<void> {
  if (!identity || !isCurrent()) return;
  const { email = '', id, first_name, last_name } = profile ?? {};
  const { topics, areTopicsUntold } = useUserStore.getState();
  // To skip the question is no choice: an empty list would delete what the account has.
  const variables = topics.length > 0 || areTopicsUntold ? updateTopics(topics) : {};
  const isTold = await SailthruClient.updateProfileNewsletterTopics(email, id, first_name, last_name, variables);
  if (isTold) noteTopicsTold(topics);
  if (!isCurrent()) return;
  const request = createHomeRecommendationsRequester({ identity, email });
  registerHomeEnrichmentRequester(request);
  await refreshRecommendedList(request, identity, isCurrent);
}
