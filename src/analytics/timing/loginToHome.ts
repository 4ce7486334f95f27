/*
 * Builds the one login-to-home tracker that the app shares, by handing it the real clock, stores,
 * timers, analytics and error tracker. The tracker keeps the current attempt to itself, so every
 * caller of the three exported functions works on the same one. The context is read from the
 * stores as an attempt starts; the network type is read again as it ends.
 */
import { Analytics } from '@/analytics/Analytics';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { NavigationService } from '@/core/navigation/NavigationService';
import { useOnboardWorkflowStore } from '@/core/onboarding';
import { useAppAvailabilityStore } from '@/core/stores/appAvailabilityStore';
import { getRuntimeStore, useRuntimeStore } from '@/core/stores/runtimeStore';
import type { LoginContext } from './loginAttempt';
import { createLoginToHomeTracker } from './loginToHomeTracker';

let attempts = 0;

function readContext(): LoginContext {
  const { isInside, hasStartedUp } = useAppAvailabilityStore.getState();
  const { networkType, cellularGeneration, isConnected } = getRuntimeStore();
  return {
    launchContext: isInside > 0 ? 'in_session' : 'cold_start',
    msSinceAppStart: hasStartedUp > 0 ? Date.now() - hasStartedUp : undefined,
    entryRoute: NavigationService.getCurrentRoute()?.name ?? 'unknown',
    onboardingVariant: useOnboardWorkflowStore.getState().variant ?? 'none',
    networkType,
    cellularGeneration,
    isConnected: isConnected === undefined ? 'unknown' : isConnected ? 'true' : 'false',
  };
}

function subscribeAppState(listener: (state: string) => void): () => void {
  // The store tells of changes to other fields, too. Comparing with the last known state lets only
  // a real change of appState through to the listener.
  let known = getRuntimeStore().appState;
  return useRuntimeStore.subscribe(({ appState }) => {
    if (appState === known) return;
    known = appState;
    listener(appState);
  });
}

const tracker = createLoginToHomeTracker({
  now: Date.now,
  newAttemptId() {
    // The count keeps two attempts apart that begin within the same millisecond; the time keeps
    // apart those of different runs, where the count begins again at 1.
    attempts += 1;
    return `${Date.now().toString(36)}-${attempts}`;
  },
  readContext,
  readNetworkType: () => getRuntimeStore().networkType,
  logEvent: (name, properties) => Analytics.logEvent(name, properties),
  recordSpan: ErrorTracker.recordSpan,
  leaveBreadcrumb: (message, data) => ErrorTracker.leaveBreadcrumb(message, data, 'LOGIN_TO_HOME'),
  logError: (tag, error) => ErrorTracker.logError(tag, error),
  subscribeAppState,
  setTimer: (callback, ms) => setTimeout(callback, ms),
  clearTimer: (timer) => clearTimeout(timer),
});

export const startLoginToHome = tracker.start;
export const markLoginToHome = tracker.mark;
export const endLoginToHome = tracker.end;
