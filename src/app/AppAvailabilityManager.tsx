/*
 * Holds back the app's screens until saved state is restored and the user carry-over has finished,
 * and covers them with a loading overlay meanwhile. Readiness passes through a chain of effects:
 * restored or forced, then carried over, then the open event, then the request for start-up. A
 * timer forces the first step if it never comes.
 */
import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useUserStore } from '@/account/stores/user';
import { homeEntryTiming } from '@/analytics/timing/homeEntryTiming';
import { useAppAvailabilityStore } from '@/core/stores/appAvailabilityStore';
import { fillParent } from '@/ui/fillParent';
import { OfflineToaster } from '@/ui/OfflineToaster';
import { ContentLoading } from './ContentLoading';
import { logAppOpenEventOnce } from './startup/appOpenEvent';
import { waitForStartupUserCarryOver } from './startup/userCarryOver';

// Above the limit of the hydration gate: this is for a gate that never opens.
const REHYDRATION_FALLBACK_MS = 7_000;

const styles = StyleSheet.create({
  container: { ...fillParent, justifyContent: 'center' },
  content: fillParent,
});

/** True once the saved state is there, or has been given up. Asks for start-up then, once. */
function useIsContentReady(): boolean {
  const hasRehydrated = useAppAvailabilityStore((state) => state.hasRehydrated === true);
  const [isReady, setIsReady] = useState(false);
  const [isForced, setIsForced] = useState(false);
  const isStartupRequested = useRef(false);

  useEffect(() => {
    // Being forced opens only this first step; the carry-over is still awaited.
    if (isReady || !(hasRehydrated || isForced)) return;
    // If a dependency changes or the component goes while the wait runs, its result is dropped, so
    // an outdated wait neither logs nor opens the gate.
    let isSuperseded = false;
    waitForStartupUserCarryOver().then(() => {
      if (isSuperseded) return;
      // Read after the carry-over, so that the event reflects the user as it left them.
      logAppOpenEventOnce(!useUserStore.getState().isAuthenticated);
      setIsReady(true);
    });
    return () => {
      isSuperseded = true;
    };
  }, [isReady, hasRehydrated, isForced]);

  useEffect(() => {
    if (!isReady || isStartupRequested.current) return;
    isStartupRequested.current = true;
    useAppAvailabilityStore.getState().appShouldStartUp();
  }, [isReady]);

  useEffect(() => {
    const timer = setTimeout(() => {
      // The timer is set once and would see only the state of the first render; the ref tells how
      // things stand now.
      if (isStartupRequested.current) return;
      console.warn('[AppAvailabilityManager] Startup fallback triggered after rehydration timeout.');
      useAppAvailabilityStore.getState().appRehydrated();
      setIsForced(true);
    }, REHYDRATION_FALLBACK_MS);
    return () => clearTimeout(timer);
  }, []);
  return isReady;
}

/** The gate between the root services and the app's screens. */
export function AppAvailabilityManager({ children }: { readonly children: ReactNode }) {
  const isReady = useIsContentReady();
  const isGathering = useAppAvailabilityStore((state) => state.isGathering);
  useLayoutEffect(() => homeEntryTiming.setAvailabilityErrorVisible(false), []);
  // The children are mounted as soon as the gate is open, but stay covered for as long as the
  // store still reports gathering.
  return (
    <View style={styles.container}>
      <View style={styles.content}>
        {isReady && children}
        <OfflineToaster />
      </View>
      <ContentLoading isGathering={isGathering || !isReady} trackHomeEntryOverlay />
    </View>
  );
}
