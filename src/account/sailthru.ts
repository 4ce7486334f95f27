/**
 * The marketing service's picture of the user: who they are, what interests them, which talks they look at, and the
 * talks it recommends them. Its SDK may not be started or never answer, so every wait here has a limit.
 */
import { getOptinDate } from '@/account/flows/topics';
import { OPERATING_SYSTEM } from '@/analytics/operatingSystem';
import {
  SAILTHRU_MASTER_LIST,
  SAILTHRU_TRACKING_BASE_TALK_URL,
  STORAGE_ACCEPTED_RECOMMENDATIONS,
} from '@/core/constants';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { toError } from '@/core/toError';
import { LEGACY_MOTOPICATORS_SAILTHRU_VARS_VALUES, SAILTHRU_SUPERTOPICS } from '@/core/topics';
import { TIMED_OUT, withTimeout } from '@/core/withTimeout';
import { getLiveStoreDatabase } from '@/data/database/front';
import { findVideosBySlugs } from '@/data/queries/videos';
import { devicesApi } from '@/data/services/devicesApi';
import { facts } from '@/platform/facts';
import { keyValue } from '@/platform/keyValue';
import { marketing } from '@/platform/marketing';
import type { ProfileVariables } from '@/platform/marketing/types';

/** Key-value key: what the service's recommendations are asked for with. */
export const SAILTHRU_COOKIE_KEY = 'sailthru_cookie';

export const SailthruSections = { Recommendations: 'Recommendations' } as const;

/** The service's own names of its sections. */
export const sections = {
  [SailthruSections.Recommendations]: '9b4e837a-8318-11ee-911b-6a096f159873',
} as const;

const SDK_MS = 3_000;
const TALK_MS = 3_000;
/** For all recommended talks together: home doesn't wait for the slowest. */
const TALKS_MS = 4_000;

const NOT_STARTED = ['startEngine', 'must be called before', 'EngageBySailthru instance'];

const isNotStarted = (error: unknown): boolean => {
  const text = error instanceof Error ? error.message : String(error);
  return NOT_STARTED.some((part) => text.includes(part));
};

class MarigoldTimeout extends Error {
  constructor() {
    super('Marigold call timed out');
  }
}

async function inTime<T>(call: Promise<T>): Promise<T> {
  const result = await withTimeout(call, SDK_MS);
  if (result === TIMED_OUT) throw new MarigoldTimeout();
  return result;
}

/** True when the SDK took the call. */
async function isTaken(mark: string, call: () => Promise<unknown>): Promise<boolean> {
  try {
    await call();
    return true;
  } catch (error) {
    if (!isNotStarted(error)) console.warn(mark, error);
    return false;
  }
}

/** Rejects when the SDK takes too long. */
async function getLoggedInUserData(): Promise<ProfileVariables | null> {
  try {
    return await inTime(marketing.getProfileVariables());
  } catch (error) {
    if (error instanceof MarigoldTimeout) throw error;
    if (!isNotStarted(error)) console.warn('ERROR:GET:EMAIL::', error);
    return null;
  }
}

const isTopic = (name: string): boolean =>
  Object.hasOwn(LEGACY_MOTOPICATORS_SAILTHRU_VARS_VALUES, name) || Object.hasOwn(SAILTHRU_SUPERTOPICS, name);

const getUserTopicsFromProfile = (variables: ProfileVariables): string[] =>
  Object.keys(variables).filter((name) => isTopic(name) && [true, 1, '1'].includes(variables[name] as never));

const setUserEmail = (email: string): Promise<boolean> =>
  isTaken('ERROR:SET:EMAIL::', () => Promise.all([marketing.setUserId(email), marketing.setUserEmail(email)]));

/** Whose profile the SDK changes, as far as this start has told it. */
let registered: string | undefined;

/** The empty text: nobody is signed in any more. */
async function setUserLoggedIn(email: string): Promise<boolean> {
  registered = email;
  const isRegistered = await isTaken('ERROR:setUserHasLoggedIn::', () => marketing.logRegistrationEvent(email));
  // Another one may have come meanwhile.
  return isRegistered && registered === email && (!email || setUserEmail(email));
}

