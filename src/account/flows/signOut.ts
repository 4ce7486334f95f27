/**
 * Leaving: whoever holds the user's identity is told to forget it, what can still be uploaded is uploaded, and then the
 * user's data goes. No service, however slow or broken, keeps anybody signed in.
 */

import { usePendingEngagementStore } from '@/account/engagement/pendingEngagement';
import { SailthruClient } from '@/account/sailthru';
import { usePodcastInfoStore, useVideosProgressStore } from '@/account/stores/progress';
import { useSearchStore } from '@/account/stores/search';
import { isUserHidden, ownerAtStart, useUserStore } from '@/account/stores/user';
import { players, type SignOutOptions } from '@/account/stores/userFlows';
import { Analytics } from '@/analytics/Analytics';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { NavigationService } from '@/core/navigation/NavigationService';
import { notificationsClient } from '@/core/notificationsClient';
import { useOnboardWorkflowStore } from '@/core/onboarding';
import { useAppAvailabilityStore } from '@/core/stores/appAvailabilityStore';
import { createGenerationToken } from '@/core/stores/generationToken';
import { toError } from '@/core/toError';
import { TIMED_OUT, wait, withTimeout } from '@/core/withTimeout';
import { getLiveStoreDatabase } from '@/data/database/front';
import type { LiveStoreDatabase } from '@/data/database/schema';
import { queryClient } from '@/data/queries/client';
import { updateUserRecommendations } from '@/data/queries/userLists';
import { resetGraphQLClient } from '@/data/services/graphql';
import { clearCookies } from '@/data/services/helpDesk';
import { clearHomePreparation } from '@/homeContent/homePreparation';
import { getHomeIdentity } from '@/homeContent/identity';
import { HOME_SNAPSHOT_ANONYMOUS } from '@/homeContent/snapshot';
import { googleSignIn } from '@/platform/googleSignIn';
import { isConnectivityProblem, syncActivity } from './activity';
import { isSignInReversible, restoreBeforeSignIn } from './beforeSignIn';
import { abandonDataFetch } from './fetchData';
import { nextGeneration } from './helpers';
import { claimLoginOverlay } from './loginOverlay';
import { serializeLoginHomeData } from './serializeLoginHomeData';
import { clearSkippedTopics } from './skippedTopics';

/** For all cleanups of one sign-out together: as long as anybody wants to look at a loader. */
export const SIGN_OUT_BUDGET_MS = 10_000;

const CLOSING_MS = 50; // a few frames: a player goes with the next drawing

export interface SignOutCleanup {
  readonly name: string;
  run(): unknown;
  skip?(): boolean;
  /** When the work failed or was given up; it may still end in the background. */
  onAbandon?(): void;
  onResult?(result: unknown): void;
}

export interface CleanupContext {
  db?: LiveStoreDatabase | null;
  readonly isStartupRecovery: boolean;
}

const report = (thrown: unknown) => ErrorTracker.logError(toError(thrown));

function reportFailed({ name }: SignOutCleanup, failure: unknown): void {
  if (isConnectivityProblem(failure)) return;
  ErrorTracker.logError('SignOut.cleanupFailed', new Error(`${name} failed: ${toError(failure).message}`));
}

function reportLackOfTime(moment: string): void {
  const message = `sign-out budget of ${SIGN_OUT_BUDGET_MS}ms ran out ${moment}; it and every cleanup after it were skipped`;
  ErrorTracker.logError('SignOut.budgetExhausted', new Error(message));
}

/** One after the other. Never rejects, and ends when the time for all of them is over. */
export async function runSignOutCleanups(list: readonly SignOutCleanup[]): Promise<void> {
  const deadline = Date.now() + SIGN_OUT_BUDGET_MS;
  for (const cleanup of list) {
    if (cleanup.skip?.()) continue;
    const left = deadline - Date.now();
    if (left <= 0) return reportLackOfTime(`before ${cleanup.name} started`);
    try {
      const work = async () => cleanup.run();
      const result = await withTimeout(work(), left);
      if (result === TIMED_OUT) {
        cleanup.onAbandon?.();
        return reportLackOfTime(`while ${cleanup.name} was in flight`);
      }
      cleanup.onResult?.(result);
    } catch (failure) {
      cleanup.onAbandon?.();
      reportFailed(cleanup, failure);
    }
  }
}

