/** From a content sync that succeeded to the offer of what it brought. */
import type { Enrichment } from './enrichment';
import type { Offers } from './offers';
import type { Refreshes } from './refresh';
import type { Resolution } from './resolve';
import { HOME_SNAPSHOT_ANONYMOUS } from './snapshot';
import type { HomeState } from './state';
import type { Surroundings } from './surroundings';
import type { Withdrawals } from './withdrawn';

interface Partners {
  readonly home: HomeState;
  readonly surroundings: Surroundings;
  readonly offers: Offers;
  readonly enrichment: Enrichment;
  readonly resolution: Resolution;
  readonly refreshes: Refreshes;
  readonly withdrawals: Withdrawals;
}

export type SyncRounds = ReturnType<typeof createSyncRounds>;

export function createSyncRounds(partners: Partners) {
  const { home, surroundings, offers, enrichment, resolution, refreshes, withdrawals } = partners;

  /** Takes the waiting round as far as it can go now. */
  async function prepare(): Promise<void> {
    const { identity, hydrated, refreshing } = home.get();
    const round = offers.presentRound();
    if (!round || identity === null || !hydrated || surroundings.isOnline === false) return;
    const isAnonymous = identity === HOME_SNAPSHOT_ANONYMOUS;
    if (isAnonymous || enrichment.isRunning() || (refreshing && enrichment.recommendedIds())) {
      round.attempt = enrichment.attempt();
      // The end of a running attempt leads on from here by itself.
      if (isAnonymous || !enrichment.isRunning()) await resolution.resolve();
      return;
    }
    const { requestEnrichment } = surroundings;
    if (refreshing || !requestEnrichment || round.isRequested) return;
    round.isRequested = true;
    const isSameHome = home.generationGuard();
    let attempt: number | undefined;
    try {
      const outcome = requestEnrichment(identity);
      attempt = enrichment.attempt(); // begun within the call
      await outcome;
    } catch {
      if (offers.presentRound() === round && [null, attempt].includes(round.attempt)) offers.dropRound();
      return;
    }
    if (isSameHome()) await resolution.resolve();
  }

  return {
    prepare,
    /** To be called after each sync that heard from the services. */
    async open(): Promise<void> {
      surroundings.syncStatus = 'success';
      withdrawals.remove().catch(() => {}); // the next sync finds them again
      if (refreshes.isManual()) return;
      offers.openRound();
      await prepare();
    },
  };
}
