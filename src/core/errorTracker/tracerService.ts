/*
 * Turns the tracker's calls into calls on the observability service. Error properties are redacted
 * on the way, breadcrumbs are put together as text, and finished spans go to the store's tracer or
 * wait in a buffer until the store has one. Start-up spans have a queue of their own. Moments and
 * views use the tracer given to `initializeTracer` instead of the store's.
 */
import { observability } from '@/platform/observability';
import { type SpanAttributes, STATUS_ERROR, type Timestamp, type Tracer } from '@/platform/observability/types';
import { getEmbraceStore, useEmbraceStore } from './embraceStore';
import { readable, redactProperties } from './redact';
import { endViewSpan, setGlobalTracer, startSpan, startViewSpan, stopSpan } from './spans';
import { queueOrRun } from './startupSpans';

/** A finished span, described after the fact. */
export interface SpanRecord {
  readonly name: string;
  readonly startTime: Timestamp;
  readonly endTime: Timestamp;
  readonly status: 'ok' | 'error';
  /** Only with "error". */
  readonly statusMessage?: string;
  readonly attributes: SpanAttributes;
  readonly events?: readonly {
    readonly name: string;
    readonly time: Timestamp;
    readonly attributes?: SpanAttributes;
  }[];
  /**
   * Each is written as a completed span under this one; null counts as none.
   */
  readonly children?:
    | readonly {
        readonly name: string;
        readonly startTime: Timestamp;
        readonly endTime: Timestamp;
        readonly attributes?: SpanAttributes;
      }[]
    | null;
}

export interface UserInfo {
  /** The only part that leaves the device. */
  readonly userVykId?: string | null;
  readonly email?: string | null;
  readonly name?: string | null;
}

const STARTUP_SPANS = ['BundleLoadAppReady', 'StartupSagas:Initialization'];
/** Without a tracer for long, later records are worth less than the memory. */
const MAX_BUFFERED = 10;

let buffered: SpanRecord[] = [];

/**
 * An Error goes out as it is with redacted properties. A text becomes a breadcrumb and its
 * properties are dropped. Anything else is sent as "Invalid Error" with its readable form beside
 * the properties. Rejects when the service does, so callers have to catch.
 */
async function logError(error: unknown, properties?: unknown): Promise<void> {
  if (error instanceof Error) {
    await observability.logHandledError(error, redactProperties(properties));
  } else if (typeof error === 'string') {
    leaveBreadcrumb(error, undefined, 'ERROR?');
  } else {
    await observability.logHandledError(new Error('Invalid Error'), {
      error: readable(error),
      ...redactProperties(properties),
    });
  }
}

function leaveBreadcrumb(message: string, data?: unknown, tag?: string): void {
  if (!message) return;
  // For example, "opened" with the data { id: 1 } and the tag "TALK" becomes "[TALK] opened"
  // followed by a space and the indented JSON.
  const text = tag ? `[${tag}] ${message}` : message;
  void ignoreFailure(() => observability.addBreadcrumb(text + breadcrumbData(data, 2)));
}

function breadcrumbData(data: unknown, indent?: number): string {
  // Falsy data, such as 0 or an empty text, adds nothing.
  if (!data) return '';
  try {
    return ` ${JSON.stringify(data, null, indent)}`;
  } catch (failure) {
    console.warn('ERROR_BREADCRUMB', failure);
    // The failure is reported apart, and the breadcrumb still goes out without data. This can't
    // loop, because `logError` passes no data to a breadcrumb.
    void ignoreFailure(() => logError(failure));
    return '';
  }
}

/** For calls that nobody waits for: the service being away must not show anywhere. */
async function ignoreFailure(call: () => Promise<unknown>): Promise<void> {
  try {
    // Called inside the try, so that a synchronous throw is caught as well as a rejection.
    await call();
  } catch (failure) {
    console.warn('[Embrace] call failed', failure);
  }
}

function recordSpan(record: SpanRecord): void {
  const { tracer } = getEmbraceStore();
  if (tracer) writeSpan(tracer, record);
  else if (buffered.length < MAX_BUFFERED) buffered.push(record);
}

function writeSpan(tracer: Tracer, record: SpanRecord): void {
  const { name, startTime, endTime, attributes, events, children, status, statusMessage } = record;
  try {
    const parent = tracer.startSpan(name, { startTime, attributes });
    // The child's own times and attributes are spread into the options; its name is passed
    // separately.
    for (const { name: childName, ...child } of children ?? []) {
      observability.recordCompletedSpan(tracer, childName, { parent, ...child });
    }
    for (const event of events ?? []) parent.addEvent(event.name, event.attributes ?? {}, event.time);
    if (status === 'error') parent.setStatus({ code: STATUS_ERROR, message: statusMessage });
    // Ends last, after children, events and status, and with the recorded time, since the work was
    // over before this ran.
    parent.end(endTime);
  } catch (failure) {
    void ignoreFailure(() => logError(failure));
  }
}

// Runs on every change of the store. The buffer is replaced before the records are written, so a
// further change in the midst finds nothing to repeat. `recordSpan` reads the store again, which
// already holds the new tracer when listeners run.
useEmbraceStore.subscribe(({ tracer }) => {
  if (!tracer || buffered.length === 0) return;
  const records = buffered;
  buffered = [];
  records.forEach(recordSpan);
});

function forEachStartupSpan(type: 'start' | 'stop'): void {
  for (const name of STARTUP_SPANS) queueOrRun(type, name);
}

/** The layer over the observability service: redacts, and keeps what comes before the service's tracer. */
export const tracerService = {
  logAppStartingUp: () => forEachStartupSpan('start'),
  logAppStartedUp: () => forEachStartupSpan('stop'),
  startMoment: startSpan,
  endMoment: stopSpan,
  startView: startViewSpan,
  endView: endViewSpan,
  logScreen: leaveBreadcrumb,
  leaveBreadcrumb,
  leaveNavigationBreadcrumb(previousPath: string, nextPath: string): void {
    // The first navigation has an empty previous path, so nothing is reported as ended.
    if (previousPath) leaveBreadcrumb(`${previousPath} ENDED`, undefined, 'NAVIGATION');
    leaveBreadcrumb(`${nextPath} STARTED`, undefined, 'NAVIGATION');
  },
  logError,
  notify: logError,
  logMessageInfo(message: string, properties?: Readonly<Record<string, unknown>>): void {
    leaveBreadcrumb('logMessageInfo');
    // Without properties the line ends in a single space.
    leaveBreadcrumb(`INFO> ${message}${breadcrumbData(properties) || ' '}`);
    void ignoreFailure(() => observability.logMessage(message, 'info', properties));
  },
  recordSpan,
  setUserInfo: ({ userVykId }: UserInfo): void => {
    // A missing id is sent as an empty text, so the previous user's id does not stay in place.
    void ignoreFailure(() => observability.setUserIdentifier(userVykId ?? ''));
  },
};

/** Called once the service gives its tracer. */
export function initializeTracer(tracer: Tracer): void {
  // Reaches moments and views only; records and start-up spans wait for the store's `setTracer`.
  setGlobalTracer(tracer);
}
