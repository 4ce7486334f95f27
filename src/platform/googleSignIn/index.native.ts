import { GoogleSignin, statusCodes } from '@react-native-google-signin/google-signin';
import type { GoogleSignIn } from './types';

export const googleSignIn: GoogleSignIn = {
  failureCodes: {
    cancelled: statusCodes.SIGN_IN_CANCELLED,
    inProgress: statusCodes.IN_PROGRESS,
    noPlayServices: statusCodes.PLAY_SERVICES_NOT_AVAILABLE,
  },
  configure: () => GoogleSignin.configure(),
  hasPreviousSignIn: async () => GoogleSignin.hasPreviousSignIn(),
  signOut: async () => void (await GoogleSignin.signOut()),
  signIn: () => GoogleSignin.signIn(),
  getTokens: () => GoogleSignin.getTokens(),
};
