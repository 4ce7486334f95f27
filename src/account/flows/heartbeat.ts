import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { isConnectivityProblem, type SendActivityError, syncActivity } from './activity';

export const HEARTBEAT_INTERVAL_MS = 5_000;
const CLIENT_ERRORS_TO_DROP = 3; // a refusal seldom turns into a yes
const OTHER_FAILURES_TO_DROP = 12; // a minute of trouble on the server's side

let interval: ReturnType<typeof setInterval> | undefined;
let clientErrors = 0;
let otherFailures = 0;
const reported = new Set<string>();

type Failure = Partial<Pick<SendActivityError, 'problem' | 'status' | 'message' | 'discardSent'>>;

function forgetFailures(): void {
  clientErrors = 0;
  otherFailures = 0;
  reported.clear();
}

function report(failure: Failure, details: Readonly<Record<string, unknown>> = {}, isRepeated = false): void {
  const key = [failure.problem, failure.status, failure.message].map((part) => part ?? 'none').join('|');
  if (reported.has(key) && !isRepeated) return;
  reported.add(key);
  const error = failure instanceof Error ? failure : new Error(failure.message ?? 'The activity upload failed');
  ErrorTracker.logError(error, { context: { service: 'heartbeatService', ...details } });
}

/** An offline device never drops activity; one that the service keeps refusing does, or nothing newer would arrive. */
function handleFailure(failure: Failure): void {
  if (isConnectivityProblem(failure)) return;
  if (failure.problem === 'CLIENT_ERROR') {
    otherFailures = 0;
    clientErrors += 1;
    if (clientErrors < CLIENT_ERRORS_TO_DROP) return;
    clientErrors = 0;
    failure.discardSent?.();
    report(failure, { ...(failure.discardSent && { discardedSnapshot: true }), attempts: CLIENT_ERRORS_TO_DROP });
    return;
  }
  clientErrors = 0;
  otherFailures += 1;
  if (otherFailures < OTHER_FAILURES_TO_DROP) {
    report(failure);
    return;
  }
  otherFailures = 0;
  if (!failure.discardSent) return;
  failure.discardSent();
  report(failure, { discardedSnapshot: true, attempts: OTHER_FAILURES_TO_DROP }, true);
}

/** One beat; always fulfils. */
export async function syncActivityNow(): Promise<void> {
  try {
    await syncActivity();
    forgetFailures();
  } catch (failure) {
    handleFailure((failure ?? {}) as Failure);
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
