import { useUserStore } from '@/account/stores/user';
import type { CredentialsSignIn } from '@/account/stores/userFlows';
import { Analytics } from '@/analytics/Analytics';
import { fetchDataAuthenticated } from './fetchData';
import { optionalLoginWork } from './helpers';
import { claimLoginOverlay } from './loginOverlay';
import { withTalkIds } from './profile';
import { signInClock } from './signInClock';

/**
 * Where all ways to sign in meet: stores the session of an answer and starts the data fetch, which from here on owns the
 * loading overlay.
 */
export async function signInWithCredentials(request: CredentialsSignIn): Promise<void> {
  const { response, signInSource, socialNetwork, navigateBackAfterSignIn, timingAttemptId } = request;
  const user = useUserStore.getState();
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
