import { GoogleSignin, statusCodes } from '@react-native-google-signin/google-signin';
import { ofService } from '../ofService';
import type { GoogleSignIn } from './types';

const webClientId = process.env.EXPO_PUBLIC_GOOGLE_CLIENT_ID;
const failureCodes = {
  cancelled: statusCodes.SIGN_IN_CANCELLED,
  inProgress: statusCodes.IN_PROGRESS,
  noPlayServices: statusCodes.PLAY_SERVICES_NOT_AVAILABLE,
};

const service: GoogleSignIn = {
  failureCodes,
  configure: () => GoogleSignin.configure({ webClientId }),
  hasPreviousSignIn: async () => GoogleSignin.hasPreviousSignIn(),
  signOut: async () => void (await GoogleSignin.signOut()),
  signIn: () => GoogleSignin.signIn(),
  getTokens: () => GoogleSignin.getTokens(),
};

export const googleSignIn = ofService('Google sign-in', webClientId, service, {
  failureCodes,
  configure() {},
  hasPreviousSignIn: async () => false,
  async signOut() {},
  signIn: () => Promise.reject(Object.assign(new Error('not in this build'), { code: failureCodes.noPlayServices })),
  getTokens: async () => ({}),
});
