import { usePodcastInfoStore } from '@/account/stores/progress';
import { isUserHidden, ownerAtStart, useUserStore } from '@/account/stores/user';
import type { CredentialsSignIn } from '@/account/stores/userFlows';
import { Analytics } from '@/analytics/Analytics';
import { accountIdsOf } from '@/core/accountIds';
import { createTurns } from '@/core/turns';
import type { UserProfile } from '@/core/userTypes';
import { getHomeIdentity } from '@/homeContent/identity';
import { rememberBeforeSignIn } from './beforeSignIn';
import { fetchDataAuthenticated } from './fetchData';
import { optionalLoginWork } from './helpers';
import { claimLoginOverlay } from './loginOverlay';
import { withTalkIds } from './profile';
import { signInClock } from './signInClock';
import { forgetHomeOf, letPlayersClose } from './signOut';

const turns = createTurns();

/** Whose data is on this phone, also while the device can't tell whether to show it. */
const presentOwner = (): string | null => (isUserHidden() ? (ownerAtStart() ?? null) : useUserStore.getState().owner);

const isSomebodyElse = (profile: UserProfile): boolean => {
  const owner = presentOwner();
  return owner !== null && !accountIdsOf(profile).includes(owner);
};

/** What is on this phone stays with whom it belongs to. */
function receiveUser(profile: UserProfile): void {
  const before = useUserStore.getState();
  const isAnother = isSomebodyElse(profile);
  const isGuest = presentOwner() === null;
  rememberBeforeSignIn();
  // Before the account's own comes back, which still has to be told.
  if (isGuest) usePodcastInfoStore.getState().joinAccount();
  before.receiveAccount(profile);
  if (isAnother) forgetHomeOf(getHomeIdentity(before));
}

/**
 * Where all ways to sign in meet: stores the session of an answer and starts the data fetch, which from here on owns the
 * loading overlay.
 */
export async function signInWithCredentials(request: CredentialsSignIn): Promise<void> {
  const { response, signInSource, socialNetwork, navigateBackAfterSignIn, timingAttemptId } = request;
  const user = useUserStore.getState();
  const isCurrent = turns.take();
  const clock = signInClock(timingAttemptId);
  const overlay = claimLoginOverlay();
  const giveUp = (reason: string) => {
    overlay.hide();
    clock.failed('error', 'error', reason);
  };
  user.setLoginError(null);
  try {
    const { token, cookie, ...account } = response;
    void Analytics.logEvent(`onboarding_signin_${socialNetwork || 'email'}`);
    // Half a session would leave someone who counts as signed in and can load nothing.
    if (!token || !cookie) {
      giveUp('missing_session');
      user.setLoginError(socialNetwork || signInSource);
      return;
    }
    const fetchedProfile = withTalkIds(account);
    if (isSomebodyElse(fetchedProfile)) await letPlayersClose();
    if (!isCurrent()) return overlay.hide();
    // In one turn: neither a session nor what belongs to somebody is ever seen with the other one's.
    receiveUser(fetchedProfile);
    user.setTokens(token, cookie);
    clock.sessionStored();
    void optionalLoginWork(fetchDataAuthenticated, {
      isSigningIn: true,
      fetchedProfile,
      signInSource,
      socialNetwork,
      navigateBackAfterSignIn,
      timingAttemptId,
    });
  } catch (error) {
    giveUp('exception');
    throw error;
  }
}
