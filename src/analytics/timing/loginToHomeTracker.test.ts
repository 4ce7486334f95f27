/*
 * Drives the tracker through whole attempts with a faked clock and recording services, and checks
 * what is reported at the end. Each test gets a fresh tracker from setUp, moves time with wait,
 * and plays the system through appState. Since the real report functions run as well, the expected
 * numbers cover the tracker and the report together.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createLoginToHomeTracker } from './loginToHomeTracker';

function setUp() {
  const events: Record<string, unknown>[] = [];
  const listeners = new Set<(state: string) => void>();
  let id = 0;
  const services = {
    logEvent: vi.fn((_: string, properties: Readonly<Record<string, unknown>>) => void events.push({ ...properties })),
    recordSpan: vi.fn(),
    leaveBreadcrumb: vi.fn(),
    logError: vi.fn(),
  };
  const tracker = createLoginToHomeTracker({
    ...services,
    now: Date.now,
    newAttemptId: () => `attempt-${++id}`,
    readContext: () => ({
      launchContext: 'cold_start',
      msSinceAppStart: undefined,
      entryRoute: 'SignInScreen',
      onboardingVariant: 'none',
      networkType: 'wifi',
      cellularGeneration: undefined,
      isConnected: 'true',
    }),
    // Differs from the wifi of the context, so a test can tell the reading at the end from that at
    // the start.
    readNetworkType: () => 'cellular',
    subscribeAppState(listener) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    setTimer: (callback, ms) => setTimeout(callback, ms),
    clearTimer: clearTimeout,
  });
  return {
    ...services,
    ...tracker,
    events,
    listeners,
    appState: (state: string) => {
      // Goes through a copy, because a listener that ends the attempt removes itself from the set
      // during the round.
      for (const listener of [...listeners]) listener(state);
    },
  };
}

const wait = (ms: number) => vi.advanceTimersByTime(ms);
let login = setUp();
beforeEach(() => {
  // The clock must be faked before setUp, which takes Date.now and clearTimeout by reference; the
  // other way round the tracker would hold the real ones.
  vi.useFakeTimers({ now: 1_000_000 });
  login = setUp();
});
afterEach(() => void vi.useRealTimers());

describe('a sign-in', () => {
  it('is told by its phases up to the visible home', () => {
    login.start('google', 'sign_in');
    wait(2_000);
    login.mark('credentials_ready');
    wait(500);
    login.mark('auth_succeeded');
    // Must be ignored, as nav_home is not marked yet. Were it taken, the attempt would end here as
    // a success after 2_500 ms.
    login.mark('home_visible'); // the home of before
    wait(100);
    login.mark('profile_updated');
    wait(100);
    login.mark('nav_home');
    wait(50);
    login.mark('home_loading_complete');
    wait(30);
    login.mark('home_visible', { home_has_content: true });
    // The success has already closed the attempt, so this adds no second event.
    login.end('signed_out');

    expect(login.events).toHaveLength(1);
    // The waits add up: 2_000 + 500 + 100 + 100 + 50 + 30 = 2_780 in all, of which the last four,
    // 280, follow auth_succeeded.
    expect(login.events[0]).toMatchObject({
      outcome: 'success',
      attempt_id: 'attempt-1',
      reached_phase: 'home_visible',
      network_type: 'wifi',
      network_type_at_end: 'cellular',
      home_has_content: true,
      duration_ms: 2_780,
      post_auth_ms: 280,
      native_sheet_ms: 2_000,
      auth_ms: 500,
      load_account_ms: 200,
      finish_sign_in_ms: 50,
      render_home_ms: 30,
    });
    expect(login.events[0]?.elapsed_ms).toBeUndefined();
    const [span] = login.recordSpan.mock.calls[0] ?? [];
    // The span starts with auth_succeeded, 2_500 ms after the faked 1_000_000, and not with the
    // attempt.
    expect(span).toMatchObject({ name: 'LoginToHome', startTime: 1_002_500, endTime: 1_002_780, status: 'ok' });
    expect(span.children.map(({ name }: { name: string }) => name)).toEqual([
      'LoginToHome:loadAccount',
      'LoginToHome:finishSignIn',
      'LoginToHome:renderHome',
    ]);
    expect(login.listeners.size).toBe(0);
    expect(vi.getTimerCount()).toBe(0);
  });

  it.each([
    ['before anybody is signed in', [], 180_000, 0],
    ['a minute after the sign-in', ['auth_succeeded'], 60_000, 1],
  ] as const)('is given up %s', (_, phases, limit, spans) => {
    login.start('email', 'sign_in');
    wait(1_000);
    for (const phase of phases) login.mark(phase);
    // Stops just short of the limit. In the first case the clock stands at 179_999 of 180_000; in
    // the second at 59_999, while the limit restarted by auth_succeeded at 1_000 falls due at
    // 61_000, exactly where the next wait ends.
    wait(limit - 1_001);
    expect(login.events).toHaveLength(0);
    wait(1_001);
    expect(login.events).toMatchObject([{ outcome: 'timeout' }]);
    expect(login.recordSpan).toHaveBeenCalledTimes(spans);
  });

  it('survives half a minute in the background, and counts a longer absence up to its start', () => {
    login.start('apple', 'sign_in');
    login.appState('background'); // the system's own sheet
    // Longer than the permitted absence, yet without effect, since credentials_ready is not
    // marked.
    wait(40_000);
    login.appState('active');
    login.mark('credentials_ready');
    login.appState('background');
    // Exactly the limit is still allowed and goes into background_ms; one millisecond more, as
    // below, ends the attempt.
    wait(30_000);
    login.appState('active');
    login.appState('background');
    wait(30_001);
    // An absence is judged on return, so nothing is reported while it lasts.
    expect(login.events).toHaveLength(0);
    login.appState('active');
    // The end lies where the second absence began: 40_000 + 30_000 = 70_000. That absence itself
    // is not added to background_ms.
    expect(login.events).toMatchObject([
      { outcome: 'abandoned_background', background_ms: 30_000, was_backgrounded: true, elapsed_ms: 70_000 },
    ]);
  });

  it('that follows another ends it; a failing service takes nothing else along', () => {
    // Fails for the first attempt only, which is why its superseded event is missing from the
    // events checked at the end.
    login.logEvent.mockImplementationOnce(() => {
      throw new Error('away');
    });
    login.start('email', 'sign_in');
    login.mark('auth_succeeded');
    login.start('google', 'sign_in');
    expect(login.logError).toHaveBeenCalledWith('loginToHome.logEvent', expect.any(Error));
    expect(login.leaveBreadcrumb).toHaveBeenCalledWith('LoginToHome superseded', expect.anything());
    // Although auth_succeeded was marked, superseded is not an outcome that gets a span.
    expect(login.recordSpan).not.toHaveBeenCalled();
    login.end('cancelled', 'google');
    expect(login.events).toMatchObject([{ outcome: 'cancelled', reason: 'google', reached_phase: 'started' }]);
  });
});
