// Loaded before the rest of the app, so that its clock starts first: it imports nothing but the recorder of phases.
import { homeColdPhases } from './homeColdPhases';

export type AuthMethod = 'email' | 'google' | 'apple';
export type StartBoundary =
  | 'js_instrumentation_entry'
  | 'login_submit'
  | 'provider_credential'
  | 'onboarding_complete'
  | 'foreground';
export type CacheStatus = 'unknown' | 'hit' | 'fresh' | 'provisional' | 'timeout';
export type HomeEntryOutcome = 'success' | 'background' | 'error' | 'navigation_failed' | 'preparation_failed';

type Flow = 'cold_start' | 'warm_start' | 'login_pending' | 'first_login' | 're_login';

export interface HomeEntryRecord {
  readonly flow: Exclude<Flow, 'login_pending'> | 'login_unclassified';
  readonly duration_ms: number;
  readonly outcome: HomeEntryOutcome;
  readonly start_boundary: StartBoundary;
  readonly cache_status: CacheStatus;
  readonly measurement_version: 1;
  readonly auth_method?: AuthMethod;
  readonly auth_duration_ms?: number;
  readonly preparation_duration_ms?: number;
  readonly navigation_duration_ms?: number;
}

/** Times are milliseconds of the monotonic clock, epochs those of the wall clock. */
interface Attempt {
  flow: Flow;
  readonly start: number;
  readonly boundary: StartBoundary;
  cacheStatus: CacheStatus;
  /** Cold and warm starts. */
  readonly startEpoch?: number;
  /** Sign-ins have these four. */
  readonly originalSubmitEpoch?: number;
  readonly id?: number;
  readonly authMethod?: AuthMethod;
  readonly classificationLocked?: boolean;
  authAt?: number;
  preparationAt?: number;
  navigationAt?: number;
}

/** A sign-in whose user chooses topics or gives a name first. */
type ParkedAttempt = Pick<Attempt, 'originalSubmitEpoch' | 'flow' | 'id' | 'authMethod' | 'classificationLocked'>;

interface Collaborators {
  readonly now: () => number;
  readonly epochNow: () => number;
  readonly requestFrame: (callback: () => void) => void;
  readonly emit: (record: HomeEntryRecord) => void;
  /** Called once: the first time that anybody can use the home screen. */
  readonly onHomeUsable: () => void;
}

const OLDEST_COLD_START_MS = 60_000;

const isSignIn = (flow: Flow): boolean => flow === 'login_pending' || flow === 'first_login' || flow === 're_login';

/** Absent unless both times are known. A clock that went back gives 0. */
function elapsed(from: number | undefined, to: number | undefined): number | undefined {
  return from === undefined || to === undefined ? undefined : Math.max(0, Math.round(to - from));
}

const applied = (snapshotAppliedAt: number | null | undefined): snapshotAppliedAt is number =>
  typeof snapshotAppliedAt === 'number';

/**
 * Measures how long somebody waits for a home screen that can be used: after the start of the app, a return to it, or a
 * sign-in. Views report what they show; reports about an attempt that is over do nothing.
 */
