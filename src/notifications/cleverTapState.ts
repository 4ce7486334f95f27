import { create } from 'zustand';

interface CleverTapState {
  /** The app's record of the system's notification permission; null while undetermined. */
  readonly hasDeviceNotificationPermission: boolean | null;
  setDeviceNotificationPermission(value: boolean | null): void;
}

// not built yet: keeping it over restarts, and the flags of home's invitation.
export const useCleverTapState = create<CleverTapState>((set) => ({
  hasDeviceNotificationPermission: null,
  setDeviceNotificationPermission: (hasDeviceNotificationPermission) => set({ hasDeviceNotificationPermission }),
}));
