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
  /** Of the loading overlay; only runs that enter have one. */
  readonly owner: number | undefined;
  isCurrent(): boolean;
  /** Of a sign-in: what the user does, or had left to upload, is not yet in the lists that the service has answered. */
  readonly stopRecording: (() => RecordedActivity) | undefined;
  /** What the store held at the start. */
  storedProfile: UserProfile | null;
  accessToken: string | null;
  /** The profile to work with, once there is one. */
  profile: UserProfile | undefined;
  identity: string | null;
  hasHomeSnapshot: boolean;
  homeGeneration: number | undefined;
  homeDeadline: number;
}

export const STOP = Symbol('stop');
export type Outcome = typeof STOP | undefined;
/** Answers `STOP`, at once or later, when the run ends with it. */
export type Step = (run: Run) => unknown;

export const hasFields = (profile: UserProfile | null | undefined): profile is UserProfile =>
  Boolean(profile && Object.keys(profile).length > 0);

/** The run is not superseded, and the session is the one that it began with. */
export const isOwnSession = (run: Run): boolean =>
  run.isCurrent() && useUserStore.getState().accessToken === run.accessToken;

/** Also, home is still being prepared for this user. */
export const isAuthenticationCurrent = (run: Run): boolean =>
  run.isCurrent() &&
  (run.identity === null ||
    (isHomeIdentityCurrent(run.identity) && getHomePreparationState().generation === run.homeGeneration));

export const mayGoOn = (run: Run): boolean => isOwnSession(run) && isAuthenticationCurrent(run);

export const workingProfile = ({ profile, storedProfile }: Run): UserProfile =>
  (hasFields(profile) ? profile : storedProfile) ?? {};

export const failedFlow = ({ socialNetwork, signInSource }: FetchDataOptions) => socialNetwork || signInSource;

export const snapshotTime = (identity: string | null): number | undefined =>
  identity !== null && isHomeIdentityCurrent(identity) ? getHomePreparationState().snapshot?.appliedAt : undefined;

export const pendingEngagement = (): PendingEngagement | null => usePendingEngagementStore.getState().pending;
export const isFromTalk = (): boolean => pendingEngagement()?.origin === 'talkScreen';
