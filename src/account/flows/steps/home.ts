/** The home that the user is about to see. */
import { homeColdPhases } from '@/analytics/timing/homeColdPhases';
import {
  confirmHomeAccount,
  ensureHomeIdentity,
  getHomePreparationState,
  hasUsableHomeSnapshot,
  registerHomeEnrichmentRequester,
  requestHomeEntrySync,
  waitForGenericHome,
  waitForPersonalizedHome,
} from '@/homeContent/homePreparation';
import { getHomeIdentity } from '@/homeContent/identity';
import { optionalLoginWork } from '../helpers';
import { createHomeRecommendationsRequester } from '../recommendations';
import { isFromTalk, type Outcome, type Run, STOP, snapshotTime, workingProfile } from './run';

/** From the account's profile to home, whatever home still waits for. */
const SIGN_IN_HOME_MS = 5_000;
/**
 * Counts from the moment `waitForHome` starts waiting, whereas the sign-in limit counts from
 * `setHomeDeadline`.
 */
const START_UP_HOME_MS = 5_000;

/**
 * `performance.now` doesn't jump when the device's clock is changed. Its values have another
 * origin than `Date.now`, so compare them only with other results of this function.
 */
const now = (): number => globalThis.performance?.now() ?? Date.now();

/**
 * Works with the best profile known so far, the fetched one before the stored one. Without an
 * identity there is nothing to prepare, and the run simply goes on.
 */
export async function prepareHomeForCandidate(run: Run): Promise<Outcome> {
  const { isSigningIn, topicsCompleted, options } = run;
  const candidate = options.fetchedProfile ?? run.storedProfile;
  const identity = getHomeIdentity({ isAuthenticated: true, profile: candidate });
  run.identity = identity;
  if (!identity) return;
  await ensureHomeIdentity(identity, { isFirstLogin: isSigningIn });
  if (!run.mayGoOn()) return STOP;
  // Not awaited, and left out for a plain start or refresh, where neither a sign-in nor a choice
  // of topics has just happened.
  if (isSigningIn || topicsCompleted || options.topicsSkipped) void optionalLoginWork(requestHomeEntrySync, identity);
  const email = candidate?.email;
  if (email) registerHomeEnrichmentRequester(createHomeRecommendationsRequester({ identity, email }));
}

export function checkHomeCache(run: Run): Outcome {
  if (!run.mayGoOn()) return STOP;
  noteHomeCache(run);
  homeColdPhases.mark('cache_checked');
}

function noteHomeCache(run: Run): void {
  run.hasHomeSnapshot = hasUsableHomeSnapshot(run.identity);
  run.clock.homeCacheKnown(run.hasHomeSnapshot, snapshotTime(run.identity));
}

/**
 * The working profile may give another identity than the earlier candidate did, so the identity is
 * derived again and the snapshot looked up anew for it.
 */
export async function prepareHomeForProfile(run: Run): Promise<void> {
  run.identity = getHomeIdentity({ isAuthenticated: true, profile: workingProfile(run) });
  if (run.identity) await ensureHomeIdentity(run.identity, { isFirstLogin: run.isSigningIn });
  noteHomeCache(run);
}

/**
 * Once the generation is stored, `mayGoOn` also compares it for a run with an identity: bound at
 * 4, such a run ends when home moves on to 5. Storing it before asking makes this very check cover
 * home too.
 */
export function bindToHome(run: Run): Outcome {
  run.homeGeneration = getHomePreparationState().generation;
  return run.mayGoOn() ? undefined : STOP;
}

/**
 * Starts the time limit before the steps in between, so their duration is taken off the wait. Set
 * at 1,000, the deadline is 6,000; a wait that begins at 4,200 gets 1,800 ms, and one that begins
 * at 7,000 gets 0 instead of a negative number.
 */
export function setHomeDeadline(run: Run): void {
  run.homeDeadline = now() + SIGN_IN_HOME_MS;
}

/**
 * Needs `bindToHome` first, since the generation is undefined until then.
 */
export function forgetOtherAccounts({ identity, homeGeneration }: Run): void {
  if (identity) void optionalLoginWork(confirmHomeAccount, identity, homeGeneration);
}

/**
 * Whoever returns to a talk doesn't wait for home. A sign-in waits for the generic home within its
 * deadline; an app start waits for the personalized one, but only without a usable snapshot.
 */
export async function waitForHome(run: Run): Promise<Outcome> {
  const { identity, isSigningIn, options } = run;
  if (identity && !isFromTalk()) {
    if (isSigningIn) await optionalLoginWork(waitForGenericHome, identity, Math.max(0, run.homeDeadline - now()));
    else if (options.isAppLoading && !run.hasHomeSnapshot) {
      await optionalLoginWork(waitForPersonalizedHome, identity, START_UP_HOME_MS);
    }
  }
  return run.mayGoOn() ? undefined : STOP;
}

export function reportPreparation({ identity, clock }: Run): void {
  if (isFromTalk()) clock.returnedToTalk();
  else clock.homePrepared(snapshotTime(identity));
}
