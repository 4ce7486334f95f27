import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { isConnectivityProblem, type SendActivityError, syncActivity } from './activity';

export const HEARTBEAT_INTERVAL_MS = 5_000;
const REFUSALS_TO_DROP = 3; // a refusal seldom turns into a yes
const PATIENT_AFTER_MS = 60_000; // a service in trouble is not helped by a request every few seconds
const PATIENT_INTERVAL_MS = 60_000;
const GIVE_UP_AFTER_MS = 24 * 3_600_000;
const FAILURES_TO_GIVE_UP = 12; // a phone that was away for a day has hardly asked

/** These say nothing about what was sent: who asks must sign in anew, or come back later. */
const PASSING_STATUSES: readonly (number | undefined)[] = [401, 403, 408, 429];

let interval: ReturnType<typeof setInterval> | undefined;
let refusals = 0;
interface Trouble {
  readonly since: number;
  last: number;
  failures: number;
  /** Gives up what waited when it began. */
  readonly discardFirst: Failure['discardSent'];
}

/** The present run of failures, for a day at most. */
let trouble: Trouble | undefined;
let isUploading = false;
const reported = new Set<string>();

type Failure = Partial<Pick<SendActivityError, 'problem' | 'status' | 'message' | 'discardSent'>>;

function forgetFailures(): void {
  refusals = 0;
  trouble = undefined;
  reported.clear();
}

function report(failure: Failure, details: Readonly<Record<string, unknown>> = {}, isRepeated = false): void {
  const key = [failure.problem, failure.status, failure.message].map((part) => part ?? 'none').join('|');
  if (reported.has(key) && !isRepeated) return;
  reported.add(key);
  const error = failure instanceof Error ? failure : new Error(failure.message ?? 'The activity upload failed');
  ErrorTracker.logError(error, { context: { service: 'heartbeatService', ...details } });
}

function discard(failure: Failure, discardSent: Failure['discardSent'], attempts?: number): void {
  discardSent?.();
  report(failure, { ...(discardSent && { discardedSnapshot: true }), ...(attempts && { attempts }) }, true);
}

/** Only what the service refuses for itself is given up soon: nothing newer would arrive behind it. */
function handleFailure(failure: Failure): void {
  if (isConnectivityProblem(failure)) return;
  const now = Date.now();
  if (failure.problem === 'CLIENT_ERROR' && !PASSING_STATUSES.includes(failure.status)) {
    trouble = undefined;
    refusals += 1;
    if (refusals < REFUSALS_TO_DROP) return;
    refusals = 0;
    discard(failure, failure.discardSent, REFUSALS_TO_DROP);
    return;
  }
  refusals = 0;
  const beginning: Trouble = { since: now, last: now, failures: 0, discardFirst: failure.discardSent };
  // A clock that was set back begins anew, too.
  if (!trouble || now < trouble.last) trouble = beginning;
  trouble.last = now;
  // An ended session says nothing about what waits: it waits for the next one.
  if (failure.status !== 401) trouble.failures += 1;
  if (now - trouble.since < GIVE_UP_AFTER_MS) {
    report(failure);
    return;
  }
  const { discardFirst, failures } = trouble;
  if (failures < FAILURES_TO_GIVE_UP) {
    trouble = beginning;
    report(failure);
    return;
  }
  // What came since has a day of its own.
  trouble = undefined;
  discard(failure, discardFirst);
}

function isResting(): boolean {
  if (!trouble || trouble.last - trouble.since < PATIENT_AFTER_MS) return false;
  const restedMs = Date.now() - trouble.last;
  return restedMs >= 0 && restedMs < PATIENT_INTERVAL_MS;
}

/** One beat; always fulfils. */
export async function syncActivityNow(): Promise<void> {
  if (isUploading || isResting()) return;
  isUploading = true;
  try {
    await syncActivity();
    forgetFailures();
  } catch (failure) {
    handleFailure((failure ?? {}) as Failure);
  } finally {
    isUploading = false;
  }
}

/** Uploads the user's activity now and every few seconds. Returns the way to stop. */
export function startHeartbeat(): () => void {
  clearInterval(interval);
  forgetFailures();
  void syncActivityNow();
  const started = setInterval(syncActivityNow, HEARTBEAT_INTERVAL_MS);
  interval = started;
  return () => {
    clearInterval(started);
    if (interval === started) interval = undefined;
  };
}
