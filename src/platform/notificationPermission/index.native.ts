import { getPermissionsAsync } from 'expo-notifications';
import type { NotificationPermission } from './types';

export const notificationPermission: NotificationPermission = {
  async read() {
    const { status, canAskAgain } = await getPermissionsAsync();
    if (status === 'granted') return 'granted';
    return canAskAgain ? 'denied' : 'blocked';
  },
};
