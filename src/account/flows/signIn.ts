/**
 * Signing in: a credential becomes a session, the session is stored, and the signed-in data fetch takes the user inside.
 * Nothing here fails towards a screen; the store's `loginError` tells what went wrong.
 */
import { logInWithCredentials, lookUp } from '@/account/auth/client';
import { CredentialsError } from '@/account/auth/errors';
import { useUserStore } from '@/account/stores/user';
import type { CredentialsSignIn, SignInPayload } from '@/account/stores/userFlows';
import { Analytics } from '@/analytics/Analytics';
import { homeEntryTiming } from '@/analytics/timing/homeEntryTiming';
import { endLoginToHome, markLoginToHome, startLoginToHome } from '@/analytics/timing/loginToHome';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { NavigationService } from '@/core/navigation/NavigationService';
import { toError } from '@/core/toError';
import { isSuperseded, nextGeneration, optionalLoginWork } from './helpers';
import { claimLoginOverlay } from './loginOverlay';
import { withTalkIds } from './profile';
import { describeFailure, reportLoginFailure } from './reportLoginFailure';
import { doAppleSignin, doGoogleSignin } from './social';

const FLOWS = { email: doEmailSignIn, google: doGoogleSignin, apple: doAppleSignin } as const;

const isMethod = (method: string): method is keyof typeof FLOWS => Object.hasOwn(FLOWS, method);

export async function doSignIn({ method, payload }: { readonly method: string; readonly payload: SignInPayload }) {
  const generation = nextGeneration('doSignIn');
  if (isMethod(method)) startLoginToHome(method, 'sign_in');
  useUserStore.getState().clearLoginError();
  void Analytics.logSignInStartEvent({ auth_context: `vyk.app@${APP_VERSION}`, sign_in_method: method });
  if (isMethod(method)) await FLOWS[method](payload, generation);
}

export async function doEmailSignIn(payload: SignInPayload, generation?: number): Promise<void> {
  const { email = '', password = '', navigateBackAfterSignIn, timingAttemptId } = payload;
  const isStale = () => generation !== undefined && isSuperseded('doSignIn', generation);
  const overlay = claimLoginOverlay();
  overlay.show();
  try {
    const response = { ...(await logInWithCredentials(email, password)) };
    if (isStale()) return overlay.hide();
    await useUserStore
      .getState()
      .signInWithCredentials(response, 'email_sign_in', '', navigateBackAfterSignIn, timingAttemptId);
  } catch (error) {
    overlay.hide();
    if (isStale()) return;
    if (timingAttemptId !== undefined) homeEntryTiming.fail('error', timingAttemptId);
    useUserStore.getState().setLoginError('email_sign_in');
    endLoginToHome('auth_failed', 'email_sign_in');
    // A wrong address or password is the user's matter: the screen tells them, and nobody else hears of it.
    if (!(error instanceof CredentialsError)) reportLoginFailure(error);
  }
}

/** Stores the session of an answer and starts the data fetch, which from here on owns the loading overlay. */
export async function signInWithCredentials(request: CredentialsSignIn): Promise<void> {
  const { response, signInSource, socialNetwork, navigateBackAfterSignIn, timingAttemptId } = request;
  const overlay = claimLoginOverlay();
  const giveUp = (reason: string) => {
    overlay.hide();
    if (timingAttemptId !== undefined) homeEntryTiming.fail('error', timingAttemptId);
    endLoginToHome('error', reason);
  };
  try {
    const { token, cookie, ...account } = response;
    void Analytics.logEvent(`onboarding_signin_${socialNetwork || 'email'}`);
    // Half a session would leave someone who counts as signed in and can load nothing.
    if (!token || !cookie) {
      giveUp('missing_session');
      useUserStore.getState().setLoginError(socialNetwork || signInSource);
      return;
    }
    const fetchedProfile = withTalkIds(account);
    useUserStore.getState().setTokens(token, cookie);
    markLoginToHome('auth_succeeded');
    if (timingAttemptId !== undefined) homeEntryTiming.markAuthComplete(timingAttemptId);
    void optionalLoginWork(useUserStore.getState().fetchDataAuthenticated, {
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

/** Opens the screen that fits the stored address: the one for an account's password, or the one for a new account. */
export async function lookupEmail(): Promise<void> {
  const generation = nextGeneration('lookupEmail');
  const { email } = useUserStore.getState();
  const page = NavigationService.getCurrentRoute()?.key;
  const isStale = () =>
    isSuperseded('lookupEmail', generation) ||
    useUserStore.getState().email !== email ||
    NavigationService.getCurrentRoute()?.key !== page;
  try {
    const account = await lookUp(email ?? '');
    if (isStale()) return;
    useUserStore.getState().clearLoginError();
    useUserStore.getState().setLookup(account);
    NavigationService.navigate(account.hasAccount ? 'SignInScreen' : 'SignUpScreen');
  } catch (error) {
    const reported = toError(error);
    ErrorTracker.logError(reported, {
      context: { error: { message: reported.message, ...describeFailure(error) }, method: 'lookupEmail' },
    });
  }
}
