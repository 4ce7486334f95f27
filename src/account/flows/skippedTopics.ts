/** Who has skipped the choice of topics isn't asked again on this device. */
import { useUserStore } from '@/account/stores/user';
import { getHomeIdentity } from '@/homeContent/identity';
import { keyValue } from '@/platform/keyValue';

const keyOf = (identity: string) => `topics_skipped_v1:${encodeURIComponent(identity)}`;
/** Skipped while nobody could tell which topics the account has. */
const unreadKeyOf = (identity: string) => `topics_unread_v1:${encodeURIComponent(identity)}`;

/** Whose topics the marketing service has told in this run, be it that there are none. */
const told = new Set<string>();

const isSet = async (key: string): Promise<boolean> => (await keyValue.get(key)) === 'true';

export const hasSkippedTopics = (identity: string): Promise<boolean> => isSet(keyOf(identity));

/** An account without topics wants none: there is nothing to read from the marketing service. */
export const areNoTopicsWanted = async (identity: string): Promise<boolean> =>
  (await hasSkippedTopics(identity)) && !(await isSet(unreadKeyOf(identity)));

export async function noteTopicsRead(identity: string): Promise<void> {
  told.add(identity);
  await keyValue.remove(unreadKeyOf(identity));
}

const skip = (identity: string, isUnread: boolean): Promise<void> =>
  keyValue.setMany({ [keyOf(identity)]: 'true', [unreadKeyOf(identity)]: String(isUnread) });

/** The question was skipped. Topics that the account may have are still read, as soon as the service tells them. */
export const markTopicsSkipped = (identity: string): Promise<void> => skip(identity, !told.has(identity));

export const clearSkippedTopics = (identity: string): Promise<void> =>
  keyValue.remove(keyOf(identity), unreadKeyOf(identity));

/** Who takes out their last topic wants none, until they choose one again. */
export async function rememberEmptiedTopics(): Promise<void> {
  const user = useUserStore.getState();
  const identity = user.profile && getHomeIdentity(user);
  if (identity) await (user.topics.length === 0 ? skip(identity, false) : clearSkippedTopics(identity));
}
