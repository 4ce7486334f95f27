/*
 * Gives the SDK's callback-style calls the promise and unsubscribe shapes of `CleverTap`.
 * `ofService` receives that wrapper with the account id and a second set of methods, which mostly
 * do nothing or answer null, so callers find the same shape in both.
 */
import SDK from 'clevertap-react-native';
import { requestPermissionsAsync } from 'expo-notifications';
import { ofService } from '../ofService';
import type { CleverTap } from './types';

const service: CleverTap = {
  recordEvent: (name, properties) => SDK.recordEvent(name, properties),
  signIn: (profile) => SDK.onUserLogin(profile),
  setProfileProperty: (name, value) => SDK.profileSet({ [name]: value }),
  // An error rejects, while null and undefined both become null; a stored 0, false or empty text
  // comes through unchanged.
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
  onNotificationClicked(listener) {
    SDK.addListener(SDK.CleverTapPushNotificationClicked, listener);
    return () => SDK.removeListener(SDK.CleverTapPushNotificationClicked);
  },
  // An error and an answer that is not text both resolve to null, so a caller cannot tell a failed
  // question from a start without a link.
  initialLink: () =>
    new Promise((resolve) => {
      SDK.getInitialUrl((error: unknown, link: unknown) => resolve(!error && typeof link === 'string' ? link : null));
    }),
};

const nothing = () => {};

export const cleverTap = ofService('CleverTap', process.env.EXPO_PUBLIC_CLEVERTAP_ACCOUNT_ID, service, {
  recordEvent: nothing,
  signIn: nothing,
  setProfileProperty: nothing,
  getProfileProperty: async () => null,
  createNotificationChannel: nothing,
  registerForPush: nothing,
  // Whoever was invited is asked all the same, else their answer would never come.
  promptForPushPermission: () => void requestPermissionsAsync().catch(nothing),
  onNotificationClicked: () => nothing,
  initialLink: async () => null,
});
