/*
 * Drives the timing with a clock and a queue of frames moved by hand, so a test decides when time
 * passes and when a frame is drawn. A success needs a usable home and the drawing of a frame
 * requested for it, while a failure or a move to the background ends an attempt at once. A spy
 * watches the shared phase recorder, which the timing imports instead of getting it as a
 * collaborator.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { homeColdPhases } from './homeColdPhases';
import { createHomeEntryTiming, type HomeEntryRecord } from './homeEntryTiming';

/** The wall clock stands this far before the monotonic one. */
const EPOCH = 1_000_000;
const completePhases = vi.spyOn(homeColdPhases, 'complete');

function setUp() {
  const clock = { now: 100 };
  const frames: (() => void)[] = [];
  const records: HomeEntryRecord[] = [];
  const onHomeUsable = vi.fn();
  const timing = createHomeEntryTiming({
    now: () => clock.now,
    epochNow: () => EPOCH + clock.now,
    requestFrame: (callback) => void frames.push(callback),
    emit: (record) => void records.push(record),
    onHomeUsable,
  });
  return {
    clock,
    records,
    onHomeUsable,
    timing,
    wait(ms: number) {
      clock.now += ms;
    },
    drawFrame: () => {
      // The queue is emptied before the callbacks run, so a frame that one of them requests waits
      // for the next call.
      for (const frame of frames.splice(0)) frame();
    },
    /** Everything in front of home is gone, and home has something to show. */
    showHome() {
      timing.setGlobalOverlayVisible(false);
      timing.setSplashVisible(false);
      timing.setAvailabilityErrorVisible(false);
      timing.setHomeContentReady(true);
      timing.setHomeFocused(true);
    },
  };
}

let app = setUp();
// The gates and the note that home was once usable outlive an attempt, so each test gets its own
// timing; the spy is shared and has to be cleared.
beforeEach(() => {
  app = setUp();
  completePhases.mockClear();
});

describe('a cold start', () => {
  it('ends with the first frame of a usable home, which is reported once', () => {
    app.timing.startCold(60, 'js_instrumentation_entry');
    app.showHome();
    expect(app.records).toEqual([]);
    // The clock now stands at 500.4: less the start at 60 that is 440.4, recorded as 440, while
    // the phases get the end unrounded.
    app.wait(400.4);
    app.drawFrame();
    expect(app.records).toEqual([
      expect.objectContaining({
        flow: 'cold_start',
        duration_ms: 440,
        outcome: 'success',
        start_boundary: 'js_instrumentation_entry',
        cache_status: 'unknown',
        measurement_version: 1,
      }),
    ]);
    expect(completePhases).toHaveBeenCalledWith('success', 500.4);
    app.timing.setHomeFocused(false);
    app.timing.setHomeFocused(true);
    app.drawFrame();
    expect(app.onHomeUsable).toHaveBeenCalledOnce();
    expect(app.records).toHaveLength(1);
  });

  it.each(['setGlobalOverlayVisible', 'setSplashVisible', 'setAvailabilityErrorVisible'] as const)(
    'waits for the word of %s',
    (report) => {
      app.timing.startColdAtCurrentJsClock();
      app.timing.setHomeFocused(true);
      app.timing.setHomeContentReady(true);
      for (const other of ['setGlobalOverlayVisible', 'setSplashVisible', 'setAvailabilityErrorVisible'] as const) {
        // The gate left out is still undefined, which does not count as hidden, so no frame is
        // requested.
        if (other !== report) app.timing[other](false);
      }
      app.drawFrame();
      expect(app.records).toEqual([]);
      app.timing[report](false);
      app.drawFrame();
      expect(app.records).toHaveLength(1);
    },
  );

  it('does not count a home that was covered again before its frame', () => {
    app.timing.startColdAtCurrentJsClock();
    app.showHome();
    // Covering home makes the first frame stale, and the second cover does the same to the frame
    // requested in between, so both callbacks run and do nothing.
    app.timing.setGlobalOverlayVisible(true);
    app.timing.setGlobalOverlayVisible(false);
    app.timing.setGlobalOverlayVisible(true);
    app.drawFrame();
    expect(app.records).toEqual([]);
    app.timing.setGlobalOverlayVisible(false);
    app.wait(50);
    app.drawFrame();
    expect(app.records[0]?.duration_ms).toBe(50);
  });

  it.each([
    ['in the future', 200],
    ['a minute old', 100 - 60_000],
    ['no number', Number.NaN],
  ])('starts now when the given start is %s', (_, start) => {
    // The clock stands at 100. A start at 200 lies ahead of it, and one at 100 - 60000 is exactly
    // 60000 old, which is already too old; the boundary is replaced along with the start.
    app.timing.startCold(start, 'foreground');
    app.wait(7);
    app.timing.onBackground();
    expect(app.records[0]).toMatchObject({
      duration_ms: 7,
      outcome: 'background',
      start_boundary: 'js_instrumentation_entry',
    });
  });

  it('is nobody’s wait once the user has to sign in', () => {
    app.timing.startColdAtCurrentJsClock();
    app.timing.cancelColdForHumanRoute();
    app.timing.onBackground();
    expect(app.records).toEqual([]);
    expect(completePhases).toHaveBeenCalledWith('cancelled');
  });

  it.each([
    ['nothing yet', undefined, 'provisional'],
    ['the last run', EPOCH + 99, 'hit'],
    ['this very moment', EPOCH + 100, 'fresh'],
  ])('tells that the home on the screen comes from %s', (_, appliedAt, cacheStatus) => {
    app.timing.startColdAtCurrentJsClock();
    // The attempt started at EPOCH + 100: a home applied at EPOCH + 99 is older and a hit, one
    // applied at EPOCH + 100 is not older and so fresh.
    app.timing.annotateVisibleHomeCache(appliedAt);
    app.showHome();
    app.drawFrame();
    expect(app.records[0]?.cache_status).toBe(cacheStatus);
  });
});

