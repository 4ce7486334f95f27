/*
 * Keeps at most one login attempt, gathers its phase marks and background time, and reports it
 * when it ends. An attempt ends by a call, by the visible home, by its timer, by too long an
 * absence, or because another one starts. All these ways lead through the inner end, which
 * releases the timer and the subscription before it reports. Marks and ends without an active
 * attempt do nothing, so callers need not know whether one is running.
 */
import type { SpanRecord } from '@/core/errorTracker/ErrorTracker';
import type { AuthMethod } from './homeEntryTiming';
import type { LoginAttempt, LoginContext, LoginFlow, LoginOutcome, LoginPhase, Properties } from './loginAttempt';
import { loginToHomeEvent, loginToHomeSpan } from './loginToHomeReport';

interface Collaborators<Timer> {
  readonly now: () => number;
  readonly newAttemptId: () => string;
  readonly readContext: () => LoginContext;
  readonly readNetworkType: () => string;
  readonly logEvent: (name: 'login_to_home', properties: Properties) => unknown;
  readonly recordSpan: (span: SpanRecord) => void;
  readonly leaveBreadcrumb: (message: string, data: Properties) => void;
  readonly logError: (tag: string, error: unknown) => void;
  readonly subscribeAppState: (listener: (state: string) => void) => () => void;
  readonly setTimer: (callback: () => void, ms: number) => Timer;
  readonly clearTimer: (timer: Timer) => void;
}

export interface LoginToHomeTracker {
  start(method: AuthMethod, flow: LoginFlow): void;
  mark(phase: LoginPhase, extra?: Properties): void;
  end(outcome: LoginOutcome, reason?: string): void;
}

const ATTEMPT_MS = 180_000;
/** Once signed in, the user only waits for the app. */
const AFTER_AUTH_MS = 60_000;
/** Who stays away for longer has given up; a look at a message is part of signing in. */
const LONGEST_ABSENCE_MS = 30_000;

/** Follows one sign-in at a time from its start to the visible home, and reports once how it ended. Never throws. */
export function createLoginToHomeTracker<Timer>(collaborators: Collaborators<Timer>): LoginToHomeTracker {
  const { now, logError } = collaborators;
  // The timer is replaced when auth_succeeded is marked, so end must take it from here and not
  // from the start.
  let active: { readonly attempt: LoginAttempt; timer: Timer; readonly unsubscribe: () => void } | undefined;

  const guard = (operation: string, work: () => void) => {
    try {
      work();
    } catch (error) {
      logError(`loginToHome.${operation}`, error);
    }
  };

  // The default is the present moment; only an abandoned attempt passes an earlier one.
  const end = (outcome: LoginOutcome, reason?: string, endTime = now()) => {
    if (!active) return;
    const { attempt, timer, unsubscribe } = active;
    // Cleared before anything is released or sent, so a further end, even one caused by a service
    // called below, finds nothing to report again.
    active = undefined;
    collaborators.clearTimer(timer);
    unsubscribe();
    // Each report has a guard of its own: if the event fails, that is logged as
    // loginToHome.logEvent, and span and breadcrumb still follow.
    guard('logEvent', () => {
      const networkTypeAtEnd = collaborators.readNetworkType();
      void collaborators.logEvent(
        'login_to_home',
        loginToHomeEvent(attempt, { outcome, reason, endTime, networkTypeAtEnd }),
      );
    });
    guard('recordSpan', () => {
      const span = loginToHomeSpan(attempt, outcome, endTime);
      if (span) collaborators.recordSpan(span);
    });
    guard('leaveBreadcrumb', () =>
      collaborators.leaveBreadcrumb(`LoginToHome ${outcome}`, { attempt_id: attempt.id, reason }),
    );
  };

  // The callback runs long after the guarded call that set it, so it needs its own guard.
  const startTimer = (ms: number) => collaborators.setTimer(() => guard('end', () => end('timeout')), ms);

  const onAppState = (state: string) => {
    if (!active) return;
    const { attempt } = active;
    // Before that, the system's own sign-in sheet covers the app.
    if (attempt.marks.credentials_ready === undefined) return;
    if (state === 'background') {
      // A repeated background state keeps the first moment. States other than background and
      // active neither begin nor finish an absence.
      attempt.backgroundSince ??= now();
    } else if (state === 'active' && attempt.backgroundSince !== undefined) {
      // Measured only on return: 30_000 ms is added to the total, 30_001 ends the attempt as of
      // the moment the user left. If the timer fires during the absence, the outcome is timeout
      // instead.
      const absence = now() - attempt.backgroundSince;
      if (absence > LONGEST_ABSENCE_MS) {
        end('abandoned_background', undefined, attempt.backgroundSince);
      } else {
        attempt.backgroundMs += absence;
        attempt.backgroundSince = undefined;
      }
    }
  };

  const start = (method: AuthMethod, flow: LoginFlow) => {
    // Has to come first: active is overwritten below, and the timer and subscription of the former
    // attempt could then no longer be released.
    end('superseded');
    const startedAt = now();
    // Here no provider's sheet is awaited, so credentials_ready is set at once and absences count
    // from the start.
    const hasCredentials = method === 'email' || flow === 'social_name_completion';
    const attempt: LoginAttempt = {
      id: collaborators.newAttemptId(),
      method,
      flow,
      startedAt,
      marks: hasCredentials ? { credentials_ready: startedAt } : {},
      extra: {},
      context: collaborators.readContext(),
      backgroundMs: 0,
      backgroundSince: undefined,
    };
    const unsubscribe = collaborators.subscribeAppState((state) => guard('appState', () => onAppState(state)));
    active = { attempt, timer: startTimer(ATTEMPT_MS), unsubscribe };
  };

  // The first time of a phase stands; a repeated mark is dropped together with its extra. Apart
  // from home_visible, the order of phases is not checked.
  const mark = (phase: LoginPhase, extra?: Properties) => {
    if (!active) return;
    const { attempt } = active;
    const { marks } = attempt;
    // A home that shows before the user was sent to it is the one of before.
    if (marks[phase] !== undefined || (phase === 'home_visible' && marks.nav_home === undefined)) return;
    // Written before the attempt may end below, because the report reads home_visible from the
    // marks.
    marks[phase] = now();
    attempt.extra = { ...attempt.extra, ...extra };
    if (phase === 'auth_succeeded') {
      // The old timer must go, or it would still end the attempt at its own time. The new limit
      // counts from now: a sign-in that succeeds after 170_000 ms may last until 230_000.
      collaborators.clearTimer(active.timer);
      active.timer = startTimer(AFTER_AUTH_MS);
    } else if (phase === 'home_visible') {
      end('success');
    }
  };

  return {
    start: (method, flow) => guard('start', () => start(method, flow)),
    mark: (phase, extra) => guard('mark', () => mark(phase, extra)),
    // Passes on no end time, so callers outside always end an attempt at the present moment.
    end: (outcome, reason) => guard('end', () => end(outcome, reason)),
  };
}
