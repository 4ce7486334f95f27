/**
 * Signing in: a credential becomes a session, the session is stored, and the signed-in data fetch takes the user inside.
 * Nothing here fails towards a screen; the store's `loginError` tells what went wrong.
 */
import { logInWithCredentials, lookUp } from '@/account/auth/client';
import { CredentialsError } from '@/account/auth/errors';
import { useUserStore } from '@/account/stores/user';
import type { SignInPayload } from '@/account/stores/userFlows';
import { Analytics } from '@/analytics/Analytics';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { NavigationService } from '@/core/navigation/NavigationService';
import { toError } from '@/core/toError';
import { isSuperseded, nextGeneration } from './helpers';
import { claimLoginOverlay } from './loginOverlay';
import { describeFailure, reportLoginFailure } from './reportLoginFailure';
import { signInClock, startSignInClock } from './signInClock';
import { doAppleSignin, doGoogleSignin } from './social';
import { signInWithCredentials } from './startSession';

const FLOWS = { email: doEmailSignIn, google: doGoogleSignin, apple: doAppleSignin } as const;

const isMethod = (method: string): method is keyof typeof FLOWS => Object.hasOwn(FLOWS, method);

export async function doSignIn({ method, payload }: { readonly method: string; readonly payload: SignInPayload }) {
  const generation = nextGeneration('doSignIn');
  if (isMethod(method)) startSignInClock(method, 'sign_in');
  useUserStore.getState().clearLoginError();
  void Analytics.logSignInStartEvent({ auth_context: `vyk.app@${APP_VERSION}`, sign_in_method: method });
  if (isMethod(method)) await FLOWS[method](payload, generation);
}

export async function doEmailSignIn(payload: SignInPayload, generation?: number): Promise<void> {
  const { email = '', password = '', navigateBackAfterSignIn, timingAttemptId } = payload;
  const isStale = () => generation !== undefined && isSuperseded('doSignIn', generation);
  const clock = signInClock(timingAttemptId);
  const overlay = claimLoginOverlay();
  overlay.show();
  try {
    const response = { ...(await logInWithCredentials(email, password)) };
    if (isStale()) return overlay.hide();
    await signInWithCredentials({
      response,
      signInSource: 'email_sign_in',
      socialNetwork: '',
      navigateBackAfterSignIn,
      timingAttemptId,
    });
  } catch (error) {
    overlay.hide();
    if (isStale()) return;
    useUserStore.getState().setLoginError('email_sign_in');
    clock.failed('error', 'auth_failed', 'email_sign_in');
    // A wrong address or password is the user's matter: the screen tells them, and nobody else hears of it.
    if (!(error instanceof CredentialsError)) reportLoginFailure(error);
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
