/** The account's record and lists, from the services into the stores. */

import { SailthruClient } from '@/account/sailthru';
import { type ProgressById, usePodcastInfoStore } from '@/account/stores/progress';
import { useUserStore } from '@/account/stores/user';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { newStringSet } from '@/core/newStringSet';
import { notificationsClient } from '@/core/notificationsClient';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { toError } from '@/core/toError';
import type { ActivityEntry, PendingActivity, UserProfile } from '@/core/userTypes';
import { wait } from '@/core/withTimeout';
import { devicesApi } from '@/data/services/devicesApi';
import {
  ensureHomeIdentity,
  getHomePreparationState,
  isHomeIdentityCurrent,
  registerHomeEnrichmentRequester,
} from '@/homeContent/homePreparation';
import { getHomeIdentity } from '@/homeContent/identity';
import { syncAnalyticsProfile } from './analyticsProfile';
import { optionalLoginWork, raceLoginWork, reduceToIds } from './helpers';
import {
  createHomeRecommendationsRequester,
  createSailthruIdentityRegistration,
  getSailthruMotopicatorSettings,
  refreshRecommendedList,
} from './recommendations';
import { type RecordedActivity, recordActivity } from './recordActivity';
import { areNoTopicsWanted, noteTopicsRead } from './skippedTopics';
import { noteTopicsTold } from './tellTopics';
import { mapLegacyMotopicatorToSupertopic, parseLegacyMotopicator, updateTopics } from './topics';

const TOPIC_DISCOVERY_MS = 5_000;

type TalkList = Parameters<typeof reduceToIds>[0];
type Ids = readonly (string | number)[];
type IsCurrent = () => boolean;

/** The record with talk ids in place of the service's lists, newest first. Throws when one of the lists is missing. */
export function withTalkIds(answer: Readonly<Record<string, unknown>>): UserProfile {
  const idsOf = (name: string) => reduceToIds(answer[name] as TalkList);
  return {
    ...answer,
    favorites: idsOf('favorites').reverse(),
    queue: idsOf('queue').reverse(),
    watched: idsOf('watched'),
  };
}

/** Nothing when the service gives no answer, which is reported. */
export async function getProfile(accessToken: string): Promise<UserProfile | undefined> {
  const { ok, data, status, problem = 'UNKNOWN_ERROR' } = await devicesApi.getProfile(accessToken);
  if (ok) return withTalkIds(data ?? {});
  ErrorTracker.logError(new Error('Profile request failed'), { context: 'getProfile', status, problem });
  return undefined;
}

/**
 * What the service doesn't know of yet comes last, although the lists begin with the newest: it keeps its place there until
 * the service has put it where it belongs. What was taken back is gone.
 */
function mergePendingList(list: readonly string[], pending: readonly ActivityEntry[]): readonly string[] {
  const merged = new Set(list);
  for (const { op, id } of pending) {
    if (op === 'add') merged.add(String(id));
    else if (op === 'remove') merged.delete(String(id));
  }
  return [...merged];
}

const NO_ACTIVITY: PendingActivity = { favorited: [], queued: [], watched: [] };

/**
 * Joins the service's lists to those of this device. `applyPending` makes the user's latest choices hold over the
 * service's answer: those that wait for their upload, or the ones that the caller has recorded.
 */
export async function updateUserLists(
  favorites: Ids = [],
  queue: Ids = [],
  watched: Ids = [],
  applyPending: boolean | PendingActivity = false,
): Promise<void> {
  const user = useUserStore.getState();
  const recorded = applyPending === true ? user.activity : applyPending;
  const pending = recorded || NO_ACTIVITY;
  user.favoriteListSet(mergePendingList(newStringSet(user.likedList, favorites), pending.favorited));
  user.queueListSet(mergePendingList(newStringSet(queue), pending.queued));
  user.watchedListSet(mergePendingList(newStringSet(user.historyList, watched), pending.watched));
  void optionalLoginWork(syncAnalyticsProfile);
}

export async function setUserLists(favorites: Ids, queue: Ids, watched: Ids): Promise<void> {
  const user = useUserStore.getState();
  user.favoriteListSet(newStringSet(favorites));
  user.queueListSet(newStringSet(queue));
  user.watchedListSet(newStringSet(watched));
  void optionalLoginWork(syncAnalyticsProfile);
}

