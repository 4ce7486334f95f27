import { SailthruClient } from '@/account/sailthru';
import { useUserStore } from '@/account/stores/user';
import { updateTopics } from './topics';

/** The marketing profile has taken these; what was chosen since is still to be told. */
export function noteTopicsTold(told: readonly string[]): void {
  if (String(useUserStore.getState().topics) === String(told)) useUserStore.setState({ areTopicsUntold: false });
}

/** Tells this address' marketing profile what it has missed: topics chosen without an account, or while it was away. */
export async function tellTopics(email: string): Promise<void> {
  const { areTopicsUntold, isAuthenticated, profile, topics } = useUserStore.getState();
  if (!areTopicsUntold || !isAuthenticated || profile?.email !== email) return;
  if (await SailthruClient.updateProfileTopics(updateTopics(topics))) noteTopicsTold(topics);
}