export function createHomeEntryTiming({ now, epochNow, requestFrame, emit, onHomeUsable }: Collaborators) {
  /** The last three have to say that they are hidden: until then one of them may still be about to show. */
  const gate = {
    isForeground: true,
    isAppActive: true,
    isHomeFocused: false,
    isContentReady: false,
    isOverlayVisible: undefined as boolean | undefined,
    isSplashVisible: undefined as boolean | undefined,
    isErrorVisible: undefined as boolean | undefined,
  };
  let active: Attempt | undefined;
  let parked: ParkedAttempt | undefined;
  let lastId = 0;
  let generation = 0;
  let isFramePending = false;
  let wasHomeUsable = false;
  let visibleCacheAppliedAt: number | undefined;

  const isHomeUsable = (): boolean =>
    gate.isForeground &&
    gate.isAppActive &&
    gate.isHomeFocused &&
    gate.isContentReady &&
    gate.isOverlayVisible === false &&
    gate.isSplashVisible === false &&
    gate.isErrorVisible === false;

  /** A check that waits for its frame finds that it came too late. */
  const invalidate = () => {
    generation += 1;
    isFramePending = false;
  };

  const concerns = (id: number | undefined): boolean => id === undefined || active?.id === id;

  const finish = (outcome: HomeEntryOutcome) => {
    if (!active) return;
    const end = now();
    const { flow, start, boundary, cacheStatus, authMethod, authAt, preparationAt, navigationAt } = active;
    active = undefined;
    invalidate();
    const isFromSubmit = boundary === 'login_submit' || boundary === 'provider_credential';
    emit({
      flow: flow === 'login_pending' ? 'login_unclassified' : flow,
      duration_ms: Math.max(0, Math.round(end - start)),
      outcome,
      start_boundary: boundary,
      cache_status: cacheStatus,
      measurement_version: 1,
      auth_method: authMethod,
      auth_duration_ms: isFromSubmit ? elapsed(start, authAt) : undefined,
      preparation_duration_ms: elapsed(authAt, preparationAt),
      navigation_duration_ms: elapsed(preparationAt, navigationAt),
    });
    if (flow === 'cold_start') {
      homeColdPhases.complete(outcome === 'success' || outcome === 'background' ? outcome : 'error', end);
    }
  };

  const isWaitingForPreparation = ({ flow, preparationAt }: Attempt): boolean =>
    flow === 'login_pending' || (isSignIn(flow) && preparationAt === undefined);

  /** What is ready now is usable once it is drawn. */
  const scheduleIfReady = () => {
    if (!isHomeUsable() || isFramePending) return;
    if (active ? isWaitingForPreparation(active) : wasHomeUsable) return;
    isFramePending = true;
    generation += 1;
    const own = generation;
    requestFrame(() => {
      if (own !== generation) return;
      isFramePending = false;
      if (!isHomeUsable()) return;
      if (!wasHomeUsable) {
        wasHomeUsable = true;
        onHomeUsable();
      }
      finish('success');
    });
  };

  const setGate = <K extends keyof typeof gate>(input: K, value: (typeof gate)[K]) => {
    gate[input] = value;
    if (isHomeUsable()) scheduleIfReady();
    else invalidate();
  };

  const startCold = (start: number, boundary: StartBoundary) => {
    const time = now();
    const isPlausible = Number.isFinite(start) && start <= time && time - start < OLDEST_COLD_START_MS;
    active = {
      flow: 'cold_start',
      start: isPlausible ? start : time,
      boundary: isPlausible ? boundary : 'js_instrumentation_entry',
      cacheStatus: 'unknown',
      startEpoch: epochNow(),
    };
    scheduleIfReady();
  };

  const classifyLoginCache = (hasUsableSnapshot: boolean, snapshotAppliedAt?: number | null, id?: number) => {
    if (!active || !isSignIn(active.flow) || !concerns(id)) return;
    if (active.preparationAt !== undefined || active.classificationLocked) return;
    const wasThereBefore =
      hasUsableSnapshot && applied(snapshotAppliedAt) && snapshotAppliedAt < (active.originalSubmitEpoch ?? 0);
    active.flow = wasThereBefore ? 're_login' : 'first_login';
  };

  const pauseForOnboarding = (id?: number) => {
    if (!concerns(id)) return;
    if (active?.flow === 'cold_start') {
      active = undefined;
      homeColdPhases.complete('cancelled');
    } else if (active && isSignIn(active.flow)) {
      const { flow, originalSubmitEpoch = epochNow(), authMethod } = active;
      parked = {
        originalSubmitEpoch,
        flow: flow === 're_login' ? 're_login' : 'first_login',
        id: active.id,
        authMethod,
        classificationLocked: flow !== 'login_pending',
      };
      active = undefined;
    }
    invalidate();
  };

  return {
    startCold,
    /** Answers with the clock's reading. */
    startColdAtCurrentJsClock(): number {
      const reading = now();
      startCold(reading, 'js_instrumentation_entry');
      return reading;
    },
    /** Answers with the attempt's id, which travels with the request. */
    startLogin(authMethod: AuthMethod, boundary: StartBoundary = 'login_submit'): number {
      if (active?.flow === 'cold_start') homeColdPhases.complete('superseded');
      parked = undefined;
      lastId += 1;
      active = {
        flow: 'login_pending',
        start: now(),
        boundary,
        cacheStatus: 'unknown',
        originalSubmitEpoch: epochNow(),
        id: lastId,
        authMethod,
      };
      invalidate();
      return lastId;
    },
    markAuthComplete(id?: number): void {
      if (active?.flow === 'login_pending' && concerns(id)) active.authAt = now();
    },
    /** Whether the account's home was there before the sign-in began. */
    classifyLoginCache,
    markPreparationReady(cacheStatus: CacheStatus, snapshotAppliedAt?: number | null, id?: number): void {
      if (!active || active.flow === 'warm_start' || !concerns(id)) return;
      if (active.flow === 'login_pending') classifyLoginCache(cacheStatus === 'hit', snapshotAppliedAt, id);
      active.cacheStatus = cacheStatus;
      active.preparationAt = now();
      scheduleIfReady();
    },
    markNavigationAcknowledged(id?: number): void {
      if (active && concerns(id)) active.navigationAt = now();
      scheduleIfReady();
    },
    /** The time that the user spends on a name or on topics is not waiting. */
    pauseForOnboarding,
    resumeAfterOnboarding(): number | undefined {
      if (!parked) return undefined;
      active = { ...parked, start: now(), boundary: 'onboarding_complete', cacheStatus: 'unknown' };
      parked = undefined;
      scheduleIfReady();
      return active.id;
    },
    /** The sign-in ends on a talk, not on the home screen. */
    excludeReturnToTalk(id?: number): void {
      if (!concerns(id)) return;
      active = undefined;
      parked = undefined;
      invalidate();
    },
    fail(outcome: HomeEntryOutcome, id?: number): void {
      if (concerns(id)) finish(outcome);
    },
    onBackground(): void {
      gate.isForeground = false;
      invalidate();
      finish('background');
    },
    onForeground(isHomeRoute: boolean): void {
      const wasBackground = !gate.isForeground;
      gate.isForeground = true;
      if (wasBackground && isHomeRoute && gate.isHomeFocused && !active) {
        active = {
          flow: 'warm_start',
          start: now(),
          boundary: 'foreground',
          cacheStatus: visibleCacheAppliedAt === undefined ? 'provisional' : 'hit',
          startEpoch: epochNow(),
        };
      }
      scheduleIfReady();
    },
    setAppActive: (isActive: boolean) => setGate('isAppActive', isActive),
    setHomeFocused: (isFocused: boolean) => setGate('isHomeFocused', isFocused),
    setHomeContentReady: (isReady: boolean) => setGate('isContentReady', isReady),
    setGlobalOverlayVisible: (isVisible: boolean) => setGate('isOverlayVisible', isVisible),
    setSplashVisible: (isVisible: boolean) => setGate('isSplashVisible', isVisible),
    setAvailabilityErrorVisible: (isVisible: boolean) => setGate('isErrorVisible', isVisible),
    /** When the home that is on the screen was prepared; nothing while it is a makeshift one. */
    annotateVisibleHomeCache(snapshotAppliedAt?: number | null): void {
      visibleCacheAppliedAt = snapshotAppliedAt ?? undefined;
      if (active?.flow !== 'cold_start' && active?.flow !== 'warm_start') return;
      if (visibleCacheAppliedAt === undefined) active.cacheStatus = 'provisional';
      else active.cacheStatus = visibleCacheAppliedAt < (active.startEpoch ?? 0) ? 'hit' : 'fresh';
    },
    /** Somebody who has to sign in first is not waiting for home. */
    cancelColdForHumanRoute(): void {
      if (active?.flow === 'cold_start') pauseForOnboarding();
    },
    /** When the user first submitted the sign-in that runs or waits. */
    getOriginalSubmitEpoch: (): number | undefined => active?.originalSubmitEpoch ?? parked?.originalSubmitEpoch,
  };
}

let emitRecord: Collaborators['emit'] = () => {};
let reportHomeUsable: Collaborators['onHomeUsable'] = () => {};

/** Where measurements go. The clock starts long before that is known. */
export function configureHomeEntryTiming(
  emit: Collaborators['emit'],
  onHomeUsable: Collaborators['onHomeUsable'],
): void {
  emitRecord = emit;
  reportHomeUsable = onHomeUsable;
}

export const homeEntryTiming = createHomeEntryTiming({
  now: () => globalThis.performance?.now() ?? Date.now(),
  epochNow: () => Date.now(),
  requestFrame: (callback) => void requestAnimationFrame(callback),
  emit: (record) => emitRecord(record),
  onHomeUsable: () => reportHomeUsable(),
});
