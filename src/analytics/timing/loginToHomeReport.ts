/*
 * Turns an ended attempt into what is sent: a flat event for every outcome, and a span with
 * children only for some. Both functions merely read the attempt and the ending given to them, and
 * keep no state. Durations come from pairs of phase marks, so a phase that was skipped leaves its
 * durations undefined instead of wrong. The event covers the whole attempt from its start, whereas
 * the span begins at auth_succeeded.
 */
import type { SpanRecord } from '@/core/errorTracker/ErrorTracker';
import { LOGIN_PHASES, type LoginAttempt, type LoginOutcome, type LoginPhase } from './loginAttempt';

const TRACKER_VERSION = '1';
const SPAN = 'LoginToHome';
/**
 * Other outcomes, such as superseded or cancelled, give an event but no span, even after
 * auth_succeeded.
 */
const OUTCOMES_WITH_SPAN: readonly LoginOutcome[] = ['success', 'error', 'timeout', 'abandoned_background'];
const PHASES_ON_SPAN = ['profile_updated', 'nav_home', 'activity_synced', 'home_loading_complete'] as const;

interface Ending {
  readonly outcome: LoginOutcome;
  readonly reason: string | undefined;
  /**
   * Not necessarily the moment of reporting: for abandoned_background it is when the absence
   * began.
   */
  readonly endTime: number;
  readonly networkTypeAtEnd: string;
}

/** Absent unless both moments are known. */
const stretch = (from: number | undefined, to: number | undefined): number | undefined =>
  from === undefined || to === undefined ? undefined : Math.max(0, to - from);

export function loginToHomeEvent(
  { id, method, flow, startedAt, marks, extra, context, backgroundMs }: LoginAttempt,
  { outcome, reason, endTime, networkTypeAtEnd }: Ending,
): Readonly<Record<string, unknown>> {
  // With auth_succeeded at 1_002_500 and nav_home at 1_002_700, load_account_ms is 200. Without
  // either mark it is undefined, which differs from a real 0.
  const between = (from: LoginPhase, to: LoginPhase) => stretch(marks[from], marks[to]);
  // Decides which total is filled: duration_ms up to home_visible for a success, elapsed_ms up to
  // endTime for anything else, never both.
  const isSuccess = outcome === 'success';
  // In the other cases the tracker sets credentials_ready at the start itself, so the difference
  // would be a meaningless 0.
  const hasProviderSheet = method !== 'email' && flow !== 'social_name_completion';
  // The place of extra matters: its keys replace those of the same name above it, but cannot
  // replace the totals and durations below it. The phase reached follows the order of LOGIN_PHASES
  // and not the clock, so nav_home counts as reached even where profile_updated was never marked.
  return {
    outcome,
    reason,
    attempt_id: id,
    tracker_version: TRACKER_VERSION,
    auth_method: method,
    auth_flow: flow,
    launch_context: context.launchContext,
    ms_since_app_start: context.msSinceAppStart,
    entry_route: context.entryRoute,
    onboarding_variant: context.onboardingVariant,
    network_type: context.networkType,
    network_type_at_end: networkTypeAtEnd,
    cellular_generation: context.cellularGeneration,
    is_connected: context.isConnected,
    reached_phase: LOGIN_PHASES.findLast((phase) => marks[phase] !== undefined) ?? 'started',
    was_backgrounded: backgroundMs > 0,
    background_ms: backgroundMs,
    ...extra,
    elapsed_ms: isSuccess ? undefined : endTime - startedAt,
    duration_ms: isSuccess ? stretch(startedAt, marks.home_visible) : undefined,
    post_auth_ms: isSuccess ? between('auth_succeeded', 'home_visible') : undefined,
    native_sheet_ms: hasProviderSheet ? stretch(startedAt, marks.credentials_ready) : undefined,
    auth_ms: between('credentials_ready', 'auth_succeeded'),
    update_profile_ms: between('auth_succeeded', 'profile_updated'),
    load_account_ms: between('auth_succeeded', 'nav_home'),
    sync_activity_ms: between('nav_home', 'activity_synced'),
    finish_sign_in_ms: between('nav_home', 'home_loading_complete'),
    render_home_ms: between('home_loading_complete', 'home_visible'),
  };
}

/** What the app did after the user was signed in; nothing when that was never reached or the user chose another way. */
export function loginToHomeSpan(
  { id, method, flow, marks, context, backgroundMs }: LoginAttempt,
  outcome: LoginOutcome,
  endTime: number,
): SpanRecord | undefined {
  const startTime = marks.auth_succeeded;
  if (startTime === undefined || !OUTCOMES_WITH_SPAN.includes(outcome)) return undefined;
  const isSuccess = outcome === 'success';
  // Gives a list of one or none, so that spreading it below leaves out a child with a missing end.
  const child = (name: string, from: LoginPhase, to: LoginPhase) => {
    const [start, end] = [marks[from], marks[to]];
    return start === undefined || end === undefined
      ? []
      : [{ name: `${SPAN}:${name}`, startTime: start, endTime: end }];
  };
  return {
    name: SPAN,
    startTime,
    endTime: isSuccess ? (marks.home_visible ?? endTime) : endTime,
    status: isSuccess ? 'ok' : 'error',
    statusMessage: isSuccess ? undefined : outcome,
    attributes: {
      outcome,
      attempt_id: id,
      tracker_version: TRACKER_VERSION,
      auth_method: method,
      auth_flow: flow,
      launch_context: context.launchContext,
      network_type: context.networkType,
      onboarding_variant: context.onboardingVariant,
      was_backgrounded: String(backgroundMs > 0),
    },
    events: PHASES_ON_SPAN.flatMap((name) => {
      const time = marks[name];
      return time === undefined ? [] : [{ name, time }];
    }),
    children: [
      ...child('loadAccount', 'auth_succeeded', 'nav_home'),
      ...child('finishSignIn', 'nav_home', 'home_loading_complete'),
      ...child('renderHome', 'home_loading_complete', 'home_visible'),
    ],
  };
}