/** A percentage made into a fraction differs in its last digits from the one that was uploaded. */
const ROUNDING = 1e-9;

/**
 * Takes over where other devices stopped listening. `keepLocal` leaves alone the episodes that this device has something
 * newer to tell about: those that wait for their upload, or the ones that the caller has recorded. What is known already
 * keeps its place in the history, and an episode that the user took off the list stays off until it was heard further.
 */
export async function setPodcastsProgress(
  activities: NonNullable<UserProfile['podcast_activities']>,
  keepLocal: boolean | ProgressById = false,
): Promise<void> {
  const podcasts = usePodcastInfoStore.getState();
  const local = (keepLocal === true ? podcasts.activity : keepLocal) || {};
  const heard = new Map<string, number>();
  for (const { id, progress } of activities) {
    const episode = String(id);
    const fraction = progress / 100;
    const isKnown = Math.abs(fraction - (podcasts.progress[episode] ?? -1)) < ROUNDING;
    const isDropped = fraction - (podcasts.dropped[episode] ?? -1) < ROUNDING;
    heard.delete(episode); // told twice, the last place holds
    if (Object.hasOwn(local, episode) || isKnown || isDropped) continue;
    heard.set(episode, fraction);
  }
  podcasts.receiveHeard(heard);
}

/** The lists and places of the account that has signed in. What it has unliked elsewhere since goes now. */
export async function receiveLists(profile: UserProfile, { activity, podcasts }: RecordedActivity): Promise<void> {
  useUserStore.getState().favoriteListSet([]);
  await updateUserLists(profile.favorites, profile.queue, profile.watched, activity);
  await setPodcastsProgress(profile.podcast_activities ?? [], podcasts);
}

/** Brings what is stored of the account up to date without anybody waiting for it. Never rejects. */
export async function refreshAuthenticatedProfile(accessToken: string, isCurrent: IsCurrent): Promise<void> {
  const identity = getHomeIdentity(useUserStore.getState());
  const { generation } = getHomePreparationState();
  const isStillCurrent = () =>
    isCurrent() &&
    useUserStore.getState().accessToken === accessToken &&
    isHomeIdentityCurrent(identity) &&
    getHomePreparationState().generation === generation;
  const stopRecording = recordActivity();
  try {
    const profile = await getProfile(accessToken);
    if (!profile || !isStillCurrent()) return;
    const { activity, podcasts } = stopRecording();
    await updateUserLists(profile.favorites, profile.queue, profile.watched, activity);
    await setPodcastsProgress(profile.podcast_activities ?? [], podcasts);
    await updateProfile({ updatedProfile: profile, enrichHome: false, isCurrent: isStillCurrent });
  } catch (error) {
    ErrorTracker.logError(toError(error));
  } finally {
    stopRecording();
  }
}

export interface UpdateProfileOptions {
  readonly isSigningIn?: boolean;
  /** Without one, the stored profile. */
  readonly updatedProfile?: UserProfile | null;
  /** Whether home asks for new recommendations. */
  readonly enrichHome?: boolean;
  /** Whether a user without topics gets those that the marketing service knows. */
  readonly discoverTopics?: boolean;
  /** For a sign-in: what the service may not know of yet. */
  readonly readActivity?: () => RecordedActivity;
  readonly isCurrent?: IsCurrent;
}

const readWaiting = (): RecordedActivity => recordActivity()();

const toSupertopics = (names: readonly (string | number)[]): string[] =>
  mapLegacyMotopicatorToSupertopic(names.map(parseLegacyMotopicator)).filter((name): name is string => Boolean(name));

function readLocalTopics(): readonly string[] {
  const { motivators, topics } = useUserStore.getState();
  return toSupertopics([...motivators, ...topics]);
}

