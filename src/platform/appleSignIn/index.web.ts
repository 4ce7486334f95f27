/*
 * Stands in for Apple's sheet on the web: a dialog offers accounts, and the credential is put
 * together from the chosen address. Without a choice, or without a page, signIn rejects with
 * cancelledCode, the same code as on a device.
 */
import { chooseAccount } from '../dialog/chooseAccount';
import { page } from '../page';
import { passFault, recordCall } from '../testConsole';
import type { AppleSignIn } from './types';

const CANCELLED = 'ERR_REQUEST_CANCELED';

export const appleSignIn: AppleSignIn = {
  cancelledCode: CANCELLED,
  async signIn(state = '') {
    recordCall('appleSignIn', 'signIn', [state]);
    await passFault('appleSignIn', 'signIn');
    const email =
      page &&
      (await chooseAccount({
        testID: 'AppleSheet',
        title: 'Choose an Apple account for VYK',
        failures: { ERR_REQUEST_FAILED: 'Apple does not answer' },
      }));
    if (!email) throw Object.assign(new Error('The user canceled the authorization attempt'), { code: CANCELLED });
    return { identityToken: `apple:${email}`, authorizationCode: crypto.randomUUID(), state, email };
  },
};
