/**
 * What takes a user inside and keeps their data up to date. Several runs may be under way at once; each asks after every
 * wait whether it still counts, and one that doesn't ends without a trace.
 */
import { usePodcastInfoStore, useVideosProgressStore } from '@/account/stores/progress';
import { useUserStore } from '@/account/stores/user';
import type { FetchDataOptions } from '@/account/stores/userFlows';
import { Analytics } from '@/analytics/Analytics';
import { homeColdPhases } from '@/analytics/timing/homeColdPhases';
import { homeEntryTiming } from '@/analytics/timing/homeEntryTiming';
import { endLoginToHome, markLoginToHome } from '@/analytics/timing/loginToHome';
import { TOAST_IDS } from '@/core/constants';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { NavigationService } from '@/core/navigation/NavigationService';
import { useAppAvailabilityStore } from '@/core/stores/appAvailabilityStore';
import { createGenerationToken, type GenerationToken } from '@/core/stores/generationToken';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { toError } from '@/core/toError';
import type { UserProfile } from '@/core/userTypes';
import { TIMED_OUT, wait, withTimeout } from '@/core/withTimeout';
import { waitForGenericHome, waitForPersonalizedHome } from '@/homeContent/enrichment';
import { confirmHomeAccount, ensureHomeIdentity, getHomeIdentity } from '@/homeContent/identity';
import { registerHomeEnrichmentRequester } from '@/homeContent/partners';
import { requestHomeEntrySync } from '@/homeContent/round';
import { getHomePreparationState, hasUsableHomeSnapshot, isHomeIdentityCurrent } from '@/homeContent/state';
import { toast } from '@/ui/toast/toast';
import { useOnboardWorkflowStore } from '../../core/onboarding';
import { isConnectivityProblem, syncActivity } from './activity';
import { cancelLoginNavigation, claimLoginGathering, ownsLoginGathering, waitForLoginNavigation } from './gathering';
import { isSuperseded, nextGeneration, optionalLoginWork, raceLoginWork } from './helpers';
import { type PendingEngagement, replayPendingEngagement, usePendingEngagementStore } from './pendingEngagement';
import { getProfile, refreshAuthenticatedProfile, updateProfile, updateUserLists } from './profile';
import { createHomeRecommendationsRequester, getRecommendations, syncCompletedTopics } from './recommendations';
import { recordActivity } from './recordActivity';
import { hasSkippedTopics, markTopicsSkipped } from './skippedTopics';

const HOME = 'HomeScreen';
const TOPICS = 'TopicsScreen';
const TALK = 'VideoScreen';
const PAGES_OF_A_SIGN_IN: readonly unknown[] = [TOPICS, 'SignUpNameScreen'];

const LIBRARY_REFRESH_TIMEOUT_MS = 20_000;
const REFRESH_RECOMMENDATIONS_TIMEOUT_MS = 8_000;
/** From the account's profile to home, whatever home still waits for. */
const SIGN_IN_HOME_MS = 5_000;
const START_UP_HOME_MS = 5_000;

const RUN = 'fetchDataAuthenticated';
const REFRESH_RUN = 'fetchDataAuthenticated:refresh';
const LIBRARY_REFRESH = 'refreshLibrary';

/** A sign-in in progress, by its generation; 0 for none. */
let signInRun = 0;

/** One run, as its steps see it and leave it to the next. */
interface Run {
  readonly options: FetchDataOptions;
  readonly isSigningIn: boolean;
  /** Ends with the user inside the app; other runs only refresh what is there. */
  readonly isEntering: boolean;
  readonly topicsCompleted: boolean;
  /** Goes on where the choice of topics interrupted an earlier run. */
  readonly areTopicsJustConfirmed: boolean;
  readonly isSignInToReport: boolean;
  /** Of the loading overlay; only runs that enter have one. */
  readonly owner: number | undefined;
  isCurrent(): boolean;
  /** What the store held at the start. */
  storedProfile: UserProfile | null;
  accessToken: string | null;
  /** The profile to work with, once there is one. */
  profile: UserProfile | undefined;
  identity: string | null;
  hasHomeSnapshot: boolean;
  homeGeneration: number | undefined;
  homeDeadline: number;
}

