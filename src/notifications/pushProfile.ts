import { accountIdsOf } from '@/core/accountIds';
import type { UserProfile } from '@/core/userTypes';
import { useCleverTapState } from './state';
import { clevertap } from './useClevertap';

/**
 * Gives each account on this phone a profile of its own at the messaging service, so that nobody gets another's messages.
 * To be called whenever it may have changed; only a change signs in. Without an account the device stays with the last.
 * Nothing else is written: what somebody has turned off is theirs, and what nobody has chosen stays open.
 */
export async function followAccount(profile: UserProfile | null): Promise<void> {
  if (!profile?.id) return;
  // No wait when it is known already: what is written from now on belongs to the new profile.
  if (!useCleverTapState.persist.hasHydrated()) await useCleverTapState.persist.loaded();
  const { account: before, setAccount } = useCleverTapState.getState();
  // The last release went by another form of the id: its profile is theirs, with all that they chose there.
  if (before !== null && accountIdsOf(profile).includes(before)) return;
  const account = String(profile.id);
  setAccount(account);
  clevertap.signInUser({ Identity: account });
}
