/** The one listener of the system's app-state events; from here the rest of the app learns of them. */
import { useEffect, useRef } from 'react';
import { homeEntryTiming } from '@/analytics/timing/homeEntryTiming';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { NavigationService } from '@/core/navigation/NavigationService';
import { NAV_ROUTES } from '@/core/navigation/routes';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { appState } from '@/platform/appState';
import type { AppState } from '@/platform/appState/types';
import { notificationPermission } from '@/platform/notificationPermission';
import { useCleverTapState } from './state';
import { clevertap } from './useClevertap';

let isRecording = false;

async function recordChange(isGranted: boolean): Promise<void> {
  if (isRecording) return;
  isRecording = true;
  await clevertap.handleNotificationPermission(isGranted).finally(() => {
    isRecording = false;
  });
}

/** On a phone that never asks: the app is told of the permission without any answer of the user's. */
async function recordFirst(isGranted: boolean): Promise<void> {
  useCleverTapState.getState().setDeviceNotificationPermission(isGranted);
  clevertap.updateProperty('MSG-push', isGranted);
  if (isGranted) await clevertap.syncGrantedSubPreferences();
  else clevertap.updateProperty('notification_global_state', 'off');
}

/** Records a permission that the user changed in the system's settings. Never fails. */
async function checkDeviceNotificationPermission(): Promise<void> {
  try {
    const isGranted = (await notificationPermission.read()) === 'granted';
    // Until then a permission that was recorded long ago looks like one that nobody knows.
    if (!useCleverTapState.persist.hasHydrated()) return;
    const known = useCleverTapState.getState().hasDeviceNotificationPermission;
    if (known === null && !clevertap.needsNotifRuntimePermission) await recordFirst(isGranted);
    if (known !== null && known !== isGranted) await recordChange(isGranted);
  } catch (error) {
    ErrorTracker.logError('AppStateProvider.permission', error);
  }
}

export function AppStateProvider() {
  const lastRaw = useRef<AppState | null>(null);
  const lastPublished = useRef<'active' | 'background' | undefined>(undefined);

  // What was changed while the app was closed shows once the saved record is there.
  useEffect(() => useCleverTapState.persist.onFinishHydration(checkDeviceNotificationPermission), []);

  useEffect(() => {
    const reportChange = (state: AppState) => {
      if (state === 'active' && lastRaw.current === 'background') {
        homeEntryTiming.onForeground(NavigationService.getCurrentRoute()?.name === NAV_ROUTES.HOME.SCREEN);
      } else if (state === 'background' && lastRaw.current !== 'background') {
        homeEntryTiming.onBackground();
      }
    };
    const setAppState = (state: AppState, isEvent: boolean) => {
      homeEntryTiming.setAppActive(state === 'active');
      if (state === 'active' || state === 'background') {
        if (isEvent) reportChange(state);
        lastRaw.current = state;
      }
      const published = state === 'active' ? 'active' : 'background';
      if (published === lastPublished.current) return;
      lastPublished.current = published;
      useRuntimeStore.getState().setAppState(published);
      void checkDeviceNotificationPermission();
    };
    const current = appState.current();
    setAppState(current, false);
    if (current === 'background') homeEntryTiming.onBackground();
    return appState.subscribe((state) => setAppState(state, true));
  }, []);
  return null;
}