describe('a return to the app', () => {
  it.each([
    ['the home screen', true, 1],
    ['another screen', false, 0],
  ])('onto %s', (_, isHomeRoute, measured) => {
    app.showHome();
    // No attempt runs, so this frame only notes that home was usable once and emits no record.
    app.drawFrame();
    app.timing.onBackground();
    app.timing.setAppActive(false);
    app.timing.setAppActive(true);
    // Home kept its focus in the background, so the route decides whether an attempt starts here.
    app.timing.onForeground(isHomeRoute);
    app.drawFrame();
    expect(app.records.map(({ flow }) => flow)).toEqual(Array(measured).fill('warm_start'));
  });
});

describe('a sign-in', () => {
  it('is measured by its steps, and does not end before its home is prepared', () => {
    app.timing.startColdAtCurrentJsClock();
    const id = app.timing.startLogin('email');
    expect(completePhases).toHaveBeenCalledWith('superseded');
    app.showHome();
    app.wait(300);
    app.timing.markAuthComplete(id);
    app.timing.classifyLoginCache(true, EPOCH + 99, id);
    // No frame is waiting: home is usable, but none is requested until the preparation is marked.
    app.drawFrame();
    app.wait(200);
    app.timing.markPreparationReady('hit', EPOCH + 99, id);
    app.wait(40);
    app.timing.markNavigationAcknowledged(id);
    // The frame was requested at 600 with the preparation and is drawn at 640, so the record still
    // includes the navigation: 300 + 200 + 40 = 540.
    app.drawFrame();
    expect(app.records).toEqual([
      {
        flow: 're_login',
        duration_ms: 540,
        outcome: 'success',
        start_boundary: 'login_submit',
        cache_status: 'hit',
        measurement_version: 1,
        auth_method: 'email',
        auth_duration_ms: 300,
        preparation_duration_ms: 200,
        navigation_duration_ms: 40,
      },
    ]);
  });

  it.each([
    ['applied at the first submit', true, EPOCH + 100, 'first_login'],
    ['applied before it', true, EPOCH + 99, 're_login'],
    ['of unknown age', true, undefined, 'first_login'],
    ['not usable', false, EPOCH, 'first_login'],
  ])('onto a home %s', (_, hasUsableSnapshot, appliedAt, flow) => {
    // The submit falls on EPOCH + 100, and only a usable home applied strictly before it makes a
    // re_login.
    app.timing.startLogin('google', 'provider_credential');
    app.timing.classifyLoginCache(hasUsableSnapshot, appliedAt);
    app.timing.fail('preparation_failed');
    expect(app.records[0]).toMatchObject({ flow, outcome: 'preparation_failed' });
  });

  it('leaves out the time that the user spends on choosing topics', () => {
    const id = app.timing.startLogin('apple', 'provider_credential');
    app.timing.markAuthComplete(id);
    app.timing.pauseForOnboarding(id);
    app.wait(60_000);
    expect(app.timing.getOriginalSubmitEpoch()).toBe(EPOCH + 100);
    app.timing.onBackground();
    app.timing.onForeground(false);
    expect(app.timing.resumeAfterOnboarding()).toBe(id);
    app.showHome();
    app.wait(80);
    // The wait restarted at 60100 and ends at 60180. The time of authentication is not parked, so
    // the durations that need it are absent.
    app.timing.markPreparationReady('fresh', null, id);
    app.drawFrame();
    expect(app.records).toHaveLength(1);
    expect(app.records[0]).toMatchObject({
      flow: 'first_login',
      duration_ms: 80,
      start_boundary: 'onboarding_complete',
      auth_duration_ms: undefined,
      preparation_duration_ms: undefined,
    });
    expect(app.timing.resumeAfterOnboarding()).toBeUndefined();
  });

  it('takes no word from an attempt that was given up', () => {
    const first = app.timing.startLogin('email');
    const second = app.timing.startLogin('email');
    // The second sign-in replaced the first without a record, and an id other than the running one
    // is ignored.
    app.timing.fail('error', first);
    app.timing.excludeReturnToTalk(first);
    expect(app.records).toEqual([]);
    app.timing.onBackground();
    expect(app.records[0]).toMatchObject({ flow: 'login_unclassified', outcome: 'background' });
    app.timing.fail('error', second);
    expect(app.records).toHaveLength(1);
  });
});
