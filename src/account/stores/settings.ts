import { create, type StateCreator } from 'zustand';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { toError } from '@/core/toError';
import { carryOverInto, readThroughStorage } from './legacy';
import { persist } from './persist';
import { isRecord } from './recordStorage';
import { userFlows } from './userFlows';

export type AppTheme = 'light' | 'dark';
export type VideoResolution = 'HD' | 'SD';

export interface NotificationSettings {
  /** null only in settings of an earlier release; the same holds for `allTalks`. */
  readonly newRecommendations: boolean | null;
  /** "Daily", "Trending", "Weekly" or "Opted out". */
  readonly allTalks: string | null;
  readonly speakerUpdates: null;
  readonly newRecommendationsTimestamp?: number;
  readonly allTalksTimestamp?: number;
}

export interface UserSettings {
  readonly appTheme: AppTheme;
  /** Whether downloads may use a metered connection. */
  readonly cellularDownloads: boolean;
  readonly videoResolution: VideoResolution;
  /** "off" or a language code. */
  readonly preferredSubtitleLanguage: string;
  readonly preferredSubtitleLanguageTimestamp?: number;
  /** "off" (never chosen), "system" or a locale code. */
  readonly appLocale: string;
  readonly autoplay: boolean;
  readonly subtitledTalksOnly: boolean;
  readonly homepageToggleTooltipDismissed: boolean;
  readonly notifications: NotificationSettings;
}

/** The user's app settings, read-only at every depth: they change through the setters alone. */
export interface UserSettingsState extends UserSettings {
  /** Other values than "light" and "dark" change nothing. */
  appThemeSet(theme: string): void;
  /** Other values than "HD" and "SD" change nothing. */
  setVideoResolution(resolution: string): void;
  cellularDownloadsSet(value: boolean): void;
  autoplaySet(value: boolean): void;
  appLocaleSet(value: string): void;
  subtitledTalksOnlySet(value: unknown): void;
  homepageToggleTooltipDismissedSet(value: unknown): void;
  /** The time of the choice is now unless given; the same holds for the next two. */
  setPreferredSubtitleLanguage(code: string, timestamp?: number): void;
  setNotificationsPersonalRecommendation(value: boolean, timestamp?: number): void;
  setNotificationsNewOnVyk(value: string, timestamp?: number): void;
}

export const DEFAULT_USER_SETTINGS: UserSettings = {
  appTheme: 'dark',
  cellularDownloads: true,
  videoResolution: 'HD',
  preferredSubtitleLanguage: 'off',
  appLocale: 'off',
  autoplay: true,
  subtitledTalksOnly: false,
  homepageToggleTooltipDismissed: false,
  notifications: { newRecommendations: true, allTalks: 'Trending', speakerUpdates: null },
};

const syncing = new Set<string>();

/** Refreshes the people properties of analytics in the background, one run at a time for each setter. */
export function syncSettingsAnalytics(setting: string): void {
  if (syncing.has(setting)) return;
  syncing.add(setting);
  const sync = async () => userFlows.syncAnalyticsProfile();
  sync()
    .catch((error: unknown) => {
      const context = { sync: 'userSettingsAnalytics', setting };
      ErrorTracker.logError(toError(error), { context });
    })
    .finally(() => syncing.delete(setting));
}

function deepFreeze<T>(value: T): T {
  if (typeof value === 'object' && value !== null && !Object.isFrozen(value)) {
    Object.freeze(value);
    Object.values(value).forEach(deepFreeze);
  }
  return value;
}

/** Every state that the store publishes is frozen to its last record, also one set from outside. */
function frozen<S extends object>(creator: StateCreator<S>): StateCreator<S> {
  return (_set, get, api) => {
    const publish = api.setState;
    api.setState = (change) => {
      const changed = typeof change === 'function' ? change(get()) : change;
      publish(deepFreeze({ ...get(), ...changed }), true);
    };
    return deepFreeze(creator(api.setState, get, api));
  };
}

const store = create<UserSettingsState>()(
  frozen((set, get) => ({
    ...DEFAULT_USER_SETTINGS,
    appThemeSet(theme) {
      if (theme === 'light' || theme === 'dark') set({ appTheme: theme });
      syncSettingsAnalytics('appThemeSet');
    },
    setVideoResolution(resolution) {
      if (resolution === 'HD' || resolution === 'SD') set({ videoResolution: resolution });
      syncSettingsAnalytics('setVideoResolution');
    },
    cellularDownloadsSet(cellularDownloads) {
      set({ cellularDownloads });
      syncSettingsAnalytics('cellularDownloadsSet');
    },
    autoplaySet(autoplay) {
      set({ autoplay });
      syncSettingsAnalytics('autoplaySet');
    },
    appLocaleSet(appLocale) {
      set({ appLocale });
      syncSettingsAnalytics('appLocaleSet');
    },
    subtitledTalksOnlySet: (value) => set({ subtitledTalksOnly: Boolean(value) }),
    homepageToggleTooltipDismissedSet: (value) => set({ homepageToggleTooltipDismissed: Boolean(value) }),
    setPreferredSubtitleLanguage(preferredSubtitleLanguage, timestamp) {
      set({ preferredSubtitleLanguage, preferredSubtitleLanguageTimestamp: timestamp || Date.now() });
      syncSettingsAnalytics('setPreferredSubtitleLanguage');
    },
    setNotificationsPersonalRecommendation(newRecommendations, timestamp) {
      const newRecommendationsTimestamp = timestamp || Date.now();
      set({ notifications: { ...get().notifications, newRecommendations, newRecommendationsTimestamp } });
      syncSettingsAnalytics('setNotificationsPersonalRecommendation');
    },
    setNotificationsNewOnVyk(allTalks, timestamp) {
      set({ notifications: { ...get().notifications, allTalks, allTalksTimestamp: timestamp || Date.now() } });
      syncSettingsAnalytics('setNotificationsNewOnVyk');
    },
  })),
);

const STORAGE_KEY = 'user-settings-storage';
const LEGACY_SLICE = 'userSettings';

/** Nothing can be drawn in any other, and the earlier release may have left one. */
const themeOf = (stored: unknown): AppTheme => (stored === 'light' ? 'light' : 'dark');

function fromLegacySettings(slice: Readonly<Record<string, unknown>>): UserSettings {
  const notifications = isRecord(slice.notifications) ? slice.notifications : {};
  return {
    ...DEFAULT_USER_SETTINGS,
    ...slice,
    appTheme: themeOf(slice.appTheme),
    notifications: { ...DEFAULT_USER_SETTINGS.notifications, ...notifications },
  };
}

export const useUserSettingsStore = persist(store, {
  storage: readThroughStorage(STORAGE_KEY, LEGACY_SLICE, (slice) => ({ ...fromLegacySettings(slice) })),
  merge: (saved, early) => ({ ...saved, appTheme: themeOf(saved.appTheme), ...early }),
});

/** Takes the earlier release's settings over, where that hasn't happened yet. */
export function carryOverLegacyUserSettings(): Promise<void> {
  return carryOverInto(useUserSettingsStore, LEGACY_SLICE, STORAGE_KEY, fromLegacySettings);
}
