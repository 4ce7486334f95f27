import { create } from 'zustand';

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

export const useUserSettingsStore = create<UserSettingsState>()((set, get) => ({
  ...DEFAULT_USER_SETTINGS,
  appThemeSet(theme) {
    if (theme === 'light' || theme === 'dark') set({ appTheme: theme });
  },
  setVideoResolution(resolution) {
    if (resolution === 'HD' || resolution === 'SD') set({ videoResolution: resolution });
  },
  cellularDownloadsSet: (cellularDownloads) => set({ cellularDownloads }),
  autoplaySet: (autoplay) => set({ autoplay }),
  appLocaleSet: (appLocale) => set({ appLocale }),
  subtitledTalksOnlySet: (value) => set({ subtitledTalksOnly: Boolean(value) }),
  homepageToggleTooltipDismissedSet: (value) => set({ homepageToggleTooltipDismissed: Boolean(value) }),
  setPreferredSubtitleLanguage: (preferredSubtitleLanguage, timestamp) =>
    set({ preferredSubtitleLanguage, preferredSubtitleLanguageTimestamp: timestamp || Date.now() }),
  setNotificationsPersonalRecommendation: (newRecommendations, timestamp) =>
    set({
      notifications: {
        ...get().notifications,
        newRecommendations,
        newRecommendationsTimestamp: timestamp || Date.now(),
      },
    }),
  setNotificationsNewOnVyk: (allTalks, timestamp) =>
    set({ notifications: { ...get().notifications, allTalks, allTalksTimestamp: timestamp || Date.now() } }),
}));