/** Lets the next sheet offer every account again. Never rejects. */
export async function clearGoogleSession(token = createGenerationToken()): Promise<void> {
  try {
    googleSignIn.configure();
    const isRemembered = await googleSignIn.hasPreviousSignIn();
    if (isRemembered && token.isCurrent()) await googleSignIn.signOut();
  } catch (error) {
    report(error);
  }
}

async function emptyRecommendations(db: LiveStoreDatabase | null | undefined): Promise<void> {
  if (!db) return;
  await updateUserRecommendations(db, []);
  // Screens keep what they once read: the next person would see these talks as recommended to them.
  void queryClient.resetQueries({ queryKey: ['userList'] });
}

export function buildSignOutCleanups(context: CleanupContext): readonly SignOutCleanup[] {
  // Invalidated on timeout: a stale completion of these two would sign out the next user, or empty their queues.
  const uploadToken = createGenerationToken();
  const googleToken = createGenerationToken();
  return [
    { name: 'clearCookies', run: clearCookies },
    { name: 'resetGraphQLClient', run: resetGraphQLClient },
    { name: 'clearGoogleSession', run: () => clearGoogleSession(googleToken), onAbandon: googleToken.invalidate },
    { name: 'notifications.signOut', run: () => notificationsClient.signOut() },
    { name: 'syncActivity', run: () => syncActivity(uploadToken), onAbandon: uploadToken.invalidate },
    { name: 'sailthru.setUserLoggedIn', run: () => SailthruClient.setUserLoggedIn('') },
    {
      name: 'sailthru.updateSailthruCookie',
      run: () => serializeLoginHomeData(() => SailthruClient.updateSailthruCookie('')),
    },
    { name: 'errorTracker.signOut', run: () => ErrorTracker.signOut() },
    { name: 'analytics.signOut', run: () => Analytics.signOut(), skip: () => context.isStartupRecovery },
    {
      name: 'getDatabase',
      run: () => getLiveStoreDatabase(),
      onResult: (db) => {
        context.db = db as LiveStoreDatabase | null;
      },
    },
    {
      name: 'updateUserRecommendations',
      skip: () => !context.db,
      run: () => serializeLoginHomeData(() => emptyRecommendations(context.db)),
    },
  ];
}

/**
 * What home is made from. The cleanups may not have come that far, and screens that were still there may have asked for
 * more since; only now, without a user in the store, does nobody bring it back. Nobody needs to wait for it: what the
 * next user stores has to queue behind it.
 */
function forgetHome(identity: string | null, isForGood: boolean): void {
  // A guest's home stays: nothing would prepare it again for the next guest.
  if (identity !== HOME_SNAPSHOT_ANONYMOUS) {
    clearHomePreparation({ identity, preserveSnapshot: !isForGood }).catch(report);
  }
  serializeLoginHomeData(async () => {
    await SailthruClient.updateSailthruCookie('');
    await emptyRecommendations(await getLiveStoreDatabase());
  }).catch(report);
}

/** Another account signs in where one was still signed in: their home and what the screens have read of them go. */
export function forgetHomeOf(identity: string | null): void {
  forgetHome(identity, false);
  useSearchStore.getState().reset();
  resetGraphQLClient().catch(report);
  // Until the new account is registered, what is written there would change the earlier one's profile.
  SailthruClient.setUserLoggedIn('').catch(report);
}

/** A player stores its place once more when it goes, which has to be over before its user's data is put away. */
export async function letPlayersClose(): Promise<void> {
  players.closePlayers();
  await wait(CLOSING_MS);
}

function notePendingActivity(): void {
  const { favorited, queued, watched } = useUserStore.getState().activity;
  const counts = { favorited: favorited.length, queued: queued.length, watched: watched.length };
  if (Object.values(counts).some(Boolean)) ErrorTracker.leaveBreadcrumb('SignOut.pendingActivity', counts);
}

