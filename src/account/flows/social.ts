/** Signing in with what the sheets of Google and Apple give. */
import { type AuthorizeResult, loginWithSocial } from '@/account/auth/client';
import { useUserStore } from '@/account/stores/user';
import type { SignInPayload } from '@/account/stores/userFlows';
import { Analytics } from '@/analytics/Analytics';
import { beginStartupExternalFlow } from '@/analytics/timing/startupHomeTracker';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { devicesApi } from '@/data/services/devicesApi';
import { appleSignIn } from '@/platform/appleSignIn';
import { googleSignIn } from '@/platform/googleSignIn';
import type { GoogleSignInResult, GoogleTokens } from '@/platform/googleSignIn/types';
import { isSuperseded } from './helpers';
import { claimLoginOverlay } from './loginOverlay';
import { reportLoginFailure } from './reportLoginFailure';
import { type SignInClock, signInClock } from './signInClock';
import { signInWithCredentials } from './startSession';

const BREADCRUMBS = 'SOCIAL_AUTH';

/**
 * Anything can be thrown, a text or null included; those give undefined instead of a second error.
 */
const memberOf = (error: unknown, name: 'code' | 'message'): unknown =>
  typeof error === 'object' && error !== null ? (error as Readonly<Record<string, unknown>>)[name] : undefined;

/** Times the sheet of another maker, in which the user may stay as long as they like. */
export async function withNativeAuthSpan<T>(name: string, work: () => Promise<T>): Promise<T> {
  // Stands outside the `try`: if the start of the moment fails, the sheet isn't opened and there
  // is no moment to end.
  await ErrorTracker.startMoment(name);
  ErrorTracker.leaveBreadcrumb(`${name} started`, undefined, BREADCRUMBS);
  try {
    const result = await work();
    ErrorTracker.leaveBreadcrumb(`${name} succeeded`, undefined, BREADCRUMBS);
    return result;
  } catch (error) {
    const properties = { code: memberOf(error, 'code'), message: memberOf(error, 'message') };
    ErrorTracker.leaveBreadcrumb(`${name} failed`, properties, BREADCRUMBS);
    // Passed on unchanged, because signInWith reads the `code` to tell a closed sheet from a real
    // failure.
    throw error;
  } finally {
    ErrorTracker.endMoment(name);
  }
}

/** The service takes one of them, depending on how the account was made; each is tried once. */
export function buildGoogleTokenCandidates(tokens: GoogleTokens, result: GoogleSignInResult): string[] {
  // The order is the order of the tries. The Set keeps the first of equal tokens: access token
  // 'a', ID token 'i' and again 'i' in the result give ['a', 'i']. Missing and empty tokens drop
  // out, so the list may be empty.
  const candidates = [tokens.accessToken, tokens.idToken, result.data?.idToken || result.idToken];
  return [...new Set(candidates.filter((token) => typeof token === 'string' && token !== ''))] as string[];
}

/**
 * The first token that is accepted ends the loop. If all are refused, the error of the last one is
 * thrown; the prepared error would appear just for an empty list, which GOOGLE.authorize rules out
 * beforehand.
 */
async function exchangeGoogleToken(candidates: readonly string[]): Promise<AuthorizeResult> {
  let failure: unknown = new Error('Google token exchange failed');
  for (const candidate of candidates) {
    try {
      return await loginWithSocial('google_token', candidate);
    } catch (error) {
      failure = error;
    }
  }
  throw failure;
}

/** So that the sheet always lets choose the account. */
async function forgetEarlierGoogleAccount(): Promise<void> {
  googleSignIn.configure();
  if (!(await googleSignIn.hasPreviousSignIn())) return;
  // A failed sign-out is reported and the sheet opens nevertheless. A failure of hasPreviousSignIn
  // isn't caught here and ends the attempt.
  await googleSignIn.signOut().catch((error) => reportLoginFailure(error, { tag: 'GOOGLE' }));
}

async function showGoogleSheet() {
  // The sheet sends the app to the background, which is no reason to give up the measurement of its start.
  const end = beginStartupExternalFlow();
  // The `finally` is needed because a closed sheet may also come as an error, and the external
  // flow has to end then as well.
  try {
    return await googleSignIn.signIn();
  } finally {
    end();
  }
}

/**
 * What differs between Google and Apple. Overlay, clock, stale runs and error handling are the
 * same for both and belong to signInWith.
 */
interface Provider {
  readonly network: 'google' | 'apple';
  readonly tag: 'GOOGLE' | 'APPLE';
  isCancelled(code: unknown): boolean;
  /** The event that tells of any other failure. */
  failureEvent(
    code: unknown,
  ):
    | 'google_login_error'
    | 'google_login_error_already_in_progress'
    | 'google_login_error_play_services_not_available'
    | 'apple_login_error';
  /**
   * The sheet and what it takes to get a session from it. `hasCredential` is to be called once the sheet has given
   * one: the wait begins there for the user. Nothing comes back when the user closed the sheet.
   */
  authorize(clock: SignInClock, hasCredential: () => void): Promise<AuthorizeResult | 'cancelled' | undefined>;
}

