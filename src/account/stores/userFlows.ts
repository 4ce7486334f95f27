import type { GenerationToken } from '@/core/stores/generationToken';
import type { UserProfile } from '@/core/userTypes';

/** What a successful sign-in answers: the session and the account's record. */
export interface SignInResponse extends Readonly<Record<string, unknown>> {
  readonly token?: string;
  readonly cookie?: string | null;
}

export interface SignInPayload {
  readonly email?: string;
  readonly password?: string;
  readonly navigateBackAfterSignIn?: unknown;
  readonly timingAttemptId?: number;
}

export interface SignUpPayload extends SignInPayload {
  readonly firstName?: string;
  readonly lastName?: string;
}

export interface CompleteSocialSignUpPayload {
  readonly firstName: string;
  readonly lastName: string;
  readonly socialNetwork?: string;
  readonly navigateBackAfterSignIn?: unknown;
}

export interface CredentialsSignIn {
  readonly response: SignInResponse;
  /** "email_sign_in", "email_sign_up", "social" or "social_sign_up". */
  readonly signInSource: string;
  /** "google", "apple" or the empty text. */
  readonly socialNetwork: string;
  readonly navigateBackAfterSignIn?: unknown;
  readonly timingAttemptId?: number;
}

export interface FetchDataOptions {
  readonly isAppLoading?: boolean;
  readonly gatheringOwner?: number;
  readonly isSigningIn?: boolean;
  readonly fetchedProfile?: UserProfile;
  readonly signInSource?: string;
  readonly socialNetwork?: string;
  readonly navigateBackAfterSignIn?: unknown;
  readonly isConfirmingTopics?: boolean;
  readonly topicsCompleted?: boolean;
  readonly topicsSkipped?: boolean;
  readonly timingAttemptId?: number;
  readonly isRefresh?: boolean;
  readonly isForegroundRefresh?: boolean;
}

export interface SignOutOptions {
  /** The account was just deleted: the welcome screen asks why. */
  readonly showSurvey?: boolean;
  /** The app started signed in, but no profile could be had. */
  readonly isStartupRecovery?: boolean;
  readonly purgeHomeCache?: boolean;
}

/** The work behind the user store's actions. It reads the store itself, so the store gets it when the app loads. */
export interface UserFlows {
  doSignIn(request: { readonly method: string; readonly payload: SignInPayload }): Promise<void>;
  doSignUp(request: { readonly method: string; readonly payload: SignUpPayload }): Promise<void>;
  doCompleteSocialSignUp(request: { readonly payload: CompleteSocialSignUpPayload }): Promise<void>;
  signInWithCredentials(request: CredentialsSignIn): Promise<void>;
  /** Stops acting once the token is no longer current; start-up gives one, other callers may leave it to the flow. */
  fetchDataAuthenticated(options: FetchDataOptions, token?: GenerationToken): Promise<void>;
  fetchDataUnauthenticated(options: { readonly goingInside?: boolean }): Promise<void>;
  signOut(options: SignOutOptions): Promise<void>;
  deleteMyAccount(): Promise<void>;
  /** Refreshes the people properties that analytics keeps. */
  syncAnalyticsProfile(): Promise<void>;
  /** Ends the running measurement of sign-in to home, if any. */
  endLoginToHome(outcome: string): void;
  clearMediaPlayerAfterDelay(): Promise<void>;
  /** For a sign-in that somebody turned away from. */
  forgetSession(): void;
  /** Ends the talk or the podcast that plays, if any. */
  closePlayers(): void;
}

const nothing = async () => {};

// Until the app fills them, and in tests, the flows do nothing.
let flows: UserFlows = {
  doSignIn: nothing,
  doSignUp: nothing,
  doCompleteSocialSignUp: nothing,
  signInWithCredentials: nothing,
  fetchDataAuthenticated: nothing,
  fetchDataUnauthenticated: nothing,
  signOut: nothing,
  deleteMyAccount: nothing,
  syncAnalyticsProfile: nothing,
  endLoginToHome: () => {},
  clearMediaPlayerAfterDelay: nothing,
  forgetSession: () => {},
  closePlayers: () => {},
};

/** Fills some or all of the slots; the others stay as they are. */
export function setUserFlows(filled: Partial<UserFlows>): void {
  flows = { ...flows, ...filled };
}

export function userFlows(): UserFlows {
  return flows;
}