/** Each step holds by itself: one that fails keeps no other from being done. */
function takeSteps(steps: readonly (() => void)[]): void {
  for (const step of steps) {
    try {
      step();
    } catch (error) {
      ErrorTracker.logError('SignOut.failed', error);
    }
  }
}

/** All that this device holds of the user, their own data first. */
function wipe(identity: string | null, isForGood: boolean): void {
  takeSteps([
    () => useUserStore.getState().clearUserData(),
    () => forgetHome(identity, isForGood),
    () => usePodcastInfoStore.getState().reset(),
    () => useVideosProgressStore.getState().reset(),
    () => useSearchStore.getState().reset(),
    () => usePendingEngagementStore.getState().clearPending(),
  ]);
}

/** For a user who has gone already. Nobody waits for it, so it ends where the next one signs in: the rest would be theirs. */
function cleanUpBehind(isStartupRecovery: boolean): Promise<void> {
  const hasSuccessor = () => useUserStore.getState().isAuthenticated;
  const cleanups = buildSignOutCleanups({ isStartupRecovery });
  return runSignOutCleanups(
    cleanups.map((cleanup) => ({ ...cleanup, skip: () => hasSuccessor() || !!cleanup.skip?.() })),
  );
}

/** For whoever has signed in and then goes on as a guest: nobody waits for it, and nothing of the account stays. */
export function forgetSession(): void {
  const identity = getHomeIdentity(useUserStore.getState());
  takeSteps([abandonDataFetch, () => players.closePlayers()]);
  wipe(identity, false);
  cleanUpBehind(false).catch(report);
}

/**
 * For whoever turns back before their account is complete, such as at the page that asks for a missing name: they go on as
 * they were before they signed in.
 */
export function takeBackSignIn(): void {
  if (!isSignInReversible()) return;
  nextGeneration('doCompleteSocialSignUp');
  abandonDataFetch();
  claimLoginOverlay().hide(); // a run that was given up leaves it to its successor
  const identity = getHomeIdentity(useUserStore.getState());
  restoreBeforeSignIn();
  forgetHome(identity, false);
  const { isAuthenticated, profile } = useUserStore.getState();
  // The marketing service has the address that they turned away from.
  if (isAuthenticated) SailthruClient.setUserLoggedIn(profile?.email ?? '').catch(report);
  else cleanUpBehind(false).catch(report);
}

/** Whom the last run still knew, and who isn't there any more: a sign-out that was cut short, or a restored backup. */
export async function finishSignOut(): Promise<void> {
  await useUserStore.persist.loaded();
  const hasLeft = ownerAtStart() !== undefined && !isUserHidden() && useUserStore.getState().owner === null;
  if (hasLeft) await cleanUpBehind(true);
}

/** Settings and downloads stay. Never rejects. */
export async function signOut(options: SignOutOptions = {}): Promise<void> {
  const { showSurvey = false, purgeHomeCache = false, isStartupRecovery = false } = options;
  const overlay = claimLoginOverlay();
  overlay.show();
  // The stored home may wait for the same user's return, but not after a deletion.
  const isForGood = showSurvey || purgeHomeCache;
  const user = useUserStore.getState();
  const identity = getHomeIdentity(user);
  // An app that is closed from here on starts without the user.
  useUserStore.setState({ leaving: showSurvey ? 'deletion' : 'signOut' });
  try {
    abandonDataFetch();
    await letPlayersClose();
    clearHomePreparation({ identity, preserveSnapshot: !isForGood }).catch(report);
    if (isForGood && user.isAuthenticated && identity) clearSkippedTopics(identity).catch(report);
    notePendingActivity();
    await runSignOutCleanups(buildSignOutCleanups({ isStartupRecovery }));
  } catch (error) {
    ErrorTracker.logError('SignOut.failed', error);
  }
  wipe(identity, isForGood);
  takeSteps([
    () => useAppAvailabilityStore.getState().appIsInsideSet(0),
    () => useUserStore.getState().deletionSurveyShowSet(showSurvey),
    () => NavigationService.reset('WelcomeScreen'),
    () => useOnboardWorkflowStore.getState().reset(),
  ]);
  overlay.hide();
}
