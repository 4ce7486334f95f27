/**
 * What takes a user inside and keeps their data up to date. Several runs may overlap; each checks after every wait
 * whether a newer one has superseded it, and a stale run ends without a trace.
 */
import { useUserStore } from '@/account/stores/user';
import type { FetchDataOptions } from '@/account/stores/userFlows';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { useAppAvailabilityStore } from '@/core/stores/appAvailabilityStore';
import { createGenerationToken, type GenerationToken } from '@/core/stores/generationToken';
import { toError } from '@/core/toError';
import { TIMED_OUT, withTimeout } from '@/core/withTimeout';
import { isSuperseded, nextGeneration } from './helpers';
import { cancelLoginNavigation, claimLoginGathering, ownsLoginGathering } from './loginOverlay';
import { recordActivity } from './recordActivity';
import { signInClock } from './signInClock';
import {
  checkStillOwner,
  completeSignIn,
  hideSignInWarning,
  openDestination,
  settleInside,
  showOverlay,
} from './steps/arrival';
import {
  bindToHome,
  checkHomeCache,
  forgetOtherAccounts,
  prepareHomeForCandidate,
  prepareHomeForProfile,
  reportPreparation,
  setHomeDeadline,
  waitForHome,
} from './steps/home';
import { divertToNames, divertToTopics, rememberSkippedTopics } from './steps/onboarding';
import {
  chooseKnownProfile,
  expectHomeData,
  fetchMissingProfile,
  goOnWithStoredProfile,
  keepFetchedProfile,
  readSession,
  refreshRecommendations,
  requireProfile,
  saveProfile,
} from './steps/profile';
import { failedFlow, hasFields, isRunCurrent, type Run, STOP, type Step } from './steps/run';

const LIBRARY_REFRESH_TIMEOUT_MS = 20_000;

const RUN = 'fetchDataAuthenticated';
const REFRESH_RUN = 'fetchDataAuthenticated:refresh';
const LIBRARY_REFRESH = 'refreshLibrary';

/** A sign-in in progress, by its generation; 0 for none. */
let signInRun = 0;

const STEPS: readonly Step[] = [
  expectHomeData,
  showOverlay,
  readSession,
  prepareHomeForCandidate,
  keepFetchedProfile,
  checkHomeCache,
  chooseKnownProfile,
  goOnWithStoredProfile,
  fetchMissingProfile,
  requireProfile,
  divertToNames,
  prepareHomeForProfile,
  rememberSkippedTopics,
  bindToHome,
  setHomeDeadline,
  forgetOtherAccounts,
  refreshRecommendations,
  saveProfile,
  divertToTopics,
  waitForHome,
  reportPreparation,
  hideSignInWarning,
  openDestination,
  checkStillOwner,
  settleInside,
  completeSignIn,
];

/** Cleanup, however the run has ended: its overlay goes, unless a newer flow owns it. */
function closeRun({ claim, clock, isNewest, stopRecording }: Run): void {
  stopRecording?.();
  if (claim === undefined) return;
  cancelLoginNavigation(claim);
  if (!isNewest() || !ownsLoginGathering(claim)) return;
  const availability = useAppAvailabilityStore.getState();
  availability.homeScreenDataLoadingComplete();
  availability.globalGatheringHide();
  clock.reached('home_loading_complete');
}

function failRun({ options, clock, isNewest }: Run, error: unknown): void {
  // The sign-in that superseded this run has a measurement of its own.
  clock.failed('preparation_failed', isNewest() ? 'error' : undefined, 'exception');
  if (!isNewest()) return;
  ErrorTracker.logError(toError(error));
  useUserStore.getState().setLoginError(failedFlow(options));
  throw error;
}

function createRun(options: FetchDataOptions, isNewest: () => boolean): Run {
  const { isAppLoading = false, isSigningIn = false, isConfirmingTopics, signInSource = '' } = options;
  const { topicsCompleted = isConfirmingTopics === true, gatheringOwner } = options;
  const isEntering = isAppLoading || isSigningIn;
  const run: Run = {
    options,
    clock: signInClock(options.timingAttemptId, isSigningIn),
    isSigningIn,
    isEntering,
    topicsCompleted,
    areTopicsJustConfirmed: topicsCompleted && hasFields(useUserStore.getState().profile),
    isSignInToReport: isSigningIn && !['email_sign_up', 'social_sign_up'].includes(signInSource),
    claim: isEntering ? (gatheringOwner ?? claimLoginGathering()) : undefined,
    mayGoOn: () => isRunCurrent(run),
    isNewest,
    stopRecording: isSigningIn ? recordActivity() : undefined,
    storedProfile: null,
    accessToken: undefined,
    profile: undefined,
    identity: null,
    hasHomeSnapshot: false,
    homeGeneration: undefined,
    homeDeadline: 0,
  };
  return run;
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

/** Supersedes every run in flight, so that its stale answers neither store nor open anything after a sign-out. */
export function abandonDataFetch(): void {
  for (const key of [RUN, REFRESH_RUN]) nextGeneration(key);
}

/** The library's pull. Never rejects. Without an account there is nothing to fetch: the lists of a guest are all here. */
export async function refreshLibrary(): Promise<void> {
  if (!useUserStore.getState().accessToken) return;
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
