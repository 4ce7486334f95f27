/*
 * Signs in through Expo's Apple sheet, asking for e-mail address and full name, and returns a
 * shallow copy of the credential.
 */
import { AppleAuthenticationScope, signInAsync } from 'expo-apple-authentication';
import type { AppleSignIn } from './types';

export const appleSignIn: AppleSignIn = {
  cancelledCode: 'ERR_REQUEST_CANCELED',
  async signIn(state) {
    const requestedScopes = [AppleAuthenticationScope.EMAIL, AppleAuthenticationScope.FULL_NAME];
    return { ...(await signInAsync({ requestedScopes, state })) };
  },
};