const STOP = Symbol('stop');
type Outcome = typeof STOP | undefined;
/** Answers `STOP`, at once or later, when the run ends with it. */
type Step = (run: Run) => unknown;

const hasFields = (profile: UserProfile | null | undefined): profile is UserProfile =>
  Boolean(profile && Object.keys(profile).length > 0);
const now = (): number => globalThis.performance?.now() ?? Date.now();
const failedFlow = ({ socialNetwork, signInSource }: FetchDataOptions) => socialNetwork || signInSource;

/** The run counts, and the session is the one that it began with. */
const isOwnSession = (run: Run): boolean => run.isCurrent() && useUserStore.getState().accessToken === run.accessToken;

/** Also, home is still being prepared for this user. */
const isAuthenticationCurrent = (run: Run): boolean =>
  run.isCurrent() &&
  (run.identity === null ||
    (isHomeIdentityCurrent(run.identity) && getHomePreparationState().generation === run.homeGeneration));

const mayGoOn = (run: Run): boolean => isOwnSession(run) && isAuthenticationCurrent(run);
const pendingEngagement = (): PendingEngagement | null => usePendingEngagementStore.getState().pending;
const isFromTalk = (): boolean => pendingEngagement()?.origin === 'talkScreen';
const snapshotTime = (identity: string | null): number | undefined =>
  identity !== null && isHomeIdentityCurrent(identity) ? getHomePreparationState().snapshot?.appliedAt : undefined;

/** Nothing of whoever was here before stays. */
function clearEarlierUser({ isSigningIn, areTopicsJustConfirmed }: Run): void {
  if (!isSigningIn || areTopicsJustConfirmed) return;
  useUserStore.getState().clearUserMediaData();
  usePodcastInfoStore.getState().reset();
  useVideosProgressStore.getState().reset();
  useAppAvailabilityStore.getState().homeScreenDataLoadingStarted();
}

function showOverlay({ isEntering, areTopicsJustConfirmed }: Run): void {
  if (isEntering && !areTopicsJustConfirmed) useAppAvailabilityStore.getState().globalGatheringShow();
}

function readSession(run: Run): void {
  const { profile, accessToken } = useUserStore.getState();
  run.storedProfile = profile;
  run.accessToken = accessToken;
}

async function prepareHomeForCandidate(run: Run): Promise<Outcome> {
  const { isSigningIn, topicsCompleted, options } = run;
  const candidate = options.fetchedProfile ?? run.storedProfile;
  const identity = getHomeIdentity({ isAuthenticated: true, profile: candidate });
  run.identity = identity;
  if (!identity) return;
  await ensureHomeIdentity(identity, { isFirstLogin: isSigningIn });
  if (!isOwnSession(run)) return STOP;
  if (isSigningIn || topicsCompleted || options.topicsSkipped) void optionalLoginWork(requestHomeEntrySync, identity);
  const email = candidate?.email;
  if (email) registerHomeEnrichmentRequester(createHomeRecommendationsRequester({ identity, email }));
}

function checkHomeCache(run: Run): Outcome {
  if (!run.isCurrent()) return STOP;
  noteHomeCache(run);
  homeColdPhases.mark('cache_checked');
}

function noteHomeCache(run: Run): void {
  const { timingAttemptId } = run.options;
  run.hasHomeSnapshot = hasUsableHomeSnapshot(run.identity);
  if (timingAttemptId === undefined) return;
  homeEntryTiming.classifyLoginCache(run.hasHomeSnapshot, snapshotTime(run.identity), timingAttemptId);
}

function chooseKnownProfile(run: Run): void {
  const { fetchedProfile } = run.options;
  run.profile = fetchedProfile ?? (run.areTopicsJustConfirmed ? (run.storedProfile ?? undefined) : undefined);
}

