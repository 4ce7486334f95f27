import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { isFresh } from '@/core/isFresh';
import { isActivityPending, isConnectivityProblem, type SendActivityError, syncActivity } from './activity';

export const HEARTBEAT_INTERVAL_MS = 5_000;
const REFUSALS_TO_DROP = 3; // a refusal seldom turns into a yes
const FAILURES_TO_SEPARATE = 3; // one talk may be keeping back the others
const PATIENT_AFTER_MS = 60_000; // a service in trouble is not helped by a request every few seconds
const PATIENT_INTERVAL_MS = 60_000;
const GIVE_UP_AFTER_MS = 24 * 3_600_000;
const FAILURES_TO_GIVE_UP = 12; // a phone that was away for a day has hardly asked

/** These say nothing about what was sent: who asks must sign in anew, or come back later. A gateway says 404, too. */
const PASSING_STATUSES: readonly (number | undefined)[] = [401, 403, 404, 408, 429];

interface Trouble {
  readonly since: number;
  readonly failures: number;
}

let interval: ReturnType<typeof setInterval> | undefined;
let isUploading = false;
/** The failures since all was through. */
let failing: { readonly since: number; readonly last: number; readonly count: number } | undefined;
/** The talks and episodes that were tried alone in the present round. */
const hadTurn = new Set<string>();
/** By what the uploads were about: refusals in a row, and the present run of other failures, for a day at most. */
const refusals = new Map<string, number>();
const troubles = new Map<string, Trouble>();
const reported = new Set<string>();

type Failure = Partial<Pick<SendActivityError, 'problem' | 'status' | 'message' | 'discardSent' | 'subject'>>;

function forgetFailures(): void {
  failing = undefined;
  for (const known of [hadTurn, refusals, troubles, reported]) known.clear();
}

function report(failure: Failure, details: Readonly<Record<string, unknown>> = {}, isRepeated = false): void {
  const key = [failure.problem, failure.status, failure.message].map((part) => part ?? 'none').join('|');
  if (reported.has(key) && !isRepeated) return;
  reported.add(key);
  const error = failure instanceof Error ? failure : new Error(failure.message ?? 'The activity upload failed');
  ErrorTracker.logError(error, { context: { service: 'heartbeatService', ...details } });
}

function discard(failure: Failure, attempts: number): void {
  failure.discardSent?.();
  report(failure, { ...(failure.discardSent && { discardedSnapshot: true }), attempts }, true);
}

/** Only what the service refuses for itself is given up soon: nothing newer would arrive behind it. */
function handleFailure(failure: Failure): void {
  if (isConnectivityProblem(failure)) return;
  const { problem, status, subject = 'all' } = failure;
  if (problem === 'CLIENT_ERROR' && !PASSING_STATUSES.includes(status)) {
    troubles.delete(subject);
    const count = (refusals.get(subject) ?? 0) + 1;
    refusals.set(subject, count % REFUSALS_TO_DROP);
    // Which of several is refused shows once they go alone.
    if (count === REFUSALS_TO_DROP && subject !== 'all') discard(failure, count);
    return;
  }
  refusals.delete(subject);
  const now = Date.now();
  const beginning: Trouble = { since: now, failures: 0 };
  const known = troubles.get(subject) ?? beginning;
  // A clock that was set back begins anew, too.
  const { since, failures } = known.since > now ? beginning : known;
  // An ended session says nothing about what waits: it waits for the next one.
  const trouble = { since, failures: status === 401 ? failures : failures + 1 };
  const isDayOver = now - since >= GIVE_UP_AFTER_MS;
  if (isDayOver && trouble.failures >= FAILURES_TO_GIVE_UP) {
    troubles.delete(subject);
    discard(failure, trouble.failures);
    return;
  }
  troubles.set(subject, isDayOver ? beginning : trouble);
  report(failure);
}

function isResting(): boolean {
  if (!failing || failing.last - failing.since < PATIENT_AFTER_MS) return false;
  return isFresh(failing.last, PATIENT_INTERVAL_MS);
}

function noteFailure(): void {
  const now = Date.now();
  // A clock that was set back begins anew.
  const { since, count } = failing && failing.last <= now ? failing : { since: now, count: 0 };
  failing = { since, last: now, count: count + 1 };
}

/** One beat: uploads until all is through or one fails. Always fulfils. */
export async function syncActivityNow(): Promise<void> {
  if (isUploading || isResting()) return;
  isUploading = true;
  try {
    const isOneByOne = failing !== undefined && failing.count >= FAILURES_TO_SEPARATE;
    do await syncActivity(undefined, isOneByOne ? hadTurn : undefined);
    while (isActivityPending());
    forgetFailures();
  } catch (thrown) {
    const failure = (thrown ?? {}) as Failure;
    // Without a network nobody is asked.
    if (failure.problem !== 'NETWORK_ERROR') noteFailure();
    handleFailure(failure);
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
