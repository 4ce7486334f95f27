/** New accounts, and the names that an account made through Google or Apple may lack. */
import { logInWithCredentials, signUpWithCredentials, updateAccount } from '@/account/auth/client';
import { CredentialsError, ValidationError } from '@/account/auth/errors';
import { useUserStore } from '@/account/stores/user';
import type { CompleteSocialSignUpPayload, SignUpPayload } from '@/account/stores/userFlows';
import { Analytics } from '@/analytics/Analytics';
import { homeEntryTiming } from '@/analytics/timing/homeEntryTiming';
import { clearCookies } from '@/data/services/helpDesk';
import { fetchDataAuthenticated } from './fetchData';
import { isSuperseded, nextGeneration, optionalLoginWork } from './helpers';
import { claimLoginOverlay } from './loginOverlay';
import { getProfile } from './profile';
import { reportLoginFailure } from './reportLoginFailure';
import { signInClock, startSignInClock } from './signInClock';
import { signInWithCredentials } from './startSession';

/**
 * Takes a new generation before anything else, so an earlier sign-up that is still waiting for an
 * answer finds itself superseded. The event is logged for whatever method was chosen, but the
 * email method alone goes on to make an account here.
 */
export async function doSignUp({ method, payload }: { readonly method: string; readonly payload: SignUpPayload }) {
  const generation = nextGeneration('doSignUp');
  useUserStore.getState().clearLoginError();
  const { email, firstName = '', lastName = '' } = payload;
  void Analytics.logSignUpDetailsSubmitEvent({
    auth_context: `vyk.app@${APP_VERSION}`,
    sign_up_method: method,
    $email: email,
    $name: `${firstName} ${lastName}`.trim(),
  });
  if (method !== 'email') return;
  startSignInClock('email', 'sign_up');
  await doEmailSignUp(payload, generation);
}

/**
 * An earlier try may have made the account, but lost the answer or failed at the sign-in. Whether it was the same person
 * who took the address, the password tells.
 */
function passOverTakenAddress(error: unknown): void {
  // Returning normally turns the failed sign-up into a success for the caller, which then tries
  // the login. With the right password that gives a session; with a wrong one the login throws.
  // Any other error, such as a rejected password without a message for the email, goes on to the
  // caller's catch.
  if (!(error instanceof ValidationError && error.messages.email)) throw error;
}

/**
 * Makes the account, logs in with the same email and password, and hands that session to
 * signInWithCredentials. Without a `generation` the run can't become stale.
 */
export async function doEmailSignUp(payload: SignUpPayload, generation?: number): Promise<void> {
  const { email = '', password = '', firstName, lastName, navigateBackAfterSignIn } = payload;
  const isStale = () => generation !== undefined && isSuperseded('doSignUp', generation);
  const overlay = claimLoginOverlay();
  overlay.show();
  try {
    await signUpWithCredentials({ email, password, firstName, lastName }).catch(passOverTakenAddress);
    const response = { ...(await logInWithCredentials(email, password)) };
    // A newer sign-up may have begun during the two requests. The session is dropped here, before
    // it could replace what the newer run sets up.
    if (isStale()) return overlay.hide();
    await signInWithCredentials({
      response,
      signInSource: 'email_sign_up',
      socialNetwork: '',
      navigateBackAfterSignIn,
    });
  } catch (error) {
    // Hidden before the stale check, so that this run's claim on the overlay ends either way. A
    // stale run stops after that, since its error would otherwise appear on the newer attempt.
    overlay.hide();
    if (isStale()) return;
    // Refused credentials are an expected answer, for instance when the address is taken and the
    // password isn't the one of that account. The user sees the error, but it isn't reported.
    if (!(error instanceof CredentialsError)) reportLoginFailure(error);
    useUserStore.getState().setLoginError('email_sign_up');
    signInClock().ended('auth_failed', 'email_sign_up');
    void clearCookies();
  }
}

interface CompleteSocialSignUp {
  readonly payload: CompleteSocialSignUpPayload;
}

/**
 * Sends the missing names, reads the profile anew and starts the loading of the user's data.
 * takeBackSignIn raises the generation of the same key, so a user who turns back while a request
 * is under way stops this run, too.
 */
export async function doCompleteSocialSignUp({ payload }: CompleteSocialSignUp): Promise<void> {
  const key = 'doCompleteSocialSignUp';
  const generation = nextGeneration(key);
  const { socialNetwork = 'apple', navigateBackAfterSignIn } = payload;
  const firstName = (payload.firstName ?? '').trim();
  const lastName = (payload.lastName ?? '').trim();
  // Whatever isn't 'google' is timed as Apple, which is also the default when the payload names no
  // network.
  startSignInClock(socialNetwork === 'google' ? 'google' : 'apple', 'social_name_completion');
  const overlay = claimLoginOverlay();
  const timingAttemptId = homeEntryTiming.resumeAfterOnboarding();
  const clock = signInClock(timingAttemptId);
  try {
    const { clearLoginError, accessToken, cookie } = useUserStore.getState();
    clearLoginError();
    overlay.show();
    await updateAccount({ firstName, lastName }, cookie ?? undefined);
    if (!accessToken) throw new Error('Missing access token while completing social sign up');
    const profile = await getProfile(accessToken);
    // Comes before the check for a missing profile, so that a superseded run ends quietly and sets
    // no login error.
    if (isSuperseded(key, generation)) return overlay.hide();
    if (!profile) throw new Error('Missing profile while completing social sign up');
    clock.reached('auth_succeeded');
    // Not awaited: this function ends while the data is still being fetched. The names just sent
    // are laid over the fetched profile, so they count even if the answer still has the old ones.
    void optionalLoginWork(fetchDataAuthenticated, {
      isSigningIn: true,
      fetchedProfile: { ...profile, first_name: firstName, last_name: lastName },
      signInSource: 'social_sign_up',
      socialNetwork,
      navigateBackAfterSignIn,
      timingAttemptId,
    });
  } catch (error) {
    overlay.hide();
    if (isSuperseded(key, generation)) return;
    reportLoginFailure(error);
    useUserStore.getState().setLoginError('social_name_update');
    clock.paused('auth_failed', 'social_name_update');
  }
}
