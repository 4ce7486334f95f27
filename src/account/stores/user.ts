import { create } from 'zustand';
import { accountIdsOf } from '@/core/accountIds';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { newStringSet } from '@/core/newStringSet';
import { toError } from '@/core/toError';
import type {
  AccountLookup,
  ActivityEntry,
  DeleteMyAccountResult,
  EngagementEvent,
  LoginError,
  PendingActivity,
  RecommendedTalk,
  TopicEvent,
  UserProfile,
} from '@/core/userTypes';
import { setUserCookieSource } from '@/data/services/userCookie';
import { createListeners, type Listener } from './listeners';
import { persist } from './persist';
import {
  createNobodysData,
  handOver,
  joinActivity,
  NO_ACTIVITY,
  type OwnedUserData,
  readUserData,
  withoutUser,
} from './userData';
import {
  type CompleteSocialSignUpPayload,
  type FetchDataOptions,
  players,
  type SignInPayload,
  type SignInResponse,
  type SignUpPayload,
  userFlows,
} from './userFlows';
import { createUserStorage } from './userStorage';

/**
 * Everything that the app knows of the person using it. Screens call the actions; the work behind sign-in, data fetch
 * and sign-out lives in `account/flows`, which reads this store itself: `account/actions.ts` joins the two.
 */
export interface UserState extends OwnedUserData {
  /** Grows with every `clearUserData`; screens with copies of the user's choices drop them when it changes. */
  readonly clearUserDataEpoch: number;

  /** Somebody signs in: see `handOver`. To be called in the same turn as `setTokens`, so that no session meets other data. */
  receiveAccount(profile: UserProfile): void;
  setTokens(accessToken: string, cookie: string): void;
  setProfile(profile: UserProfile): void;
  setLookup(lookup: AccountLookup): void;
  lookupEmail(email: string): void;
  setLoginError(value: LoginError): void;
  clearLoginError(): void;
  setTopics(topics: readonly string[]): void;
  setRecommendations(talks: readonly RecommendedTalk[]): void;
  favoriteListSet(ids: readonly string[]): void;
  queueListSet(ids: readonly string[]): void;
  watchedListSet(ids: readonly string[]): void;
  /** Changes the lists at once; settles when every engagement listener was called. Never fails. */
  handleEngagement(id: string, action: string, extras?: Readonly<Record<string, unknown>>): Promise<void>;
  /** Toggles the topic; `hasTopic` only travels on to the listeners. Never fails. */
  handleTopic(id: string, hasTopic: boolean): Promise<void>;
  /** Drops what an upload has delivered; everything when it is not told what. */
  clearPendingActivity(sent?: Partial<PendingActivity>): void;
  clearUserData(): void;
  clearUserMediaData(): void;
  deleteMyAccountResultSet(value?: DeleteMyAccountResult | null): void;
  deletionSurveyShowSet(show: unknown): void;
  /** Goes on without an account. */
  useAppUnauthenticated(): void;
  doSignIn(method: string, payload: SignInPayload): Promise<void>;
  doSignUp(method: string, payload: SignUpPayload): Promise<void>;
  doCompleteSocialSignUp(payload: CompleteSocialSignUpPayload): Promise<void>;
  signInWithCredentials(
    response: SignInResponse,
    signInSource: string,
    socialNetwork: string,
    navigateBackAfterSignIn?: unknown,
    timingAttemptId?: number,
  ): Promise<void>;
  /** Never runs inside the caller's turn. */
  fetchDataAuthenticated(options: FetchDataOptions): Promise<void>;
  signOut(showSurvey?: boolean, isStartupRecovery?: boolean, purgeHomeCache?: boolean): Promise<void>;
  deleteMyAccount(): Promise<void>;
}

function report(error: unknown): void {
  ErrorTracker.logError(toError(error));
}

const engagementListeners = createListeners<EngagementEvent>(report);
const topicListeners = createListeners<TopicEvent>(report);

export function registerEngagementListener(listener: Listener<EngagementEvent>): () => void {
  return engagementListeners.add(listener);
}

export function registerTopicListener(listener: Listener<TopicEvent>): () => void {
  return topicListeners.add(listener);
}

