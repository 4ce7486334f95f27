import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { TIMED_OUT, wait, withTimeout } from '@/core/withTimeout';
import { secureStore } from '@/platform/secureStore';
import { isLegacySliceWaiting } from './legacy';
import {
  isRecord,
  parseJson,
  type RecordStorage,
  recordStorage,
  type StoredRecord,
  writeRecords,
} from './recordStorage';
import { type OwnedUserData, readUserData, withoutUser } from './userData';

export const USER_STORAGE_KEY = 'user-storage';
export const USER_SLICE = 'user';
const SESSION_KEY = 'user-session';
const SECURE_LIMIT_MS = 1_500; // start-up waits for the user store; a stuck key chain must not hold it for long
const READ_PAUSES_MS = [0, 400]; // right after a boot the key chain may refuse for a moment

/** What makes a user signed in. One entry of the secure store, so that token and cookie always match. */
interface Session {
  readonly accessToken: string | null;
  readonly cookie: string | null;
  /** The account that it belongs to, where that is known. */
  readonly owner?: string | null;
}

const NO_SESSION = { accessToken: null, cookie: null };
const isSame = (one: Session, other: Session) =>
  one.accessToken === other.accessToken && one.cookie === other.cookie && one.owner === other.owner;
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
      if (!isRecord(session)) return NO_SESSION;
      const { accessToken, cookie, owner } = session;
      return { accessToken: textOrNull(accessToken), cookie: textOrNull(cookie), owner: textOrNull(owner) };
    } catch (error) {
      failure = error;
    }
  }
  ErrorTracker.logError('userStorage.readSession', failure);
  return undefined;
}

function writeSession(session: Session): Promise<void> {
  return securely(
    session.accessToken === null && session.cookie === null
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

export interface UserStorage extends RecordStorage {
  /** Whom the record named when it was read, also where they weren't shown; undefined for nobody. */
  ownerAtStart(): string | undefined;
  /** The secure store doesn't tell whether the user of the record is still signed in: they are neither shown nor lost. */
  isHidden(): boolean;
  /** Hands over the hidden user, since somebody has signed in or goes on without an account. */
  releaseHidden(): OwnedUserData | undefined;
  /** Whom the record on the device names. */
  storedOwner(): string | null;
  /** Records that change hands with the user's, in the same write: killed at any moment, no owner is without their own. */
  takeAlong(read: () => Readonly<Record<string, StoredRecord>>): void;
}

/**
 * The user store's record in two places: token and cookie in the secure store, all else in the key-value store. Signed
 * in is who both places say is signed in, so a kill between the two writes never revives a session, nor gives one
 * person's data another's session. `presentOwner` tells who goes on with this phone by now.
 */
export function createUserStorage(presentOwner: () => string | null): UserStorage {
  const records = recordStorage(USER_STORAGE_KEY);
  let hasRecord = false;
  /** The only copy of the session is still where an earlier release left it, in the clear. */
  let isSessionElsewhere = false;
  /** What the secure store holds; undefined while the device hasn't told. */
  let kept: Session | undefined;
  let hidden: OwnedUserData | undefined;
  let ownerAtStart: string | undefined;
  let storedOwner: string | null = null;
  const companions: (() => Readonly<Record<string, StoredRecord>>)[] = [];

  return {
    key: USER_STORAGE_KEY,
    storedOwner: () => storedOwner,
    takeAlong: (read) => void companions.push(read),
    ownerAtStart: () => ownerAtStart,
    isHidden: () => hidden !== undefined,
    releaseHidden() {
      const user = hidden;
      hidden = undefined;
      return user;
    },

    async read() {
      const [record, session] = await Promise.all([records.read(), readSession()]);
      kept = session;
      hasRecord = record !== null;
      if (!record) return null;
      const { session: left, open } = splitSecrets(record.state);
      isSessionElsewhere = left.accessToken !== null && !session?.accessToken;
      const found = isSessionElsewhere ? left : session;
      const user = readUserData(open);
      ownerAtStart = user.owner ?? undefined;
      storedOwner = user.owner;
      const state = (fields: object) => ({ ...record, state: { ...open, ...fields } });
      if (!user.isAuthenticated) return state(NO_SESSION);
      if (!found) {
        hidden = user;
        return { ...record, state: {} };
      }
      const isOwnSession = found.accessToken !== null && (!found.owner || found.owner === user.owner);
      if (isOwnSession && !user.leaving) return state({ accessToken: found.accessToken, cookie: found.cookie });
      // A sign-out that was cut short, or a phone restored from a backup: the rest goes now.
      return { ...record, state: { ...withoutUser(user), deleteMyAccountSurveyShow: user.leaving === 'deletion' } };
    },

    async write({ state, version }) {
      // The earlier release's user is taken over only while there is no record, so nothing may come before.
      if (!hasRecord && (await isLegacySliceWaiting(USER_SLICE))) throw new Error('The earlier user comes first');
      const { session: secrets, open } = splitSecrets(state);
      if (hidden && !secrets.accessToken && !open.isAnonymous) return;
      hidden = undefined;
      const owner = textOrNull(open.owner);
      const session = { ...secrets, owner: secrets.accessToken ? owner : undefined };
      const writeRecord = async () => {
        // Somebody who has turned back meanwhile: what they go on with is written next.
        if (owner !== presentOwner()) return;
        const others = owner === storedOwner ? [] : companions.map((read) => read());
        await writeRecords(Object.assign({ [USER_STORAGE_KEY]: { state: open, version } }, ...others));
        storedOwner = owner;
      };
      if (!(kept && isSame(kept, session))) {
        // Killed once the session is gone, a guest who took a sign-in back would pass for an account that has left.
        if (!secrets.accessToken) await writeRecord().catch(() => {}); // tried again below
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
      await writeRecord();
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