/** Who was here before need not wait for the network: the stored profile will do until the new one comes. */
function goOnWithStoredProfile(run: Run): void {
  const { options, isSigningIn, storedProfile, accessToken, isCurrent } = run;
  if (options.isRefresh || isSigningIn || options.fetchedProfile || !hasFields(storedProfile)) return;
  run.profile = storedProfile;
  if (useRuntimeStore.getState().isConnected && accessToken) {
    void optionalLoginWork(refreshAuthenticatedProfile, accessToken, isCurrent);
  }
  if (run.hasHomeSnapshot) void optionalLoginWork(updateProfile, { updatedProfile: storedProfile, isCurrent });
}

async function fetchMissingProfile(run: Run): Promise<Outcome> {
  if (run.profile) return;
  const stopRecording = recordActivity();
  try {
    const fetched = await getProfile(run.accessToken ?? '');
    if (!isOwnSession(run)) return STOP;
    run.profile = fetched ?? run.storedProfile ?? undefined;
    // The lists of a stored profile are older than those in the store.
    if (fetched) {
      await updateUserLists(fetched.favorites, fetched.queue, fetched.watched, stopRecording().activity);
    }
  } finally {
    stopRecording();
  }
}

async function requireProfile(run: Run): Promise<Outcome> {
  if (!isOwnSession(run)) return STOP;
  if (hasFields(run.profile) || hasFields(run.storedProfile)) return;
  if (run.options.isAppLoading) {
    await useUserStore.getState().signOut(false, true);
    return STOP;
  }
  const flow = failedFlow(run.options);
  useUserStore.getState().setLoginError(flow);
  if (run.isSigningIn) endLoginToHome('error', flow);
  return STOP;
}

const workingProfile = ({ profile, storedProfile }: Run): UserProfile =>
  (hasFields(profile) ? profile : storedProfile) ?? {};

const trimmedText = (value: unknown): string => (typeof value === 'string' ? value.trim() : '');

/** Google and Apple may know no full name; the account needs one. */
function divertToNames(run: Run): Outcome {
  const { socialNetwork, navigateBackAfterSignIn, timingAttemptId } = run.options;
  if (!run.isSigningIn || !socialNetwork) return;
  const profile = workingProfile(run);
  const firstName = trimmedText(profile.first_name || profile.firstName);
  const lastName = trimmedText(profile.last_name || profile.lastName);
  if (firstName && lastName) return;
  if (timingAttemptId !== undefined) homeEntryTiming.pauseForOnboarding(timingAttemptId);
  endLoginToHome('diverted_signup_name');
  const email = trimmedText(profile.email);
  NavigationService.navigateToSignUpName({ email, firstName, lastName, socialNetwork, navigateBackAfterSignIn });
  return STOP;
}

async function prepareHomeForProfile(run: Run): Promise<void> {
  run.identity = getHomeIdentity({ isAuthenticated: true, profile: workingProfile(run) });
  if (run.identity) await ensureHomeIdentity(run.identity, { isFirstLogin: run.isSigningIn });
  noteHomeCache(run);
}

function bindToHome(run: Run): Outcome {
  run.homeGeneration = getHomePreparationState().generation;
  return mayGoOn(run) ? undefined : STOP;
}

function setHomeDeadline(run: Run): void {
  run.homeDeadline = now() + SIGN_IN_HOME_MS;
}

function forgetOtherAccounts({ identity, homeGeneration }: Run): void {
  if (identity) void optionalLoginWork(confirmHomeAccount, identity, homeGeneration);
}

async function refreshRecommendations(run: Run): Promise<Outcome> {
  if (!run.options.isRefresh) return;
  const { userVykIdInt, userVykId, id } = workingProfile(run);
  const userId = String(userVykIdInt || userVykId || id || '');
  const { talks } = await raceLoginWork({
    talks: () => getRecommendations(userId, () => isAuthenticationCurrent(run)),
    late: () => wait(REFRESH_RECOMMENDATIONS_TIMEOUT_MS),
  }).catch(() => ({ talks: undefined }));
  if (!mayGoOn(run)) return STOP;
  if (talks && talks.length > 0) useUserStore.getState().setRecommendations(talks);
}

