/*
 * Sets up a home arrival tracker for the start of the app and exports its operations, the mark for
 * a rendered home with its attributes already filled in.
 */
import { createHomeArrivalTracker } from './homeArrivalTracker';

export const STARTUP_TO_HOME_SPAN = 'AppStartupToHome';
export const STARTUP_ABANDON_ATTRIBUTE = 'abandon_reason';
export const STARTUP_ABANDON_REASON = 'backgrounded_before_home';

const tracker = createHomeArrivalTracker({
  spanName: STARTUP_TO_HOME_SPAN,
  abandonAttribute: STARTUP_ABANDON_ATTRIBUTE,
  abandonReason: STARTUP_ABANDON_REASON,
  latchDoneWhenIdle: true,
  spanOptions: () => undefined,
});

/**
 * Callers use these without the tracker in front, so neither may rely on `this`.
 */
export const armStartupAbandonTracker = tracker.arm;
export const beginStartupExternalFlow = tracker.beginExternalFlow;

export const markStartupHomeRendered = (): void =>
  tracker.markHomeRendered({ first_screen: 'home', content_readiness: 'rendered' });
