import type { UserData } from '@/account/stores/userTypes';

/** Whose home it is: "anonymous", or the account's id; null while a signed-in account has none. */
export function getHomeIdentity({
  isAuthenticated,
  profile,
}: Pick<UserData, 'isAuthenticated' | 'profile'>): string | null {
  if (!isAuthenticated) return 'anonymous';
  const id = profile?.userVykIdInt || profile?.userVykId || profile?.id;
  return id ? String(id) : null;
}

// not built yet: start-up says whose home it will be, before it knows more.
export function markHomeStartupIdentityReady(_start: { readonly identity: string; readonly locale: string }): void {}
