export type HomeColdPhase =
  | 'index_imports_finished'
  | 'app_first_render'
  | 'persist_rehydrated'
  | 'startup_started'
  | 'global_loading_shown'
  | 'authenticated_fetch_started'
  | 'authenticated_fetch_finished'
  | 'cache_checked'
  | 'navigation_reset_requested'
  | 'global_loading_hidden'
  | 'global_overlay_released'
  | 'splash_released'
  | 'onboarded_mounted'
  | 'home_focused'
  | 'home_content_ready';

export type ColdPhasesOutcome = 'success' | 'background' | 'error' | 'superseded' | 'cancelled';

export interface ColdPhasesRecord {
  readonly measurement_version: 1;
  readonly start_boundary: 'js_instrumentation_entry';
  readonly outcome: ColdPhasesOutcome;
  readonly duration_ms: number;
  /** When each phase was first reached, in the order in which that happened. */
  readonly offsets_ms: Readonly<Partial<Record<HomeColdPhase, number>>>;
}

export interface HomeColdPhases {
  /** Opens a record; an open one is dropped. All times are milliseconds of the monotonic clock. */
  start(origin: number): void;
  /** The first mark of a phase holds. */
  mark(phase: HomeColdPhase): void;
  complete(outcome: ColdPhasesOutcome, endTime?: number): void;
  reset(): void;
}

interface Options {
  readonly now: () => number;
  readonly emit: (record: ColdPhasesRecord) => void;
  readonly enabled: boolean;
}

/** Notes how long after the start of the app each step of the start-up was reached. */
export function createHomeColdPhases({ now, emit, enabled }: Options): HomeColdPhases {
  let open: { readonly origin: number; readonly offsets: Map<HomeColdPhase, number> } | undefined;
  /** Absent for a time that can't be: before the origin, or none at all. */
  const sinceOrigin = (time: number): number | undefined =>
    open && Number.isFinite(time) && time >= open.origin ? Math.round(time - open.origin) : undefined;

  return {
    start(origin) {
      if (enabled && Number.isFinite(origin)) open = { origin, offsets: new Map() };
    },
    mark(phase) {
      if (!enabled || !open || open.offsets.has(phase)) return;
      const offset = sinceOrigin(now());
      if (offset !== undefined) open.offsets.set(phase, offset);
    },
    complete(outcome, endTime) {
      if (!enabled || !open) return;
      const duration = sinceOrigin(endTime ?? now());
      const { offsets } = open;
      open = undefined;
      if (duration === undefined) return;
      emit({
        measurement_version: 1,
        start_boundary: 'js_instrumentation_entry',
        outcome,
        duration_ms: duration,
        offsets_ms: Object.fromEntries(offsets),
      });
    },
    reset() {
      open = undefined;
    },
  };
}

/** Switched off: to be turned on by a developer who looks into a slow start. */
export const homeColdPhases = createHomeColdPhases({
  now: () => globalThis.performance?.now() ?? Date.now(),
  emit: (record) => console.log('[HOME_COLD_PHASES]', JSON.stringify(record)),
  enabled: false,
});
