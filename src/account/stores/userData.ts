/** What the app knows of a user, and what of it stays when somebody else goes on with this phone. */
import { accountIdsOf } from '@/core/accountIds';
import { newStringSet } from '@/core/newStringSet';
import type { PendingActivity, UserData, UserProfile } from '@/core/userTypes';
import { isRecord } from './recordStorage';

const LEFT_KEPT_MS = 30 * 24 * 3_600_000; // who hasn't come back after a month is not waiting for it

/** What an account has left on this phone. */
export interface Left {
  /** When it left, in milliseconds since the epoch. */
  readonly since: number;
  /** What the service hadn't taken. */
  readonly activity: PendingActivity;
  /** Absent in records of earlier releases, like the next. */
  readonly historyList?: readonly string[];
  readonly guestHistory?: readonly string[];
}

export interface OwnedUserData extends UserData {
  /**
   * Whose data this is: an account's id; null for a guest and on the first tour. Who has noted something for a guest, such
   * as a player that a talk was watched, notes it again for the account that they sign in to.
   */
  readonly owner: string | null;
  /** Watched without an account: an account's history hears of them when they are watched again. */
  readonly guestHistory: readonly string[];
  /** Chosen here, and not yet known to the marketing profile: also an empty list is a choice then. */
  readonly areTopicsUntold: boolean;
  /**
   * By account: what waits for its return, unsent or watched. It is shown, counted and sent for nobody else. Places in
   * talks and episodes wait in records of their own, for as long as their account is named here.
   */
  readonly unsent: Readonly<Record<string, Left>>;
  /**
   * Comes with the session, until home is ready for the account and the profile is set: a start that finds a session alone
   * would have to sign out where there is no network.
   */
  readonly arriving: UserProfile | null;
  /** The user has asked to leave. A start that finds this finishes it before it shows anything. */
  readonly leaving: 'signOut' | 'deletion' | null;
}

export const NO_ACTIVITY: PendingActivity = { favorited: [], watched: [], queued: [] };

export function createInitialUserData(): UserData {
  return {
    profile: null,
    email: null,
    hasGoogle: null,
    hasPassword: null,
    isAnonymous: false,
    isAuthenticated: false,
    accessToken: null,
    loginError: null,
    motivators: [],
    topics: [],
    savedList: [],
    likedList: [],
    historyList: [],
    recommendedList: [],
    cookie: null,
    activity: { ...NO_ACTIVITY },
    deleteMyAccountResult: '',
    deleteMyAccountSurveyShow: false,
  };
}

export const createNobodysData = (): OwnedUserData => ({
  ...createInitialUserData(),
  owner: null,
  guestHistory: [],
  areTopicsUntold: false,
  unsent: {},
  arriving: null,
  leaving: null,
});

const listOr = <T>(list: unknown, other: readonly T[] = []): readonly T[] =>
  Array.isArray(list) ? (list as readonly T[]) : other;

/** A user as it was stored. Before records named their owner, each belonged to the profile in it. */
export function readUserData(stored: Readonly<Record<string, unknown>>): OwnedUserData {
  const user = { ...createNobodysData(), ...(stored as Partial<OwnedUserData>) };
  const { favorited, watched, queued } = (user.activity ?? {}) as Partial<PendingActivity>;
  return {
    ...user,
    profile: user.profile ?? user.arriving,
    arriving: null,
    owner: stored.owner === undefined ? (accountIdsOf(user.profile)[0] ?? null) : user.owner,
    historyList: listOr(user.historyList),
    activity: { favorited: listOr(favorited), watched: listOr(watched), queued: listOr(queued) },
    unsent: isRecord(user.unsent) ? withoutOld(user.unsent) : {},
  };
}

function withoutOld(unsent: OwnedUserData['unsent']): OwnedUserData['unsent'] {
  const oldest = Date.now() - LEFT_KEPT_MS;
  return Object.fromEntries(Object.entries(unsent).filter(([, { since }]) => since > oldest));
}

export const joinActivity = (first: PendingActivity, second: PendingActivity): PendingActivity => ({
  favorited: [...first.favorited, ...second.favorited],
  watched: [...first.watched, ...second.watched],
  queued: [...first.queued, ...second.queued],
});

/** All that waits for its account, together with what the present one leaves behind. */
function putAway({ owner, activity, historyList, guestHistory, unsent, leaving }: OwnedUserData) {
  const { [owner ?? '']: earlier, ...others } = withoutOld(unsent);
  if (owner === null || leaving === 'deletion') return others;
  const left: Left = {
    since: Date.now(),
    activity: joinActivity(earlier?.activity ?? NO_ACTIVITY, activity),
    historyList: newStringSet(historyList, earlier?.historyList ?? []),
    guestHistory: newStringSet(guestHistory, earlier?.guestHistory ?? []),
  };
  return { ...others, [owner]: left };
}

/** What remains once the user has left: nothing of theirs but what waits for them. */
export const withoutUser = (user: OwnedUserData): OwnedUserData => ({ ...createNobodysData(), unsent: putAway(user) });

/** What of a guest changes when they sign in. That they chose no topic says nothing about those of the account. */
const joining = ({ topics, areTopicsUntold }: OwnedUserData): Partial<OwnedUserData> => ({
  savedList: [],
  likedList: [],
  areTopicsUntold: areTopicsUntold && topics.length > 0,
});

/** What was watched without an account, and then what the account had watched here before. */
function joinHistories(watched: readonly string[], { historyList = [], guestHistory = [] }: Partial<Left> = {}) {
  const known = new Set(historyList);
  const isNew = (id: string) => !known.has(id);
  return {
    historyList: newStringSet(watched, historyList),
    guestHistory: newStringSet(watched.filter(isNew), guestHistory),
  };
}

/**
 * The user's data once `account`, given by the forms of its id, goes on with this phone. The same account finds all as it
 * was. A guest who signs in is the same person: topics and history stay, lists come from the account, and what a guest
 * did is told to no service. Anybody else finds nothing but what they had left here themselves.
 */
export function handOver(user: OwnedUserData, account: readonly string[]): OwnedUserData {
  const { owner } = user;
  if (owner !== null && account.includes(owner)) return user;
  const isGuest = owner === null;
  const away = putAway(user);
  const known = account.find((id) => away[id]);
  const { [known ?? '']: theirs, ...unsent } = away;
  return {
    ...(isGuest ? { ...user, ...joining(user) } : createNobodysData()),
    ...joinHistories(isGuest ? user.historyList : [], theirs),
    // In the form of its id under which its places wait, too.
    owner: known ?? account[0] ?? null,
    activity: theirs?.activity ?? { ...NO_ACTIVITY },
    unsent,
  };
}