async function saveProfile(run: Run): Promise<void> {
  const { options, isSigningIn, areTopicsJustConfirmed, profile, identity } = run;
  if (options.isRefresh) return;
  const isCurrent = () => isAuthenticationCurrent(run);
  // With a stored home the profile is saved in the background, unless it has only now been found.
  if (isSigningIn || !run.hasHomeSnapshot || !hasFields(run.storedProfile)) {
    await updateProfile({
      isSigningIn: isSigningIn && !areTopicsJustConfirmed,
      updatedProfile: profile,
      discoverTopics: !run.topicsCompleted,
      enrichHome: !areTopicsJustConfirmed,
      isCurrent,
    });
  }
  if (areTopicsJustConfirmed) void optionalLoginWork(syncCompletedTopics, profile, identity, isCurrent);
  if (isSigningIn) markLoginToHome('profile_updated');
}

async function rememberSkippedTopics(run: Run): Promise<Outcome> {
  if (!isOwnSession(run)) return STOP;
  const { identity, options } = run;
  if (identity && options.topicsSkipped) await optionalLoginWork(markTopicsSkipped, identity);
}

/** A user without topics chooses some, once in a while also in the middle of something else. */
async function divertToTopics(run: Run): Promise<Outcome> {
  const { options, identity, isSigningIn, topicsCompleted } = run;
  const hasTopics = () => useUserStore.getState().topics.length > 0;
  const wereSkipped =
    identity && !hasTopics() && !topicsCompleted ? await optionalLoginWork(hasSkippedTopics, identity) : false;
  if (!mayGoOn(run)) return STOP;
  if (hasTopics() || topicsCompleted || wereSkipped || options.isRefresh) return;
  const { signInSource, socialNetwork, navigateBackAfterSignIn, timingAttemptId } = options;
  if (timingAttemptId !== undefined) homeEntryTiming.pauseForOnboarding(timingAttemptId);
  if (isSigningIn) endLoginToHome('diverted_topics');
  // Who returns to the app while choosing, or typing a name, goes on with the sign-in that it belongs to.
  if (!isSigningIn && PAGES_OF_A_SIGN_IN.includes(NavigationService.getCurrentRoute()?.name)) return STOP;
  NavigationService.navigateToTopics({ isSigningIn, signInSource, socialNetwork, navigateBackAfterSignIn });
  return STOP;
}

async function waitForHome(run: Run): Promise<Outcome> {
  const { identity, isSigningIn, options } = run;
  if (identity && !isFromTalk()) {
    if (isSigningIn) await optionalLoginWork(waitForGenericHome, identity, Math.max(0, run.homeDeadline - now()));
    else if (options.isAppLoading && !run.hasHomeSnapshot) {
      await optionalLoginWork(waitForPersonalizedHome, identity, START_UP_HOME_MS);
    }
  }
  return mayGoOn(run) ? undefined : STOP;
}

function reportPreparation({ identity, isSigningIn, options: { timingAttemptId } }: Run): void {
  if (isFromTalk()) {
    if (isSigningIn) endLoginToHome('returned_to_talk');
    if (timingAttemptId !== undefined) homeEntryTiming.excludeReturnToTalk(timingAttemptId);
    return;
  }
  if (timingAttemptId === undefined) return;
  const appliedAt = snapshotTime(identity);
  const wasThereBefore = appliedAt !== undefined && appliedAt < (homeEntryTiming.getOriginalSubmitEpoch() ?? 0);
  const status = appliedAt === undefined ? 'timeout' : wasThereBefore ? 'hit' : 'fresh';
  homeEntryTiming.markPreparationReady(status, appliedAt, timingAttemptId);
}

