/**
 * "limited" is granted for quiet notifications alone. After "denied" the system asks once more when told to; "blocked"
 * changes only in its settings.
 */
export type PermissionStatus = 'granted' | 'limited' | 'denied' | 'blocked';

export interface NotificationPermission {
  /** The system's word on whether the app may post notifications. May reject. */
  read(): Promise<PermissionStatus>;
  /** Has the system ask, where it still does, and gives its word then. The app is in the background meanwhile. */
  request(): Promise<PermissionStatus>;
}
