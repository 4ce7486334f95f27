// Loaded once, before the first drawing: from here on saved state leads to start-up, and the app state is followed.
import { syncAnalyticsProfile } from '@/account/flows/analyticsProfile';
import { useDownloadStore } from '@/account/stores/downloads';
import { usePodcastInfoStore, useVideosProgressStore } from '@/account/stores/progress';
import { useUserSettingsStore } from '@/account/stores/settings';
import { useUserStore } from '@/account/stores/user';
import { homeColdPhases } from '@/analytics/timing/homeColdPhases';
import { useAppAvailabilityStore } from '@/core/stores/appAvailabilityStore';
import { setStartupHandlers } from '@/core/stores/startupHandlers';
import { languages } from '@/i18n/catalogues';
import { resolveAppLocale } from '@/i18n/LocaleProvider';
import { useCleverTapState } from '@/notifications/state';
import { initialization, startup, subscribeAppStateTransitions } from './handlers';
import { createHydrationGate } from './hydrationGate';

setStartupHandlers({ initialization, startup, syncAnalyticsProfile });

createHydrationGate([
  useUserStore,
  useUserSettingsStore,
  usePodcastInfoStore,
  useVideosProgressStore,
  useDownloadStore,
  useCleverTapState,
])
  // Only now is it known which language the first screen speaks.
  .promise.then(() => languages.load(resolveAppLocale(useUserSettingsStore.getState().appLocale)))
  .then(() => {
    homeColdPhases.mark('persist_rehydrated');
    useAppAvailabilityStore.getState().appRehydrated();
  });

subscribeAppStateTransitions();
