/** What this device is known to allow, and what its user wants to hear about. */
import { create } from 'zustand';
import { persist } from '@/account/stores/persist';
import { recordStorage } from '@/account/stores/recordStorage';

interface CleverTapFlags {
  /** The app's record of the system's permission; null while undetermined, from Android 13 on also while unasked. */
  readonly hasDeviceNotificationPermission: boolean | null;
  /** Home may still invite to notifications; false for good once any answer was handled. */
  readonly showNotificationBanner: boolean;
  readonly notificationBannerShownOnce: boolean;
  /** Whose profile at the messaging service this device uses, by the profile's `id`; null before the first sign-in. */
  readonly account: string | null;
}

interface CleverTapState extends CleverTapFlags {
  setDeviceNotificationPermission(value: boolean | null): void;
  setShowNotificationBanner(value: boolean): void;
  setNotificationBannerShownOnce(value: boolean): void;
  setAccount(account: string): void;
}

const store = create<CleverTapState>()((set) => ({
  hasDeviceNotificationPermission: null,
  showNotificationBanner: true,
  notificationBannerShownOnce: false,
  account: null,
  setDeviceNotificationPermission: (hasDeviceNotificationPermission) => set({ hasDeviceNotificationPermission }),
  setShowNotificationBanner: (showNotificationBanner) => set({ showNotificationBanner }),
  setNotificationBannerShownOnce: (notificationBannerShownOnce) => set({ notificationBannerShownOnce }),
  setAccount: (account) => set({ account }),
}));

/** It belongs to the device: who signs out leaves it as it is. */
export const useCleverTapState = persist(store, { storage: recordStorage('clever-tap-state') });

export interface SubPreferences {
  /** News and updates about the app. */
  readonly newsUpdates: boolean;
  /** Talks recommended to this user. */
  readonly personalizedRecs: boolean;
}

/** What somebody who allows notifications hears about: never nothing, and what was never chosen counts as on. */
export function resolveGrantedSubPreferences(
  newsUpdates: boolean | null | undefined,
  personalizedRecs: boolean | null | undefined,
): SubPreferences {
  const chosen = { newsUpdates: newsUpdates ?? true, personalizedRecs: personalizedRecs ?? true };
  return chosen.newsUpdates || chosen.personalizedRecs ? chosen : { newsUpdates: true, personalizedRecs: true };
}

export function deriveGlobalState(
  isGranted: boolean,
  { newsUpdates, personalizedRecs }: SubPreferences,
): 'on' | 'soft_on' | 'off' {
  if (!isGranted || !(newsUpdates || personalizedRecs)) return 'off';
  return newsUpdates && personalizedRecs ? 'on' : 'soft_on';
}
