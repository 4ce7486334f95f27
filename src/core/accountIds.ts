import type { UserProfile } from './userTypes';

/** An account's id in the forms that the services give it; the first is the one that the app goes by. */
export const accountIdsOf = (profile: UserProfile | null | undefined): readonly string[] =>
  [profile?.userVykIdInt, profile?.userVykId, profile?.id].filter(Boolean).map(String);
