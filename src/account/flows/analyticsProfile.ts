import type { EngagementEvent } from '@/account/stores/userTypes';

// not built yet: the people properties that analytics keeps of the user.
export const syncAnalyticsProfile = (): Promise<void> => Promise.resolve();

/** A watched talk changes what is known of the user; other engagements don't. */
export async function syncAnalyticsProfileOnWatch({ action }: EngagementEvent): Promise<void> {
  if (action === 'watch') await syncAnalyticsProfile();
}
