/*
 * Gathers stores and services in one object and puts it on the global object as __app, except in
 * production. The entries are the very instances the app uses, so a change made through them acts
 * on the running app.
 */
import { useDownloadStore } from '@/account/stores/downloads';
import { usePodcastInfoStore, useVideosProgressStore } from '@/account/stores/progress';
import { useUserSettingsStore } from '@/account/stores/settings';
import { useUserStore } from '@/account/stores/user';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { NavigationService } from '@/core/navigation/NavigationService';
import { getHomePreparationState } from '@/homeContent/homePreparation';
import { useCleverTapState } from '@/notifications/state';
import { facts } from '@/platform/facts';

const access = {
  user: useUserStore,
  settings: useUserSettingsStore,
  podcasts: usePodcastInfoStore,
  videosProgress: useVideosProgressStore,
  downloads: useDownloadStore,
  navigation: NavigationService,
  errorTracker: ErrorTracker,
  home: getHomePreparationState,
  notifications: useCleverTapState,
} as const;

declare global {
  interface Window {
    /** For tests and people at the console of any build but production's. */
    readonly __app: typeof access;
  }
}

// The type is declared for every build, but in production the value is missing, so app code must
// not depend on it.
if (!facts.facts.isProduction) Object.assign(globalThis, { __app: access });
