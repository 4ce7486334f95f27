/** Who has skipped the choice of topics isn't asked again on this device. */
import { keyValue } from '@/platform/keyValue';

const keyOf = (identity: string) => `topics_skipped_v1:${encodeURIComponent(identity)}`;

export const hasSkippedTopics = async (identity: string): Promise<boolean> =>
  (await keyValue.get(keyOf(identity))) === 'true';

export const markTopicsSkipped = (identity: string): Promise<void> => keyValue.set(keyOf(identity), 'true');

export const clearSkippedTopics = (identity: string): Promise<void> => keyValue.remove(keyOf(identity));