/** What a list and its pending activity become by one engagement; nothing for actions that change no list. */
function engage(state: OwnedUserData, id: string, action: string): Partial<OwnedUserData> | undefined {
  const add: ActivityEntry = { op: 'add', id };
  const toggled = (list: readonly string[]) =>
    list.includes(id)
      ? { list: list.filter((other) => other !== id), entry: { op: 'remove', id } as const }
      : { list: [id, ...list], entry: add };
  const { activity } = state;
  switch (action) {
    case 'watch': {
      const historyList = [id, ...state.historyList.filter((other) => other !== id)];
      if (state.historyList.includes(id) && !state.guestHistory.includes(id)) return { historyList };
      const guestHistory = state.guestHistory.filter((other) => other !== id);
      return { historyList, guestHistory, activity: { ...activity, watched: [...activity.watched, add] } };
    }
    case 'save': {
      const { list, entry } = toggled(state.savedList);
      return { savedList: list, activity: { ...activity, queued: [...activity.queued, entry] } };
    }
    case 'like': {
      const { list, entry } = toggled(state.likedList);
      return { likedList: list, activity: { ...activity, favorited: [...activity.favorited, entry] } };
    }
  }
}

/** What remains of a list once `sent` was delivered, by identity: the same like may be made, taken back and made again. */
export function withoutSent(
  list: readonly ActivityEntry[],
  sent: readonly ActivityEntry[] = [],
): readonly ActivityEntry[] {
  const delivered = new Set(sent);
  return list.filter((entry) => !delivered.has(entry));
}

const store = create<UserState>()((set, get) => ({
  ...createNobodysData(),
  clearUserDataEpoch: 0,

  receiveAccount(profile) {
    const account = accountIdsOf(profile);
    set((state) => {
      const before = storage.releaseHidden() ?? state;
      const user = handOver(before, account);
      if (user === state) return { arriving: profile };
      // The address that they have just typed is theirs.
      const { email, hasAccount, hasGoogle, hasPassword, loginError, clearUserDataEpoch } = state;
      const isSomebodyElse = before.owner !== null && user !== before;
      return {
        ...user,
        ...{ email, hasAccount, hasGoogle, hasPassword, loginError },
        arriving: profile,
        clearUserDataEpoch: clearUserDataEpoch + (isSomebodyElse ? 1 : 0),
      };
    });
  },

  // Who signs in has taken back an earlier wish to leave, which the next start would otherwise fulfil.
  setTokens: (accessToken, cookie) =>
    set({ isAuthenticated: true, accessToken, cookie, loginError: false, leaving: null }),
  setProfile: (profile) =>
    set(({ owner }) => ({
      profile,
      arriving: null,
      isAnonymous: false,
      owner: owner ?? accountIdsOf(profile)[0] ?? null,
    })),
  setLookup: ({ email, hasAccount, hasGoogle, hasPassword }) => set({ email, hasAccount, hasGoogle, hasPassword }),
  lookupEmail: (email) => set({ email }),
  setLoginError: (loginError) => set({ loginError }),
  clearLoginError: () => set({ loginError: undefined }),
  setTopics: (topics) => set({ topics, areTopicsUntold: true }),
  setRecommendations: (recommendedList) => set({ recommendedList }),
  favoriteListSet: (likedList) => set({ likedList }),
  queueListSet: (savedList) => set({ savedList }),
  watchedListSet: (historyList) => set({ historyList }),

  handleEngagement(id, action, extras) {
    const change = engage(get(), id, action);
    if (change) set(change);
    return engagementListeners.notify({ type: 'HANDLE_ENGAGEMENT', id, action, extras });
  },

  handleTopic(id, hasTopic) {
    const { topics } = get();
    get().setTopics(topics.includes(id) ? topics.filter((topic) => topic !== id) : [id, ...topics]);
    return topicListeners.notify({ type: 'HANDLE_TOPIC', id, hasTopic });
  },

  clearPendingActivity(sent) {
    const { activity } = get();
    set({
      activity: sent
        ? {
            favorited: withoutSent(activity.favorited, sent.favorited),
            watched: withoutSent(activity.watched, sent.watched),
            queued: withoutSent(activity.queued, sent.queued),
          }
        : { ...NO_ACTIVITY },
    });
  },

  clearUserData: () =>
    set((state) => ({
      ...withoutUser(state),
      hasAccount: undefined,
      clearUserDataEpoch: state.clearUserDataEpoch + 1,
    })),
  clearUserMediaData: () => set({ activity: { ...NO_ACTIVITY }, historyList: [], savedList: [], likedList: [] }),
  deleteMyAccountResultSet: (value) => set({ deleteMyAccountResult: value || '' }),
  deletionSurveyShowSet: (show) => set({ deleteMyAccountSurveyShow: Boolean(show) }),

  useAppUnauthenticated() {
    const hidden = storage.releaseHidden();
    if (hidden) set(withoutUser(hidden));
    const { accessToken, profile } = get();
    if (hidden || accessToken || profile) userFlows.forgetSession();
    set({ isAuthenticated: false, isAnonymous: true, accessToken: null, cookie: null });
    userFlows.fetchDataUnauthenticated({ goingInside: true }).catch(report);
  },

  doSignIn: (method, payload) => userFlows.doSignIn({ method, payload }),
  doSignUp: (method, payload) => userFlows.doSignUp({ method, payload }),
  doCompleteSocialSignUp: (payload) => userFlows.doCompleteSocialSignUp({ payload }),
  signInWithCredentials(response, signInSource, socialNetwork, navigateBackAfterSignIn, timingAttemptId) {
    set({ loginError: null });
    const request = { response, signInSource, socialNetwork, navigateBackAfterSignIn, timingAttemptId };
    return userFlows.signInWithCredentials(request);
  },
  fetchDataAuthenticated: (options) =>
    new Promise((resolve, reject) => {
      setTimeout(() => userFlows.fetchDataAuthenticated(options).then(resolve, reject), 0);
    }),
  signOut(showSurvey, isStartupRecovery, purgeHomeCache) {
    userFlows.endLoginToHome('signed_out');
    const signedOut = userFlows.signOut({ showSurvey, isStartupRecovery, purgeHomeCache });
    players.clearMediaPlayerAfterDelay().catch(report);
    return signedOut;
  },
  deleteMyAccount: () => userFlows.deleteMyAccount(),
}));

