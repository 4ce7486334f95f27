/** Who has skipped the choice of topics isn't asked again on this device. */
import { useUserStore } from '@/account/stores/user';
import { getHomeIdentity } from '@/homeContent/identity';
import { keyValue } from '@/platform/keyValue';

const keyOf = (identity: string) => `topics_skipped_v1:${encodeURIComponent(identity)}`;

export const hasSkippedTopics = async (identity: string): Promise<boolean> =>
  (await keyValue.get(keyOf(identity))) === 'true';

export const markTopicsSkipped = (identity: string): Promise<void> => keyValue.set(keyOf(identity), 'true');

/** Who takes out their last topic wants none, until they choose one again. */
export async function rememberEmptiedTopics(): Promise<void> {
  const user = useUserStore.getState();
  const identity = user.profile && getHomeIdentity(user);
  if (identity) await (user.topics.length === 0 ? markTopicsSkipped : clearSkippedTopics)(identity);
}

export const clearSkippedTopics = (identity: string): Promise<void> => keyValue.remove(keyOf(identity));
