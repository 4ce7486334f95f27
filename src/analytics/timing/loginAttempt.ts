/*
 * Holds the vocabulary and the record of one login attempt: what was true at its start stays
 * fixed, while phase times, extra properties and background time are filled in as it proceeds,
 * until the record is turned into an event and perhaps a span.
 */
import type { AuthMethod } from './homeEntryTiming';

export type LoginFlow = 'sign_in' | 'sign_up' | 'social_name_completion';

/**
 * The order counts: the report names the last marked entry of this list as the phase reached, so a
 * new phase belongs at its place in the sequence.
 */
export const LOGIN_PHASES = [
  'credentials_ready',
  'auth_succeeded',
  'profile_updated',
  'nav_home',
  'activity_synced',
  'home_loading_complete',
  'home_visible',
] as const;
export type LoginPhase = (typeof LOGIN_PHASES)[number];

export type LoginOutcome =
  | 'success'
  | 'error'
  | 'timeout'
  | 'abandoned_background'
  | 'superseded'
  | 'auth_failed'
  | 'cancelled'
  | 'diverted_signup_name'
  | 'diverted_topics'
  | 'returned_to_talk'
  | 'signed_out';

export type Properties = Readonly<Record<string, unknown>>;

/** What held when the attempt began. */
export interface LoginContext {
  readonly launchContext: 'in_session' | 'cold_start';
  readonly msSinceAppStart: number | undefined;
  readonly entryRoute: string;
  readonly onboardingVariant: string;
  readonly networkType: string;
  readonly cellularGeneration: string | undefined;
  readonly isConnected: 'true' | 'false' | 'unknown';
}

/** All times are milliseconds since the epoch. */
export interface LoginAttempt {
  readonly id: string;
  readonly method: AuthMethod;
  readonly flow: LoginFlow;
  readonly startedAt: number;
  readonly marks: Partial<Record<LoginPhase, number>>;
  extra: Properties;
  readonly context: LoginContext;
  /**
   * Sum of finished absences only; one still running is known by backgroundSince alone.
   */
  backgroundMs: number;
  backgroundSince: number | undefined;
}
