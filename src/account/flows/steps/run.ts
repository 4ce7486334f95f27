/** What the steps of a data fetch share. */

import { type PendingEngagement, usePendingEngagementStore } from '@/account/engagement/pendingEngagement';
import { useUserStore } from '@/account/stores/user';
import type { FetchDataOptions } from '@/account/stores/userFlows';
import type { UserProfile } from '@/core/userTypes';
import { getHomePreparationState, isHomeIdentityCurrent } from '@/homeContent/homePreparation';
import type { RecordedActivity } from '../recordActivity';
import type { SignInClock } from '../signInClock';

/** One run, as its steps see it and leave it to the next. */
export interface Run {
  readonly options: FetchDataOptions;
  readonly clock: SignInClock;
  readonly isSigningIn: boolean;
  /** Ends with the user inside the app; other runs only refresh what is there. */
  readonly isEntering: boolean;
  readonly topicsCompleted: boolean;
  /** Goes on where the choice of topics interrupted an earlier run. */
  readonly areTopicsJustConfirmed: boolean;
  readonly isSignInToReport: boolean;
  /** On the loading overlay; only runs that enter have one. Who holds the overlay navigates, and hides it. */
  readonly claim: number | undefined;
  /**
   * To be asked after each wait, in any step: no newer run has superseded this one, the session is the one that it began
   * with, and home is still prepared for its account. What the run hasn't read or bound yet counts as current.
   */
  mayGoOn(): boolean;
  /** Only for the end of a run: one that home has changed under still takes its overlay away. */
  isNewest(): boolean;
  /** Of a sign-in: what the user does, or had left to upload, is not yet in the lists that the service has answered. */
  readonly stopRecording: (() => RecordedActivity) | undefined;
  /** What the store held at the start. */
  storedProfile: UserProfile | null;
  /** undefined before `readSession`. */
  accessToken: string | null | undefined;
  /** The profile to work with, once there is one. */
  profile: UserProfile | undefined;
  identity: string | null;
  hasHomeSnapshot: boolean;
  /** Only after a sign-in that was cut short: ends when it is known which topics the account has. */
  topicsRead?: Promise<void>;
  /** undefined before `bindToHome`. */
  homeGeneration: number | undefined;
  homeDeadline: number;
}

export const STOP = Symbol('stop');
export type Outcome = typeof STOP | undefined;
/** Answers `STOP`, at once or later, when the run ends with it. */
export type Step = (run: Run) => unknown;

export const hasFields = (profile: UserProfile | null | undefined): profile is UserProfile =>
  Boolean(profile && Object.keys(profile).length > 0);

/** What a run answers to `mayGoOn`. */
export function isRunCurrent({ isNewest, accessToken, identity, homeGeneration }: Run): boolean {
  if (!isNewest()) return false;
  if (accessToken !== undefined && useUserStore.getState().accessToken !== accessToken) return false;
  if (identity === null || homeGeneration === undefined) return true;
  return isHomeIdentityCurrent(identity) && getHomePreparationState().generation === homeGeneration;
}

export const workingProfile = ({ profile, storedProfile }: Run): UserProfile =>
  (hasFields(profile) ? profile : storedProfile) ?? {};

export const failedFlow = ({ socialNetwork, signInSource }: FetchDataOptions) => socialNetwork || signInSource;

export const snapshotTime = (identity: string | null): number | undefined =>
  identity !== null && isHomeIdentityCurrent(identity) ? getHomePreparationState().snapshot?.appliedAt : undefined;

export const pendingEngagement = (): PendingEngagement | null => usePendingEngagementStore.getState().pending;
export const isFromTalk = (): boolean => pendingEngagement()?.origin === 'talkScreen';