function hideSignInWarning(): void {
  toast.hide(TOAST_IDS.NOT_AUTHED_WARN);
}

function isAtTalk(videoId: string): boolean {
  const route = NavigationService.getCurrentRoute();
  return route?.name === TALK && String(route.params?.id) === String(videoId);
}

/** Home, or the talk that the user has signed in from. */
async function openDestination(run: Run): Promise<Outcome> {
  const { owner, isSigningIn, options } = run;
  if (owner === undefined) return;
  const talkId = isFromTalk() ? pendingEngagement()?.videoId : undefined;
  const navigate = () => {
    if (talkId !== undefined) return NavigationService.resetToVideo(talkId);
    homeColdPhases.mark('navigation_reset_requested');
    NavigationService.reset(HOME);
    if (isSigningIn) markLoginToHome('nav_home');
  };
  const isAlreadyInside = talkId === undefined && NavigationService.isInside();
  const isThere = () => (talkId === undefined ? NavigationService.isInside() : isAtTalk(talkId));
  const earlierRoutes = NavigationService.getState()?.routes.map(({ key }) => key);
  const { timingAttemptId } = options;
  const fail = (): Outcome => {
    if (timingAttemptId !== undefined) homeEntryTiming.fail('navigation_failed', timingAttemptId);
    return STOP;
  };
  try {
    if (!(await waitForLoginNavigation(owner, navigate, isAlreadyInside, isThere, earlierRoutes))) return fail();
  } catch (error) {
    ErrorTracker.logError(toError(error), { context: 'login_navigation' });
    // The user is signed in all the same.
    if (mayGoOn(run) && ownsLoginGathering(owner)) reportSignIn(run);
    return fail();
  }
  if (timingAttemptId !== undefined) homeEntryTiming.markNavigationAcknowledged(timingAttemptId);
}

function reportSignIn({ isSignInToReport, options }: Run): void {
  if (isSignInToReport) void Analytics.logSignInCompleteEvent({ sign_in_method: options.socialNetwork || 'email' });
}

function checkStillOwner(run: Run): Outcome {
  const isOwner = run.owner === undefined || ownsLoginGathering(run.owner);
  return isOwner && mayGoOn(run) ? undefined : STOP;
}

/** The like, save or download that made the user sign in is done now. */
function settleInside({ isEntering }: Run): void {
  if (isEntering) useOnboardWorkflowStore.getState().reset();
  const pending = usePendingEngagementStore.getState().consumePending();
  if (pending) void optionalLoginWork(replayPendingEngagement, { pending });
  useAppAvailabilityStore.getState().appIsInsideSet(Date.now());
}

function completeSignIn(run: Run): void {
  if (!run.isSigningIn) return;
  void optionalLoginWork(uploadActivity);
  reportSignIn(run);
}

async function uploadActivity(): Promise<void> {
  try {
    await syncActivity();
  } catch (error) {
    if (!isConnectivityProblem(error)) throw error;
  } finally {
    markLoginToHome('activity_synced');
  }
}

const STEPS: readonly Step[] = [
  clearEarlierUser,
  showOverlay,
  readSession,
  prepareHomeForCandidate,
  checkHomeCache,
  chooseKnownProfile,
  goOnWithStoredProfile,
  fetchMissingProfile,
  requireProfile,
  divertToNames,
  prepareHomeForProfile,
  bindToHome,
  setHomeDeadline,
  forgetOtherAccounts,
  refreshRecommendations,
  saveProfile,
  rememberSkippedTopics,
  divertToTopics,
  waitForHome,
  reportPreparation,
  hideSignInWarning,
  openDestination,
  checkStillOwner,
  settleInside,
  completeSignIn,
];

/** However the run has ended: its overlay goes, unless someone else needs it by now. */
function closeRun({ owner, isSigningIn, isCurrent }: Run): void {
  if (owner === undefined) return;
  cancelLoginNavigation(owner);
  if (!isCurrent() || !ownsLoginGathering(owner)) return;
  const availability = useAppAvailabilityStore.getState();
  availability.homeScreenDataLoadingComplete();
  availability.globalGatheringHide();
  if (isSigningIn) markLoginToHome('home_loading_complete');
}

