/*
 * Decides which of their own lists readers see on home, from an experiment's flag. The flag counts
 * only when the reader is signed in, the flags are ready and their attributes belong to this same
 * account; in every other case the answer is 'control'.
 */
import { useUserStore } from '@/account/stores/user';
import { useTypedGrowthBook } from '@/analytics/experiments';
import { useGrowthbookFlags } from '@/analytics/useGrowthbookFlags';
import type { UserActivity } from '@/talks/useUserActivityVideoIds';

export const HOME_RIBBONS_EXPERIMENT_VARIANT = {
  CONTROL: 'CONTROL',
  KEEP_WATCHING: 'KEEP-WATCHING',
  SAVED: 'SAVED',
} as const;

export type HomeRibbonsVariant = 'control' | UserActivity;

/**
 * Takes unknown because the flag comes from outside: an empty, missing or unfamiliar value ends as
 * 'control'.
 */
export function resolveHomeRibbonsVariant(value: unknown): HomeRibbonsVariant {
  if (value === HOME_RIBBONS_EXPERIMENT_VARIANT.KEEP_WATCHING) return 'keepWatching';
  if (value === HOME_RIBBONS_EXPERIMENT_VARIANT.SAVED) return 'saved';
  return 'control';
}

/** Whether the flags were worked out for this account, and not yet for whoever used the app before. */
export function areAttributesOf(
  profileId: string | number | null | undefined,
  { loggedIn, id }: Readonly<Record<string, unknown>>,
): boolean {
  // The underscore closes the id, so 4 does not match '42_device'. Without the Boolean test, a
  // missing profile would match an id that begins with 'undefined_'.
  return loggedIn === true && Boolean(profileId) && String(id ?? '').startsWith(`${profileId}_`);
}

/** Which of their own lists a signed-in reader finds on home. */
export function useHomeRibbonsExperiment(): { readonly variant: HomeRibbonsVariant } {
  const isAuthenticated = useUserStore((user) => Boolean(user.isAuthenticated));
  const profileId = useUserStore((user) => user.profile?.id);
  const attributes = useTypedGrowthBook().getAttributes();
  const { flags, ready } = useGrowthbookFlags();
  // After a change of account the flags can be ready and still be the last reader's, hence the
  // look at the attributes.
  const isDecided = isAuthenticated && ready && areAttributesOf(profileId, attributes);
  return { variant: isDecided ? resolveHomeRibbonsVariant(flags.homeRibbonsTest) : 'control' };
}
