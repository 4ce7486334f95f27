import SDK from 'clevertap-react-native';
import type { CleverTap } from './types';

export const cleverTap = {
  recordEvent: (name, properties) => SDK.recordEvent(name, properties),
  signIn: (profile) => SDK.onUserLogin(profile),
  setProfileProperty: (name, value) => SDK.profileSet({ [name]: value }),
  getProfileProperty: (name) =>
    new Promise((resolve, reject) => {
      SDK.profileGetProperty(name, (error: unknown, value: unknown) => {
        if (error) reject(error);
        else resolve(value ?? null);
      });
    }),
  createNotificationChannel: ({ id, name, description, importance, showBadge }) =>
    SDK.createNotificationChannel(id, name, description, importance, showBadge),
  registerForPush: () => SDK.registerForPush(),
  promptForPushPermission: (fallbackToSettings) => SDK.promptForPushPermission(fallbackToSettings),
} satisfies CleverTap;