function failRun({ options, isSigningIn, isCurrent }: Run, error: unknown): void {
  if (options.timingAttemptId !== undefined) homeEntryTiming.fail('preparation_failed', options.timingAttemptId);
  if (isSigningIn) endLoginToHome('error', 'exception');
  if (!isCurrent()) return;
  ErrorTracker.logError(toError(error));
  useUserStore.getState().setLoginError(failedFlow(options));
  throw error;
}

function createRun(options: FetchDataOptions, isCurrent: () => boolean): Run {
  const { isAppLoading = false, isSigningIn = false, isConfirmingTopics, signInSource = '' } = options;
  const { topicsCompleted = isConfirmingTopics === true, gatheringOwner } = options;
  const isEntering = isAppLoading || isSigningIn;
  return {
    options,
    isSigningIn,
    isEntering,
    topicsCompleted,
    areTopicsJustConfirmed: topicsCompleted && hasFields(useUserStore.getState().profile),
    isSignInToReport: isSigningIn && !['email_sign_up', 'social_sign_up'].includes(signInSource),
    owner: isEntering ? (gatheringOwner ?? claimLoginGathering()) : undefined,
    isCurrent,
    storedProfile: null,
    accessToken: null,
    profile: undefined,
    identity: null,
    hasHomeSnapshot: false,
    homeGeneration: undefined,
    homeDeadline: 0,
  };
}

/** Brings a signed-in user's data up to date and, at the start of the app and after a sign-in, takes them inside. */
export async function fetchDataAuthenticated(
  options: FetchDataOptions = {},
  token: GenerationToken = createGenerationToken(),
): Promise<void> {
  const isSignInUnderWay = signInRun !== 0 && !isSuperseded(RUN, signInRun);
  if (options.isForegroundRefresh && isSignInUnderWay) return;
  const key = options.isRefresh ? REFRESH_RUN : RUN;
  const generation = nextGeneration(key);
  const isSignIn = Boolean(options.isSigningIn && !options.isRefresh);
  if (isSignIn) signInRun = generation;

  const run = createRun(options, () => token.isCurrent() && !isSuperseded(key, generation));
  try {
    for (const step of STEPS) if ((await step(run)) === STOP) return;
  } catch (error) {
    failRun(run, error);
  } finally {
    closeRun(run);
    if (isSignIn && signInRun === generation) signInRun = 0;
  }
}

/** For whoever signs out: what is under way for the user keeps and opens nothing more. */
export function abandonDataFetch(): void {
  for (const key of [RUN, REFRESH_RUN]) nextGeneration(key);
}

/** The library's pull. Never rejects. */
export async function refreshLibrary(): Promise<void> {
  const generation = nextGeneration(LIBRARY_REFRESH);
  const isLatest = () => !isSuperseded(LIBRARY_REFRESH, generation);
  const { libraryRefreshStarted, libraryRefreshComplete } = useAppAvailabilityStore.getState();
  libraryRefreshStarted();
  try {
    const refresh = fetchDataAuthenticated({ isSigningIn: false, isAppLoading: false, isRefresh: true });
    if ((await withTimeout(refresh, LIBRARY_REFRESH_TIMEOUT_MS)) === TIMED_OUT && isLatest()) {
      nextGeneration(REFRESH_RUN); // what still comes is dropped
      const timeout = new Error('Library refresh timed out');
      ErrorTracker.logError('LibraryRefresh.timeout', timeout, { timeoutMs: LIBRARY_REFRESH_TIMEOUT_MS });
    }
  } catch (error) {
    if (isLatest()) ErrorTracker.logError('LibraryRefresh.failed', error, { source: 'pull-to-refresh' });
  } finally {
    if (isLatest()) libraryRefreshComplete();
  }
}