/** Of the newsletters that were accepted when signing in. */
export async function getVykRecommendsVarsFromAcceptance(
  source: string,
  known: ProfileVariables,
): Promise<ProfileVariables> {
  const { isStaging, isProduction } = facts.facts;
  if (!isStaging && !isProduction) return {};
  if ((await keyValue.get(STORAGE_ACCEPTED_RECOMMENDATIONS)) !== 'true') return {};
  const { vyk_updates_optin_date: updates, vyk_recommends_newsletter_optin_date: recommends } = known;
  const isKnown = Boolean(updates && recommends);
  return {
    vyk_recommends_newsletter_subscriber: true,
    vyk_recommends_newsletter_frequency: 'Daily',
    vyk_recommends_newsletter_source: source,
    vyk_updates_subscriber: true,
    vyk_updates_source: source,
    vyk_updates_optin_date: isKnown ? updates : getOptinDate(),
    vyk_recommends_newsletter_optin_date: isKnown ? recommends : getOptinDate(),
  };
}

type ChangesOf = (known: ProfileVariables) => ProfileVariables | Promise<ProfileVariables>;

let latestChange: Promise<unknown> = Promise.resolve();

/**
 * Merges changes into the profile, which is read just before: nothing is written over a profile that could not be read,
 * nor over another change, nor into the profile of somebody who came meanwhile. False when it wasn't taken; never rejects.
 */
function changeProfile(context: string, changesOf: ChangesOf): Promise<boolean> {
  const owner = registered;
  const change = latestChange.then(() => mergeIntoProfile(context, changesOf, () => registered === owner));
  latestChange = change;
  return change;
}

async function mergeIntoProfile(context: string, changesOf: ChangesOf, isSameUser: () => boolean): Promise<boolean> {
  try {
    if (!isSameUser()) return false;
    const known = (await inTime(marketing.getProfileVariables())) ?? {};
    const changes = await changesOf(known);
    if (!isSameUser()) return false;
    await inTime(marketing.setProfileVariables({ ...known, ...changes }));
    return true;
  } catch (error) {
    if (!isNotStarted(error)) ErrorTracker.logError(toError(error), { context });
    return false;
  }
}

const updateProfileNewsletterTopics = (
  email: string,
  extid: string | number | undefined,
  first_name = '',
  last_name = '',
  topicVariables: ProfileVariables = {},
): Promise<boolean> =>
  changeProfile('updateProfileNewsletterTopics', async (known) => {
    const source = `VYK Mobile App: ${OPERATING_SYSTEM}`;
    return {
      vyk_account_created_date: known.vyk_account_created_date || getOptinDate(),
      first_name,
      last_name,
      name: `${first_name} ${last_name}`,
      source,
      email,
      extid,
      lists: SAILTHRU_MASTER_LIST,
      ...topicVariables,
      ...(await getVykRecommendsVarsFromAcceptance(source, known)),
    };
  });

/** Never rejects. The empty text removes the cookie. */
async function updateSailthruCookie(email: string): Promise<void> {
  try {
    if (!email) {
      console.warn('[Sailthru] No email provided, clearing cookie');
      return await keyValue.remove(SAILTHRU_COOKIE_KEY);
    }
    const { ok, data } = await devicesApi.getVars(email);
    const known = ok ? data?.keys?.cookie : undefined;
    const cookie = known || (await inTime(marketing.getDeviceId()));
    if (!cookie) return console.warn('[Sailthru] No cookie available from API or SDK');
    await keyValue.set(SAILTHRU_COOKIE_KEY, cookie);
    console.info(`[Sailthru] Cookie stored from ${known ? 'getVars API' : 'Marigold SDK deviceID'}`);
  } catch (error) {
    console.warn('[Sailthru] Error updating cookie:', error);
  }
}

export interface RecommendationItem {
  readonly url?: unknown;
  /** Seconds or milliseconds since the epoch. */
  readonly date?: unknown;
  readonly recommendationToken?: string;
}

/** As the catalogue or the devices service has it. */
export interface RecommendedRecord extends Readonly<Record<string, unknown>> {
  readonly id?: string | number;
  readonly recommendationToken?: string;
}

function toMs(date: unknown): number {
  const time = typeof date === 'number' ? date : Number.parseInt(String(date), 10);
  if (!Number.isFinite(time)) return 0;
  return String(time).length === 10 ? time * 1_000 : time;
}

