/*
 * Follows spans from the tracker to a tracer that logs each call, with the clock under the test's
 * control. The cases differ in when the tracer arrives: start-up spans and finished records wait
 * for it, while moments that start without it are lost.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { SpanOptions, Tracer } from '@/platform/observability/types';

type SpanLog = unknown[][];

/** Writes down what is asked of the service's tracer. */
function recordingTracer(log: SpanLog): Tracer {
  return {
    startSpan: (name: string, options?: SpanOptions) => {
      log.push(['start', name, options?.startTime]);
      return {
        setAttribute: () => {},
        addEvent: (event, _attributes, time) => log.push(['event', event, time]),
        setStatus: ({ code, message }) => log.push(['status', code, message]),
        end: (time) => log.push(['end', name, time]),
      };
    },
  };
}

async function freshTracker() {
  // The store, the queues and the open spans live in module variables, so each test needs new
  // modules. The imports after the reset share one registry, so the tracker and the test see the
  // same store.
  vi.resetModules();
  const { ErrorTracker } = await import('./ErrorTracker');
  const { useEmbraceStore } = await import('./embraceStore');
  const { initializeTracer } = await import('./tracerService');
  return { ErrorTracker, setTracer: useEmbraceStore.getState().setTracer, initializeTracer };
}

beforeEach(() => {
  vi.useFakeTimers();
});

test('the start-up shows its true times although the tracer comes later', async () => {
  const { ErrorTracker, setTracer } = await freshTracker();
  vi.setSystemTime(1000);
  ErrorTracker.logAppStartingUp();
  vi.setSystemTime(1200);
  ErrorTracker.logAppStartedUp();
  vi.setSystemTime(3000);
  const log: SpanLog = [];
  // null leaves the store uninitialized and writes nothing. The first real tracer receives the
  // queued operations, and the second finds the queue empty, so no span appears twice.
  setTracer(null);
  setTracer(recordingTracer(log));
  setTracer(recordingTracer(log));
  expect(log).toEqual([
    ['start', 'BundleLoadAppReady', 1000],
    ['start', 'StartupSagas:Initialization', 1000],
    ['end', 'BundleLoadAppReady', 1200],
    ['end', 'StartupSagas:Initialization', 1200],
  ]);
});

test('of the spans recorded before the tracer the first ten are written, in order', async () => {
  const { ErrorTracker, setTracer } = await freshTracker();
  // Records s0 to s9 fill the buffer of ten; s10 and s11 are dropped.
  for (let i = 0; i < 12; i++) {
    ErrorTracker.recordSpan({ name: `s${i}`, startTime: i, endTime: i + 1, status: 'ok', attributes: {} });
  }
  const log: SpanLog = [];
  setTracer(recordingTracer(log));
  expect(log.filter(([kind]) => kind === 'end').map(([, name]) => name)).toEqual(
    Array.from({ length: 10 }, (_, i) => `s${i}`),
  );
});

test('a failed span carries its events and its status', async () => {
  const { ErrorTracker, setTracer } = await freshTracker();
  const log: SpanLog = [];
  setTracer(recordingTracer(log));
  ErrorTracker.recordSpan({
    name: 'login',
    startTime: 1,
    endTime: 9,
    status: 'error',
    statusMessage: 'timeout',
    attributes: {},
    events: [{ name: 'token', time: 4 }],
  });
  // The event and the status come before the end, and the end carries the record's time 9, not the
  // clock's.
  expect(log).toEqual([
    ['start', 'login', 1],
    ['event', 'token', 4],
    ['status', 2, 'timeout'],
    ['end', 'login', 9],
  ]);
});

test('a moment is recorded only where a tracer was there at its start', async () => {
  const { ErrorTracker, initializeTracer } = await freshTracker();
  const log: SpanLog = [];
  await ErrorTracker.startMoment('early');
  // Moments take their tracer from here, not from the store. "early" was never opened, so ending
  // it does nothing, and the second end of "later" finds the name already removed.
  initializeTracer(recordingTracer(log));
  ErrorTracker.endMoment('early');
  await ErrorTracker.startMoment('later');
  ErrorTracker.endMoment('later');
  ErrorTracker.endMoment('later');
  expect(log.map(([kind, name]) => [kind, name])).toEqual([
    ['start', 'later'],
    ['end', 'later'],
  ]);
});