/** Saves the profile and all that follows from it. A stale run, whose user has changed, stops silently. */
export async function updateProfile({
  isSigningIn = false,
  updatedProfile = null,
  enrichHome = true,
  discoverTopics = true,
  readActivity = readWaiting,
  isCurrent = () => true,
}: UpdateProfileOptions = {}): Promise<void> {
  const isConnected = useRuntimeStore.getState().isConnected === true;
  const { isAuthenticated, accessToken, profile: stored } = useUserStore.getState();
  if (!isCurrent() || !isAuthenticated) return;
  const profile = updatedProfile ?? stored ?? {};
  const identity = getHomeIdentity({ isAuthenticated, profile });
  if (!identity) return;
  await ensureHomeIdentity(identity, { isFirstLogin: isSigningIn });
  const { generation } = getHomePreparationState();
  const isStillCurrent = () =>
    isCurrent() &&
    useUserStore.getState().accessToken === accessToken &&
    isHomeIdentityCurrent(identity) &&
    getHomePreparationState().generation === generation;
  if (!isStillCurrent()) return;

  const { email = '' } = profile;
  const prepareSailthruIdentity = createSailthruIdentityRegistration(email);
  const isUnknown = readLocalTopics().length === 0 && !useUserStore.getState().areTopicsUntold;
  const mayDiscover = discoverTopics && isConnected && isUnknown;
  const discovered =
    mayDiscover && !(await optionalLoginWork(areNoTopicsWanted, identity)) && isStillCurrent()
      ? await discover(email, isSigningIn, prepareSailthruIdentity, isStillCurrent)
      : undefined;
  if (!isStillCurrent()) return;
  if (discovered) void optionalLoginWork(noteTopicsRead, identity);
  // Read anew: the user may have chosen some meanwhile.
  const local = readLocalTopics();
  const topics = local.length > 0 ? local : toSupertopics(discovered ?? []);
  // The earlier release's choices have become topics; kept beside them, they would bring back whatever is taken out.
  useUserStore.setState({ topics, motivators: [] });

  if (isSigningIn) await receiveLists(profile, readActivity());
  if (!isStillCurrent()) return;
  // Who only knew the stored profile doesn't put it back over a newer one.
  const latest = profile === stored ? useUserStore.getState().profile : profile;
  useUserStore.getState().setProfile({ ...latest, lastSync: Date.now() });
  void optionalLoginWork(syncAnalyticsProfile, isStillCurrent);
  if (enrichHome) requestEnrichment({ profile, identity, isConnected, prepareSailthruIdentity, isStillCurrent });
}

interface EnrichmentRequest {
  readonly profile: UserProfile;
  readonly identity: string;
  readonly isConnected: boolean;
  readonly prepareSailthruIdentity: () => Promise<boolean>;
  readonly isStillCurrent: IsCurrent;
}

/** Home gets its recommendations, and the marketing service hears what interests the user. Nobody waits for it. */
function requestEnrichment(wanted: EnrichmentRequest): void {
  const { profile, identity, isConnected, prepareSailthruIdentity, isStillCurrent } = wanted;
  const { email = '' } = profile;
  const request = createHomeRecommendationsRequester({ identity, email, prepareSailthruIdentity });
  registerHomeEnrichmentRequester(request);
  if (!isConnected) return;
  void optionalLoginWork(refreshRecommendedList, request, identity, isStillCurrent);
  void optionalLoginWork(async () => {
    // Before it knows whose profile it is, it would give the topics to somebody else's.
    if (!(await prepareSailthruIdentity()) || !isStillCurrent()) return;
    const { topics: chosen, areTopicsUntold } = useUserStore.getState();
    if (chosen.length === 0 && !areTopicsUntold) return;
    const { id, first_name, last_name } = profile;
    const variables = updateTopics(chosen);
    const isTold = await SailthruClient.updateProfileNewsletterTopics(email, id, first_name, last_name, variables);
    if (isTold) noteTopicsTold(chosen);
  });
  void optionalLoginWork(updateNotificationSettings);
  void optionalLoginWork(() => notificationsClient.track('Log in'));
}

/** The topics that the marketing service knows; nothing when it doesn't tell them in time. */
async function discover(
  email: string,
  isSigningIn: boolean,
  prepareSailthruIdentity: () => Promise<boolean>,
  isCurrent: IsCurrent,
): Promise<readonly string[] | undefined> {
  const { found } = await raceLoginWork({
    found: () =>
      optionalLoginWork(async () =>
        (await prepareSailthruIdentity()) && isCurrent()
          ? getSailthruMotopicatorSettings(email, isSigningIn)
          : undefined,
      ),
    late: () => wait(TOPIC_DISCOVERY_MS),
  });
  return found;
}

/** The messaging service keeps no settings of its own in this build. */
export async function updateNotificationSettings(): Promise<void> {}
