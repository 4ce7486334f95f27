import { accountIdsOf } from '@/core/accountIds';
import type { UserData } from '@/core/userTypes';
import { carryOverInto } from './legacy';
import { useUserStore } from './user';
import { createInitialUserData, type OwnedUserData } from './userData';
import { USER_SLICE, USER_STORAGE_KEY } from './userStorage';

/** The earlier release may have kept talk ids as numbers, and lists as nothing. */
const talkIds = (list: unknown): readonly string[] => (Array.isArray(list) ? list.map(String) : []);
const listOr = <T>(list: readonly T[] | null | undefined): readonly T[] => (Array.isArray(list) ? list : []);

/** A user as the earlier release stored it, laid over a fresh one. */
export function fromLegacyUser({
  preferredSubtitle: _,
  ...slice
}: Readonly<Record<string, unknown>>): UserData & Pick<OwnedUserData, 'owner'> {
  const user = { ...createInitialUserData(), ...(slice as Partial<UserData>) };
  return {
    ...user,
    owner: accountIdsOf(user.profile)[0] ?? null,
    motivators: listOr(user.motivators),
    topics: listOr(user.topics),
    recommendedList: listOr(user.recommendedList),
    savedList: talkIds(user.savedList),
    likedList: talkIds(user.likedList),
    historyList: talkIds(user.historyList),
    activity: {
      favorited: listOr(user.activity?.favorited),
      watched: listOr(user.activity?.watched),
      queued: listOr(user.activity?.queued),
    },
  };
}

/**
 * Moves the earlier release's user into the store, once. To be called when the store has loaded. The old record goes
 * only after the new one and the session are on the device.
 */
export function carryOverLegacyUser(): Promise<void> {
  return carryOverInto(useUserStore, USER_SLICE, USER_STORAGE_KEY, fromLegacyUser);
}
