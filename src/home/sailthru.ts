/** The marketing service's picture of the user. */
import { keyValue } from '@/platform/keyValue';

const COOKIE_KEY = 'sailthru_cookie';

export const SailthruClient = {
  // not built yet: who is signed in; the empty text for nobody. False when the service can't be told.
  setUserLoggedIn: async (_email: string): Promise<boolean> => false,

  /** The cookie that recommendations are asked for with; the empty text removes it. Never rejects. */
  async updateSailthruCookie(email: string): Promise<void> {
    // not built yet: the cookie of a signed-in user.
    if (!email) await keyValue.remove(COOKIE_KEY).catch(() => {});
  },
} as const;
