/** The one listener of the system's app-state events; from here the rest of the app learns of them. */
import { useCallback, useEffect, useRef } from 'react';
import { homeEntryTiming } from '@/analytics/timing/homeEntryTiming';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { NavigationService } from '@/core/navigation/NavigationService';
import { NAV_ROUTES } from '@/core/navigation/routes';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { appState } from '@/platform/appState';
import type { AppState } from '@/platform/appState/types';
import { useCleverTapState } from './cleverTapState';
import { isNotificationPermissionGranted } from './devicePermission';
import { deriveGlobalState, useClevertap } from './useClevertap';

/** Records a permission that the user changed in the system's settings. */
function usePermissionCheck(): (known: boolean | null) => Promise<void> {
  const clevertap = useClevertap();
  const isBusy = useRef(false);
  return useCallback(
    async (known) => {
      const isGranted = await isNotificationPermissionGranted();
      if (known !== null) {
        if (known === isGranted || isBusy.current) return;
        isBusy.current = true;
        try {
          await clevertap.handleNotificationPermission(isGranted);
        } finally {
          isBusy.current = false;
        }
      } else if (!clevertap.needsNotifRuntimePermission) {
        useCleverTapState.getState().setDeviceNotificationPermission(isGranted);
        clevertap.updateProperty('MSG-push', isGranted);
        if (isGranted) await clevertap.syncGrantedSubPreferences();
        else {
          const none = { newsUpdates: false, personalizedRecs: false };
          clevertap.updateProperty('notification_global_state', deriveGlobalState(false, none));
        }
      }
    },
    [clevertap],
  );
}

export function AppStateProvider() {
  const permission = useCleverTapState((state) => state.hasDeviceNotificationPermission);
  const checkPermission = usePermissionCheck();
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
      checkPermission(permission).catch((error) => ErrorTracker.logError('AppStateProvider.permission', error));
    };
    const current = appState.current();
    take(current, false);
    if (current === 'background') homeEntryTiming.onBackground();
    return appState.subscribe((state) => take(state, true));
  }, [permission, checkPermission]);
  return null;
}