/** A list as the user last left it: what was added or removed since it was saved holds over it. */
export function withPending(list: readonly string[], pending: readonly ActivityEntry[]): readonly string[] {
  return pending.reduce<readonly string[]>((changed, { op, id }) => {
    const others = changed.filter((other) => other !== id);
    return op === 'add' ? [id, ...others] : others;
  }, list);
}

/**
 * Likes and saves made before the saved state had arrived join it; other choices replace what was saved. Where somebody
 * has signed in or gone on as a guest meanwhile, only what is theirs arrives.
 */
function joinSavedUser(saved: Partial<UserState>, early: Partial<UserState>): Partial<UserState> {
  const stored = readUserData(saved);
  const isStranger = early.isAnonymous === true && stored.owner !== null;
  const arrived = early.owner ? handOver(stored, [early.owner]) : isStranger ? withoutUser(stored) : stored;
  const unsent = { ...arrived.unsent, ...early.unsent };
  const since = early.activity;
  if (!since) return { ...arrived, ...early, unsent };
  // The lists of an account that has signed in meanwhile may have come from the service already.
  return {
    ...arrived,
    ...early,
    unsent,
    savedList: withPending(newStringSet(early.savedList, arrived.savedList), since.queued),
    likedList: withPending(newStringSet(early.likedList, arrived.likedList), since.favorited),
    historyList: withPending(newStringSet(early.historyList, arrived.historyList), since.watched),
    activity: joinActivity(arrived.activity, since),
  };
}

const storage = createUserStorage(() => store.getState().owner);

export const useUserStore = persist(store, { storage, merge: joinSavedUser });

export { createInitialUserData } from './userData';

/** Whom the device knew when the app started, also where they aren't shown; undefined for nobody. */
export const ownerAtStart = storage.ownerAtStart;
/** While the device can't tell whether they are still signed in, whoever was here is neither shown nor forgotten. */
export const isUserHidden = storage.isHidden;
export const { storedOwner, takeAlong } = storage;

setUserCookieSource(() => useUserStore.getState().cookie);
