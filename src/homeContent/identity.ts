import { accountIdsOf } from '@/core/accountIds';
import type { UserData } from '@/core/userTypes';
import { HOME_SNAPSHOT_ANONYMOUS } from './snapshot';

/** Whose home it is: "anonymous", or the account's id; null while a signed-in account has none. */
export function getHomeIdentity({
  isAuthenticated,
  profile,
}: Pick<UserData, 'isAuthenticated' | 'profile'>): string | null {
  if (!isAuthenticated) return HOME_SNAPSHOT_ANONYMOUS;
  return accountIdsOf(profile)[0] ?? null;
}
