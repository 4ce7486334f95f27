/*
 * Drives a home arrival tracker through fake app states and fake timers and checks how its span
 * ends. setState plays the system's part by calling the listeners that the tracker subscribed,
 * while the fake tracer notes each span with its attributes. Every test gets a new tracker,
 * because one tracker remembers that home was reached.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { setGlobalTracer } from '@/core/errorTracker/spans';
import { appState } from '@/platform/appState';
import type { AppState } from '@/platform/appState/types';
import { observability } from '@/platform/observability';
import { createHomeArrivalTracker, type HomeArrivalTracker } from './homeArrivalTracker';

const HOME = { first_screen: 'home' };
const ABANDONED = { abandon_reason: 'left' };

let state: AppState;
let listeners: Set<(state: AppState) => void>;
/** Each span with how it ended. */
let spans: { ending?: 'arrived' | 'failed'; attributes: Record<string, unknown> }[];
let tracker: HomeArrivalTracker;

function setState(next: AppState): void {
  state = next;
  // Goes through a copy, since a listener may unsubscribe itself or others while it is called.
  for (const listener of [...listeners]) listener(next);
}

/**
 * Lets waiting promises run without moving the clock, so that a span begun asynchronously exists
 * before a test looks at it.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

beforeEach(() => {
  vi.useFakeTimers();
  state = 'active';
  listeners = new Set();
  spans = [];
  vi.spyOn(appState, 'current').mockImplementation(() => state);
  vi.spyOn(appState, 'subscribe').mockImplementation((listener) => {
    listeners.add(listener);
    return () => listeners.delete(listener);
  });
  setGlobalTracer({
    startSpan() {
      const span: (typeof spans)[number] = { attributes: {} };
      spans.push(span);
      return {
        setAttribute: (name, value) => {
          span.attributes[name] = value;
        },
        addEvent: () => {},
        setStatus: () => {},
        end: () => {
          // Keeps the first ending: an `end` that follows a failure does not turn it into an
          // arrival.
          span.ending ??= 'arrived';
        },
      };
    },
  });
  // Marks the newest span, whichever one it was called for; that is enough because no test here
  // expects more than one.
  vi.spyOn(observability, 'endAsFailed').mockImplementation(() => {
    const last = spans.at(-1);
    if (last) last.ending = 'failed';
  });
  tracker = createHomeArrivalTracker({
    spanName: 'ToHome',
    abandonAttribute: 'abandon_reason',
    abandonReason: 'left',
    latchDoneWhenIdle: true,
    spanOptions: () => undefined,
  });
});
afterEach(() => void vi.useRealTimers());

describe('the span to home', () => {
  // Home is marked before settle has let the span come into being, so the tracker has to remember
  // it. Neither the second arm nor the later move to the background may add a span or change the
  // ending, and no listener may be left over.
  it('ends when home is there, even before the span itself is, and is the only one', async () => {
    tracker.arm();
    tracker.markHomeRendered(HOME);
    await settle();
    tracker.arm();
    setState('background');
    await settle();
    expect(spans).toEqual([{ ending: 'arrived', attributes: HOME }]);
    expect(listeners.size).toBe(0);
  });

  it('is never begun when home was there first', async () => {
    tracker.markHomeRendered(HOME);
    tracker.arm();
    await settle();
    expect(spans).toEqual([]);
  });

  // In the second case the app is in the background before arm is called, so the span must fail
  // without any change from active to background.
  it.each([
    ['leaves', 'active'],
    ['had left already', 'background'],
  ] as const)('fails when the user %s', async (_, atStart) => {
    state = atStart;
    tracker.arm();
    await settle();
    setState('background');
    expect(spans).toEqual([{ ending: 'failed', attributes: ABANDONED }]);
  });

  it('waits with a home that was drawn while the app was not in front', async () => {
    state = 'inactive';
    tracker.markHomeRendered(HOME);
    tracker.arm();
    await settle();
    // The span has begun but not ended: toEqual treats a missing `ending` like an undefined one.
    expect(spans).toEqual([{ attributes: {} }]);
    setState('active');
    expect(spans).toEqual([{ ending: 'arrived', attributes: HOME }]);
  });

  // The limit lies at 1,000 ms after the last sheet closes: back at 999 ms the span stays open,
  // still away at 1,000 ms it fails.
  it.each([
    ['goes on when the app is back in time', 999, 'active', undefined],
    ['fails when the app stays away', 1_000, 'background', 'failed'],
  ] as const)('outlives a sign-in sheet and then %s', async (_, ms, next, ending) => {
    tracker.arm();
    await settle();
    const endFirst = tracker.beginExternalFlow();
    const endSecond = tracker.beginExternalFlow();
    setState('background');
    await vi.advanceTimersByTimeAsync(60_000);
    endFirst();
    // Ending the same flow twice must count once. Otherwise the second flow would seem closed too,
    // and the minute that follows would fail the span.
    endFirst();
    await vi.advanceTimersByTimeAsync(60_000);
    expect(spans[0]?.ending).toBeUndefined();
    endSecond();
    await vi.advanceTimersByTimeAsync(ms);
    setState(next);
    // Runs well past the limit, to show that a return in time has really called off the failure.
    await vi.advanceTimersByTimeAsync(5_000);
    expect(spans[0]?.ending).toBe(ending);
  });
});
