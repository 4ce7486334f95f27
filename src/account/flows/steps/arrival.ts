/*
 * Brings a login run to its destination and settles what was waiting for it. The loading overlay's
 * claim decides who may navigate: a run that has one resets navigation to home or to the talk the
 * user came from, and a run without one stays where it is. Steps share the `Run` and answer `STOP`
 * to end it, or undefined to let the next step go on. The pending engagement picks the destination
 * first and is consumed only afterwards, so that order has to stay.
 */
import { replayPendingEngagement, usePendingEngagementStore } from '@/account/engagement/pendingEngagement';
import { hideSignInQuestion } from '@/account/engagement/toasts';
import { Analytics } from '@/analytics/Analytics';
import { homeColdPhases } from '@/analytics/timing/homeColdPhases';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { NavigationService } from '@/core/navigation/NavigationService';
import { useOnboardWorkflowStore } from '@/core/onboarding';
import { useAppAvailabilityStore } from '@/core/stores/appAvailabilityStore';
import { toError } from '@/core/toError';
import { isConnectivityProblem, syncActivity } from '../activity';
import { optionalLoginWork } from '../helpers';
import { ownsLoginGathering, waitForLoginNavigation } from '../loginOverlay';
import { isFromTalk, type Outcome, pendingEngagement, type Run, STOP } from './run';

const HOME = 'HomeScreen';
const TALK = 'VideoScreen';

/**
 * Confirming topics continues an earlier sign-in, so such a run doesn't bring up the overlay
 * again.
 */
export function showOverlay({ isEntering, areTopicsJustConfirmed }: Run): void {
  if (isEntering && !areTopicsJustConfirmed) useAppAvailabilityStore.getState().globalGatheringShow();
}

export function hideSignInWarning(): void {
  hideSignInQuestion();
}

/**
 * Both ids become strings first, so a route id of 42 matches a `videoId` of "42".
 */
function isAtTalk(videoId: string): boolean {
  const route = NavigationService.getCurrentRoute();
  return route?.name === TALK && String(route.params?.id) === String(videoId);
}

/** Home, or the talk that the user has signed in from. */
export async function openDestination(run: Run): Promise<Outcome> {
  const { claim, clock } = run;
  // No claim means no overlay and no right to navigate; undefined still lets the run go on.
  if (claim === undefined) return;
  const talkId = isFromTalk() ? pendingEngagement()?.videoId : undefined;
  const navigate = () => {
    // Who was about to like it hasn't asked to hear it.
    if (talkId !== undefined) return NavigationService.resetToVideo(talkId, { startPlaying: false });
    homeColdPhases.mark('navigation_reset_requested');
    NavigationService.reset(HOME);
    clock.reached('nav_home');
  };
  // Being inside counts only for home. With a talk as destination this is false, even if the app
  // is already open somewhere else.
  const isAlreadyInside = talkId === undefined && NavigationService.isInside();
  const isThere = () => (talkId === undefined ? NavigationService.isInside() : isAtTalk(talkId));
  // Read before `navigate` can run, because a reset replaces the routes.
  const earlierRoutes = NavigationService.getState()?.routes.map(({ key }) => key);
  const fail = (): Outcome => {
    clock.failed('navigation_failed');
    return STOP;
  };
  try {
    if (!(await waitForLoginNavigation(claim, navigate, isAlreadyInside, isThere, earlierRoutes))) return fail();
  } catch (error) {
    // A throw is logged and may still report the sign-in, while a plain false answer goes straight
    // to `fail`. The `STOP` that follows keeps the run from reporting a second time in
    // `completeSignIn`.
    ErrorTracker.logError(toError(error), { context: 'login_navigation' });
    // The user is signed in all the same.
    if (run.mayGoOn() && ownsLoginGathering(claim)) reportSignIn(run);
    return fail();
  }
  clock.arrived();
}

function reportSignIn({ isSignInToReport, options }: Run): void {
  if (isSignInToReport) void Analytics.logSignInCompleteEvent({ sign_in_method: options.socialNetwork || 'email' });
}

/**
 * A run without a claim has no overlay to lose, so `mayGoOn` alone decides for it.
 */
export function checkStillOwner(run: Run): Outcome {
  const isOwner = run.claim === undefined || ownsLoginGathering(run.claim);
  return isOwner && run.mayGoOn() ? undefined : STOP;
}

/** The like, save or download that made the user sign in is done now. */
export function settleInside({ isEntering }: Run): void {
  if (isEntering) useOnboardWorkflowStore.getState().reset();
  // `isFromTalk` reads this same store, so steps that depend on it belong before this one.
  const pending = usePendingEngagementStore.getState().consumePending();
  if (pending) void optionalLoginWork(replayPendingEngagement, { pending });
  useAppAvailabilityStore.getState().appIsInsideSet(Date.now());
}

export function completeSignIn(run: Run): void {
  if (!run.isSigningIn) return;
  // Not awaited: a slow upload holds up neither the report nor the end of the run.
  void optionalLoginWork(uploadActivity, run);
  reportSignIn(run);
}

async function uploadActivity({ clock }: Run): Promise<void> {
  try {
    await syncActivity();
  } catch (error) {
    // Being offline is expected and ends quietly; other errors go on to `optionalLoginWork`. The
    // clock is told in both cases.
    if (!isConnectivityProblem(error)) throw error;
  } finally {
    clock.reached('activity_synced');
  }
}
