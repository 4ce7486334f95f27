import { type AuthMethod, homeEntryTiming } from '@/analytics/timing/homeEntryTiming';
import type { LoginFlow, LoginOutcome } from '@/analytics/timing/loginAttempt';
import { endLoginToHome, markLoginToHome, startLoginToHome } from '@/analytics/timing/loginToHome';

export interface SignInClock {
  /** Of the measurement that outlives the pages between sign-in and home; none where nobody began one. */
  readonly attemptId: number | undefined;
  /** The sheet of another maker has given a credential: from here on the user waits for the app. */
  credentialGiven(provider: AuthMethod): void;
  /** A step on the way that only the finer measurement knows. */
  reached(...step: Parameters<typeof markLoginToHome>): void;
  sessionStored(): void;
  homeCacheKnown(isThere: boolean, appliedAt: number | undefined): void;
  /** `appliedAt` is of the home that is ready; absent when it took too long. */
  homePrepared(appliedAt: number | undefined): void;
  arrived(): void;
  returnedToTalk(): void;
  /** The user has something to choose or to type before it goes on. */
  paused(outcome: LoginOutcome, reason?: string): void;
  cancelled(): void;
  /** `part` of the way that it failed on; without an outcome the sign-in itself stands. */
  failed(part: 'error' | 'preparation_failed' | 'navigation_failed', outcome?: LoginOutcome, reason?: string): void;
  /** Ended without home, though nothing was wrong with the way. */
  ended(outcome: LoginOutcome, reason?: string): void;
}

export const startSignInClock = (provider: AuthMethod, flow: LoginFlow): void => startLoginToHome(provider, flow);

/**
 * The one clock of a sign-in. Two measurements hear of each step: from the submitted form to the drawn home, and what
 * the time between was spent on. The second is only for sign-ins, the first also for who returns from choosing topics.
 */
export function signInClock(attempt?: number, isSigningIn = true): SignInClock {
  let attemptId = attempt;
  const tell = (step: (id: number) => void) => {
    if (attemptId !== undefined) step(attemptId);
  };
  const ended = (outcome: LoginOutcome, reason?: string) => {
    if (isSigningIn) endLoginToHome(outcome, reason);
  };
  const reached: SignInClock['reached'] = (...step) => {
    if (isSigningIn) markLoginToHome(...step);
  };
  return {
    get attemptId() {
      return attemptId;
    },
    credentialGiven(provider) {
      attemptId ??= homeEntryTiming.startLogin(provider, 'provider_credential');
    },
    reached,
    sessionStored() {
      reached('auth_succeeded');
      tell(homeEntryTiming.markAuthComplete);
    },
    homeCacheKnown: (isThere, appliedAt) => tell((id) => homeEntryTiming.classifyLoginCache(isThere, appliedAt, id)),
    homePrepared: (appliedAt) =>
      tell((id) => {
        const wasThereBefore = appliedAt !== undefined && appliedAt < (homeEntryTiming.getOriginalSubmitEpoch() ?? 0);
        const status = appliedAt === undefined ? 'timeout' : wasThereBefore ? 'hit' : 'fresh';
        homeEntryTiming.markPreparationReady(status, appliedAt, id);
      }),
    arrived: () => tell(homeEntryTiming.markNavigationAcknowledged),
    returnedToTalk() {
      ended('returned_to_talk');
      tell(homeEntryTiming.excludeReturnToTalk);
    },
    paused(outcome, reason) {
      tell(homeEntryTiming.pauseForOnboarding);
      ended(outcome, reason);
    },
    cancelled: () => ended('cancelled'),
    failed(part, outcome, reason) {
      tell((id) => homeEntryTiming.fail(part, id));
      if (outcome) ended(outcome, reason);
    },
    ended,
  };
}
