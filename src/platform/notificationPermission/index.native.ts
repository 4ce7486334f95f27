/*
 * Turns the answers of expo-notifications into a PermissionStatus, the same way for reading and
 * for requesting.
 */
import { getPermissionsAsync, requestPermissionsAsync } from 'expo-notifications';
import type { NotificationPermission, PermissionStatus } from './types';

type Answer = Awaited<ReturnType<typeof getPermissionsAsync>>;

function statusOf({ status, canAskAgain }: Answer): PermissionStatus {
  if (status === 'granted') return 'granted';
  // A permission not yet asked for also reads as "denied" while asking is possible.
  return canAskAgain ? 'denied' : 'blocked';
}

export const notificationPermission: NotificationPermission = {
  read: async () => statusOf(await getPermissionsAsync()),
  request: async () => statusOf(await requestPermissionsAsync()),
};
