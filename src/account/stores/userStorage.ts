import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { TIMED_OUT, wait, withTimeout } from '@/core/withTimeout';
import { secureStore } from '@/platform/secureStore';
import { isLegacySliceWaiting } from './legacy';
import { isRecord, parseJson, type RecordStorage, recordStorage } from './recordStorage';

export const USER_STORAGE_KEY = 'user-storage';
export const USER_SLICE = 'user';
const SESSION_KEY = 'user-session';
const SECURE_LIMIT_MS = 1_500; // start-up waits for the user store; a stuck key chain must not hold it for long
const READ_PAUSES_MS = [0, 400]; // right after a boot the key chain may refuse for a moment

/** What makes a user signed in. One entry of the secure store, so that token and cookie always match. */
interface Session {
  readonly accessToken: string | null;
  readonly cookie: string | null;
}

const NO_SESSION: Session = { accessToken: null, cookie: null };
const isSame = (one: Session, other: Session) => one.accessToken === other.accessToken && one.cookie === other.cookie;
const textOrNull = (value: unknown) => (typeof value === 'string' && value ? value : null);

async function securely<T>(work: Promise<T>): Promise<T> {
  const result = await withTimeout(work, SECURE_LIMIT_MS);
  if (result === TIMED_OUT) throw new Error('The secure store does not answer');
  return result;
}

/** undefined when the device won't tell. */
async function readSession(): Promise<Session | undefined> {
  let failure: unknown;
  for (const pause of READ_PAUSES_MS) {
    if (pause > 0) await wait(pause);
    try {
      const session = parseJson(await securely(secureStore.get(SESSION_KEY)));
      return isRecord(session)
        ? { accessToken: textOrNull(session.accessToken), cookie: textOrNull(session.cookie) }
        : NO_SESSION;
    } catch (error) {
      failure = error;
    }
  }
  ErrorTracker.logError('userStorage.readSession', failure);
  return undefined;
}

function writeSession(session: Session): Promise<void> {
  return securely(
    isSame(session, NO_SESSION)
      ? secureStore.remove(SESSION_KEY)
      : secureStore.set(SESSION_KEY, JSON.stringify(session)),
  );
}

/** Takes the secrets out of a state, wherever an earlier release or a sign-in answer has put them. */
function splitSecrets(state: Readonly<Record<string, unknown>>): {
  readonly session: Session;
  readonly open: Readonly<Record<string, unknown>>;
} {
  const { accessToken, cookie, profile, ...open } = state;
  const { token: profileToken, cookie: profileCookie, ...openProfile } = isRecord(profile) ? profile : {};
  return {
    session: {
      accessToken: textOrNull(accessToken) ?? textOrNull(profileToken),
      cookie: textOrNull(cookie) ?? textOrNull(profileCookie),
    },
    open: { ...open, profile: isRecord(profile) ? openProfile : null },
  };
}

/**
 * The user store's record in two places: token and cookie in the secure store, all else in the key-value store. Signed
 * in is who both places say is signed in, so a kill between the two writes never revives a session.
 */
export function createUserStorage(): RecordStorage {
  const records = recordStorage(USER_STORAGE_KEY);
  let hasRecord = false;
  /** The only copy of the session is still where an earlier release left it, in the clear. */
  let isSessionElsewhere = false;
  /** What the secure store holds; undefined while the device hasn't told. */
  let kept: Session | undefined;
  /**
   * Who is signed in by the record, while the session can't be read: the next start may have better luck, so they stay
   * in the record.
   */
  let lockedOut: { readonly isAuthenticated: true; readonly profile: unknown } | undefined;

  return {
    async read() {
      const [record, session] = await Promise.all([records.read(), readSession()]);
      kept = session;
      hasRecord = record !== null;
      if (!record) return null;
      const { session: left, open } = splitSecrets(record.state);
      isSessionElsewhere = left.accessToken !== null && !session?.accessToken;
      const found = isSessionElsewhere ? left : session;
      const state = (fields: object) => ({ ...record, state: { ...open, ...fields } });
      if (!open.isAuthenticated) return state(NO_SESSION);
      if (!found) {
        lockedOut = { isAuthenticated: true, profile: open.profile };
        return state({ ...NO_SESSION, isAuthenticated: false, profile: null });
      }
      // Without a token this is a sign-out that was cut short: the session went first, and the rest goes now.
      return found.accessToken ? state(found) : { ...record, state: {} };
    },

    async write({ state, version }) {
      // The earlier release's user is taken over only while there is no record, so nothing may come before.
      if (!hasRecord && (await isLegacySliceWaiting(USER_SLICE))) throw new Error('The earlier user comes first');
      const { session, open } = splitSecrets(state);
      if (session.accessToken || open.isAnonymous) lockedOut = undefined;
      if (!lockedOut && !(kept && isSame(kept, session))) {
        try {
          await writeSession(session);
          kept = session;
          isSessionElsewhere = false;
        } catch (error) {
          // Writing the record now would close or overwrite the old place, and with it the session.
          if (!hasRecord || isSessionElsewhere) throw error;
          ErrorTracker.logError('userStorage.writeSession', error);
        }
      }
      await records.write({ state: { ...open, ...lockedOut }, version });
      hasRecord = true;
    },

    async remove() {
      await writeSession(NO_SESSION);
      kept = NO_SESSION;
      await records.remove();
      hasRecord = false;
    },
  };
}