const GOOGLE: Provider = {
  network: 'google',
  tag: 'GOOGLE',
  // The comparison is strict, so the second code counts as a text, not as a number.
  isCancelled: (code) => code === googleSignIn.failureCodes.cancelled || code === '-1',
  failureEvent(code) {
    const { inProgress, noPlayServices } = googleSignIn.failureCodes;
    if (code === inProgress) return 'google_login_error_already_in_progress';
    return code === noPlayServices ? 'google_login_error_play_services_not_available' : 'google_login_error';
  },
  // Forgets the earlier account, shows the sheet, collects the tokens and exchanges them. An empty
  // result gives undefined and ends the attempt without an event, whereas 'cancelled' is logged as
  // such by signInWith.
  async authorize(clock, hasCredential) {
    await forgetEarlierGoogleAccount();
    const result = await withNativeAuthSpan('SocialAuth:Google:nativeSignIn', showGoogleSheet);
    if (!result) return undefined;
    if (result.type === 'cancelled') return 'cancelled';
    clock.reached('credentials_ready');
    const candidates = buildGoogleTokenCandidates(await googleSignIn.getTokens(), result);
    // Checked before `hasCredential`, so the overlay doesn't appear when there is nothing to
    // exchange.
    if (candidates.length === 0) throw new Error('Google token exchange failed: no token candidates');
    hasCredential();
    return exchangeGoogleToken(candidates);
  },
};

const APPLE: Provider = {
  network: 'apple',
  tag: 'APPLE',
  isCancelled: (code) => code === appleSignIn.cancelledCode,
  failureEvent: () => 'apple_login_error',
  // The session has to be there before the sheet, because its `state` goes into the request to
  // Apple. Afterwards the session and the `state` from Apple's answer are sent along with the
  // token. A closed sheet isn't returned as 'cancelled' here: it is recognised in signInWith by
  // the code of the thrown error.
  async authorize(clock, hasCredential) {
    const { data } = await devicesApi.createSession();
    if (!data) throw new Error('No session for the Apple sign-in');
    const appleResponse = await withNativeAuthSpan('SocialAuth:Apple:nativeSignIn', () =>
      appleSignIn.signIn(data.state),
    );
    clock.reached('credentials_ready');
    const { identityToken, authorizationCode, state } = appleResponse;
    if (!identityToken) throw new Error('Missing identityToken');
    hasCredential();
    return loginWithSocial('apple_token', identityToken, {
      session: data.session,
      state,
      code: authorizationCode,
      client_id: BUNDLE_ID,
      appleResponse,
    });
  },
};

/**
 * Both networks run through here: the provider gets a session, and signInWithCredentials takes it
 * over. Without a `generation` the run can't become stale.
 */
async function signInWith(provider: Provider, payload: SignInPayload, generation?: number): Promise<void> {
  const { network, tag } = provider;
  const isStale = () => generation !== undefined && isSuperseded('doSignIn', generation);
  const overlay = claimLoginOverlay();
  const clock = signInClock(payload.timingAttemptId);
  const cancel = () => {
    void Analytics.logEvent(`${network}_login_cancelled`);
    clock.cancelled();
  };
  try {
    const response = await provider.authorize(clock, () => {
      // A superseded run must not lay its overlay over the newer one. Its token exchange still
      // goes on, but the response is dropped below.
      if (isStale()) return;
      clock.credentialGiven(network);
      overlay.show();
    });
    // Three ways to end without a session being used: nothing came back, the user closed the
    // sheet, or a newer run has taken over. The cancellation is logged just for a run that is
    // still current.
    if (!response || response === 'cancelled' || isStale()) {
      overlay.hide();
      if (response === 'cancelled' && !isStale()) cancel();
      return;
    }
    const { navigateBackAfterSignIn } = payload;
    const { attemptId: timingAttemptId } = clock;
    await signInWithCredentials({
      response,
      signInSource: 'social',
      socialNetwork: network,
      navigateBackAfterSignIn,
      timingAttemptId,
    });
  } catch (error) {
    overlay.hide();
    clock.failed('error');
    if (isStale()) return;
    const code = memberOf(error, 'code');
    // Closing the sheet can also arrive as an error. It is then logged as a cancellation, with no
    // login error for the user and no report.
    if (provider.isCancelled(code)) {
      cancel();
      return;
    }
    useUserStore.getState().setLoginError(network);
    clock.ended('auth_failed', network);
    void Analytics.logEvent(provider.failureEvent(code));
    reportLoginFailure(error, { tag });
  }
}

export const doGoogleSignin = (payload: SignInPayload, generation?: number) => signInWith(GOOGLE, payload, generation);
export const doAppleSignin = (payload: SignInPayload, generation?: number) => signInWith(APPLE, payload, generation);