async function findLocally(slugs: readonly string[]): Promise<ReadonlyMap<string, RecommendedRecord>> {
  try {
    const database = await getLiveStoreDatabase();
    if (!database) throw new Error('The catalogue is not available');
    const talks = await findVideosBySlugs(database, slugs);
    return new Map(talks.map((talk) => [talk.slug, { ...talk, id: Number(talk.id) }]));
  } catch (error) {
    const failure = toError(error);
    ErrorTracker.logError(failure, { context: 'convertSailthruRecommendationsToAppData' });
    return new Map();
  }
}

/** The service's word that there is no such talk: asking again would not help. */
const isRefusal = (status: number | undefined): boolean =>
  status !== undefined && status >= 400 && status < 500 && status !== 408 && status !== 429;

/** null for a talk that there is no more; nothing for one that nobody has told about yet. */
async function fetchTalk(slug: string): Promise<RecommendedRecord | null | undefined> {
  const { ok, data, status } = await devicesApi.getVideoById(slug, { timeoutMs: TALK_MS });
  if (ok) return data;
  return isRefusal(status) ? null : undefined;
}

export interface ResolvedRecommendations {
  /** The newest first. */
  readonly talks: readonly RecommendedRecord[];
  /** How many of the recommended talks nobody has told about in time. */
  readonly unanswered: number;
}

export async function resolveRecommendations(items: readonly RecommendationItem[]): Promise<ResolvedRecommendations> {
  const wanted = items
    .map((item) => ({ ...item, at: toMs(item.date) }))
    .sort((a, b) => b.at - a.at)
    .flatMap(({ url, recommendationToken }) =>
      typeof url === 'string' ? { slug: url.replace(SAILTHRU_TRACKING_BASE_TALK_URL, ''), recommendationToken } : [],
    );
  const local = await findLocally(wanted.map(({ slug }) => slug));
  const slots: (RecommendedRecord | null | undefined)[] = wanted.map(({ slug }) => local.get(slug));
  const fetchMissing = wanted.map(async ({ slug }, index) => {
    slots[index] ??= await fetchTalk(slug).catch(() => undefined);
  });
  await withTimeout(Promise.all(fetchMissing), TALKS_MS);
  const answers = [...slots];
  return {
    talks: answers.flatMap((talk, index) => {
      const recommendationToken = wanted[index]?.recommendationToken;
      return talk ? { ...talk, ...(recommendationToken && { recommendationToken }) } : [];
    }),
    unanswered: answers.filter((talk) => talk === undefined).length,
  };
}

export async function convertSailthruRecommendationsToAppData(
  items: readonly RecommendationItem[],
): Promise<readonly RecommendedRecord[]> {
  return (await resolveRecommendations(items)).talks;
}

/** Empty on every failure. */
async function getRecommendationsFromSailthru(sectionId: string): Promise<readonly RecommendedRecord[]> {
  try {
    const cookie = await keyValue.get(SAILTHRU_COOKIE_KEY);
    if (!cookie) {
      console.warn('[Sailthru] No cookie available, skipping recommendations');
      return [];
    }
    const { data } = await devicesApi.getPersonalizedContent(sectionId, cookie);
    if (!Array.isArray(data)) {
      console.warn('[Sailthru] No recommendation data returned');
      return [];
    }
    console.info(`[Sailthru] Fetched ${data.length} recommendations`);
    return await convertSailthruRecommendationsToAppData(data);
  } catch (error) {
    console.warn('[Sailthru] Error fetching recommendations:', error);
    return [];
  }
}

export const SailthruClient = {
  getLoggedInUserData,
  getUserTopicsFromProfile,
  setUserEmail,
  setUserLoggedIn,
  updateProfileNewsletterTopics,
  updateProfileTopics: (topicVariables: ProfileVariables): Promise<boolean> =>
    changeProfile('updateProfileTopics', () => topicVariables),
  /** The user looks at this talk. */
  setPageview: async (talkId?: string | number): Promise<boolean> =>
    !talkId || isTaken('ERROR::', () => marketing.trackPageview(`${SAILTHRU_TRACKING_BASE_TALK_URL}${talkId}`, [])),
  updateSailthruCookie,
  getRecommendationsFromSailthru,
} as const;
