/** The one listener of the system's app-state events; from here the rest of the app learns of them. */
import { useCallback, useEffect, useRef } from 'react';
import { homeEntryTiming } from '@/analytics/timing/homeEntryTiming';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { NavigationService } from '@/core/navigation/NavigationService';
import { NAV_ROUTES } from '@/core/navigation/routes';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { appState } from '@/platform/appState';
import type { AppState } from '@/platform/appState/types';
import { notificationPermission } from '@/platform/notificationPermission';
import { useCleverTapState } from './state';
import { useClevertap } from './useClevertap';

/** Records a permission that the user changed in the system's settings. Never fails. */
function usePermissionCheck(): (known: boolean | null) => Promise<void> {
  const { needsNotifRuntimePermission, handleNotificationPermission, syncGrantedSubPreferences, updateProperty } =
    useClevertap();
  const isBusy = useRef(false);

  const recordChange = useCallback(
    async (isGranted: boolean) => {
      if (isBusy.current) return;
      isBusy.current = true;
      try {
        await handleNotificationPermission(isGranted);
      } finally {
        isBusy.current = false;
      }
    },
    [handleNotificationPermission],
  );
  const recordFirst = useCallback(
    async (isGranted: boolean) => {
      useCleverTapState.getState().setDeviceNotificationPermission(isGranted);
      updateProperty('MSG-push', isGranted);
      if (isGranted) await syncGrantedSubPreferences();
      else updateProperty('notification_global_state', 'off');
    },
    [syncGrantedSubPreferences, updateProperty],
  );
  return useCallback(
    async (known) => {
      try {
        const isGranted = (await notificationPermission.read()) === 'granted';
        if (known !== null && known !== isGranted) await recordChange(isGranted);
        if (known === null && !needsNotifRuntimePermission) await recordFirst(isGranted);
      } catch (error) {
        ErrorTracker.logError('AppStateProvider.permission', error);
      }
    },
    [needsNotifRuntimePermission, recordChange, recordFirst],
  );
}

/** What was changed while the app was closed shows once the saved record is there. */
function useRestoredPermissionCheck(checkPermission: (known: boolean | null) => Promise<void>): void {
  const rendered = useRef(useCleverTapState.getState().hasDeviceNotificationPermission);
  useEffect(() => {
    const { persist, getState } = useCleverTapState;
    const check = () => {
      const { hasDeviceNotificationPermission: restored } = getState();
      if (restored !== null) void checkPermission(restored);
    };
    if (!persist.hasHydrated()) return persist.onFinishHydration(check);
    if (rendered.current === null) check();
  }, [checkPermission]);
}

export function AppStateProvider() {
  const permission = useCleverTapState((state) => state.hasDeviceNotificationPermission);
  const checkPermission = usePermissionCheck();
  useRestoredPermissionCheck(checkPermission);
  const lastRaw = useRef<AppState | null>(null);
  const lastPublished = useRef<'active' | 'background' | undefined>(undefined);

  useEffect(() => {
    const reportChange = (state: AppState) => {
      if (state === 'active' && lastRaw.current === 'background') {
        homeEntryTiming.onForeground(NavigationService.getCurrentRoute()?.name === NAV_ROUTES.HOME.SCREEN);
      } else if (state === 'background' && lastRaw.current !== 'background') {
        homeEntryTiming.onBackground();
      }
    };
    const take = (state: AppState, isEvent: boolean) => {
      homeEntryTiming.setAppActive(state === 'active');
      if (state === 'active' || state === 'background') {
        if (isEvent) reportChange(state);
        lastRaw.current = state;
      }
      const published = state === 'active' ? 'active' : 'background';
      if (published === lastPublished.current) return;
      lastPublished.current = published;
      useRuntimeStore.getState().setAppState(published);
      void checkPermission(permission);
    };
    const current = appState.current();
    take(current, false);
    if (current === 'background') homeEntryTiming.onBackground();
    return appState.subscribe((state) => take(state, true));
  }, [permission, checkPermission]);
  return null;
}
