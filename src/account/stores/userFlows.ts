import { createSlot } from '@/core/slot';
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

/** The work behind the user store's actions, which itself reads the store: `account/actions.ts` joins the two. */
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
  /** For a sign-in that somebody turned away from. */
  forgetSession(): void;
}

export const { calls: userFlows, fill: setUserFlows } = createSlot<UserFlows>('account/actions.ts');

/** What the account needs of the players, which stand in a room above. */
export interface PlayersOfAccount {
  clearMediaPlayerAfterDelay(): Promise<void>;
  /** Ends the talk or the podcast that plays, if any. */
  closePlayers(): void;
}

export const { calls: players, fill: setPlayers } = createSlot<PlayersOfAccount>('app/connections.ts');
