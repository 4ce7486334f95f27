import type { UserData } from '@/core/userTypes';
import { HOME_SNAPSHOT_ANONYMOUS } from './snapshot';

/** Whose home it is: "anonymous", or the account's id; null while a signed-in account has none. */
export function getHomeIdentity({
  isAuthenticated,
  profile,
}: Pick<UserData, 'isAuthenticated' | 'profile'>): string | null {
  if (!isAuthenticated) return HOME_SNAPSHOT_ANONYMOUS;
  const id = profile?.userVykIdInt || profile?.userVykId || profile?.id;
  return id ? String(id) : null;
}
