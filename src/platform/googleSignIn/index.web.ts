import { chooseAccount } from '../dialog/chooseAccount';
import { page } from '../page';
import { passFault, recordCall } from '../testConsole';
import type { GoogleSignIn } from './types';

const FACILITY = 'googleSignIn';
/** Outlives the app, as on a phone. */
const KEY = 'platform.googleAccount';

const failureCodes = { cancelled: 'CANCELLED', inProgress: 'IN_PROGRESS', noPlayServices: 'NO_PLAY_SERVICES' };

/** The services know a token of this form for every address. */
const tokenOf = (email: string) => `google:${email}`;

async function pass(operation: string): Promise<void> {
  recordCall(FACILITY, operation);
  await passFault(FACILITY, operation);
}

export const googleSignIn: GoogleSignIn = {
  failureCodes,
  configure: () => recordCall(FACILITY, 'configure'),
  async hasPreviousSignIn() {
    await pass('hasPreviousSignIn');
    return Boolean(page?.localStorage.getItem(KEY));
  },
  async signOut() {
    await pass('signOut');
    page?.localStorage.removeItem(KEY);
  },
  async signIn() {
    await pass('signIn');
    if (!page) return null;
    const email = await chooseAccount({
      testID: 'GoogleSheet',
      title: 'Choose an account for VYK',
      failures: {
        [failureCodes.noPlayServices]: 'Google Play services are missing',
        [failureCodes.inProgress]: 'Another sign-in is under way',
        NETWORK: 'Google does not answer',
      },
    });
    if (!email) return { type: 'cancelled', data: null };
    page.localStorage.setItem(KEY, email);
    return { type: 'success', data: { idToken: tokenOf(email) } };
  },
  async getTokens() {
    await pass('getTokens');
    const email = page?.localStorage.getItem(KEY);
    if (!email) throw new Error('Nobody is signed in with Google');
    return { accessToken: tokenOf(email), idToken: tokenOf(email) };
  },
};
