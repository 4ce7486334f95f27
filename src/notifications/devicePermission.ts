// not built yet: the system's word on whether the app may post notifications.
export const isNotificationPermissionGranted = (): Promise<boolean> => Promise.resolve(false);
