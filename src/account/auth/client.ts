/**
 * Accounts as the maker's auth service keeps them. Each operation asks once and rejects with one of `errors`, or with a
 * `TransportError` when no answer came. What it is set up with stands in `config.ts`.
 */
import { getConfig, getFunConfig } from './config';
import { checkEnvironment, clearHint, getHint } from './environment';
import { NoSessionError, NoSignupError } from './errors';
import {
  type AccountDetails,
  type AuthorizeResult,
  getAccount,
  getLookup,
  getNewUsersAuthenticityToken,
  type LookupResult,
  type SignUpDetails,
  sendAccountUpdate,
  sendCredentials,
  sendCredentialsDevices,
  sendPasswordResetRequestCreation,
  sendSessionDestroy,
  sendSignUp,
  sendToken,
  sendVerificationRequestCreation,
  sessionInitCallbacks,
} from './requests';

export { setConfig } from './config';
export { errorDetails, errors, errorTypes } from './errors';
export type { AccountDetails, AuthorizeResult, LookupResult } from './requests';

export async function canLogIn(): Promise<true> {
  if (!getConfig('useDevicesCredentials')) await checkEnvironment();
  return true;
}

export async function canSignUp(): Promise<true> {
  await canLogIn();
  await getNewUsersAuthenticityToken().catch(() => {
    throw new NoSignupError('API-based signups are currently disabled by the VYK Auth service.');
  });
  return true;
}

/** Whether an account exists for the address, and whether it has a password. */
export async function lookUp(email: string): Promise<LookupResult> {
  await canLogIn();
  return getLookup(email);
}

export async function logInWithCredentials(
  email: string,
  password: string,
  rememberMe = true,
): Promise<AuthorizeResult | AccountDetails> {
  await canLogIn();
  if (getConfig('useDevicesCredentials')) {
    const session = await sendCredentialsDevices(email, password);
    await sessionInitCallbacks();
    return session;
  }
  await logOut();
  const account = await sendCredentials(email, password, rememberMe);
  await sessionInitCallbacks();
  return account;
}

/** `tokenField` is "google_token" or "apple_token". */
export function loginWithSocial(
  tokenField: string,
  token: string,
  extras: Readonly<Record<string, unknown>> = {},
): Promise<AuthorizeResult> {
  return sendToken(tokenField, token, extras);
}

export async function signUpWithCredentials(details: SignUpDetails): Promise<AccountDetails> {
  await canLogIn();
  const account = await sendSignUp({ ...details, returnTo: details.returnTo ?? getFunConfig('emailReturnUrl') });
  await sessionInitCallbacks();
  return account;
}

/** Asks for an e-mail that leads to a new password. */
export async function createPasswordResetRequest(email: string): Promise<true> {
  await canLogIn();
  return sendPasswordResetRequestCreation(email);
}

/** Asks for an e-mail that confirms the address. */
export const createVerificationRequest = sendVerificationRequestCreation;
export const updateAccount = sendAccountUpdate;

/** The account of a web session that is still open. */
export async function checkSession(): Promise<AccountDetails> {
  if (!getHint()) throw new NoSessionError('No authentication session exists.');
  try {
    const account = await getAccount();
    await sessionInitCallbacks();
    return account;
  } catch (error) {
    if (error instanceof NoSessionError) clearHint();
    throw error;
  }
}

export async function logOut(): Promise<true> {
  await canLogIn();
  const isSignedIn = await getAccount().then(
    () => true,
    () => false,
  );
  return isSignedIn ? sendSessionDestroy() : true;
}
