// not built yet: the recorder of cold-start phases; it is switched off in this build anyway.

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

export const homeColdPhases = {
  start(_origin: number): void {},
  mark(_phase: HomeColdPhase): void {},
  complete(_outcome: 'success' | 'background' | 'error' | 'superseded' | 'cancelled', _endTime?: number): void {},
  reset(): void {},
};
