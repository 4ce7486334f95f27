/** New content on request: a pull, a tap on the offer, or content that was too old at the start. */
import { withTimeout } from '@/core/withTimeout';
import type { Enrichment } from './enrichment';
import type { Offers } from './offers';
import { FAILED, type HomeRefreshResult, type Resolution } from './resolve';
import { HOME_SNAPSHOT_ANONYMOUS, type HomeData } from './snapshot';
import { type HomeState, WITHDRAWN_OFFER } from './state';
import { type Surroundings, waitForSyncRequester } from './surroundings';

/** How long old content may hold back home, and how long start-up's word on whose home it is counts. */
export const FORCED_PHASE_DEADLINE_MS = 5_000;
const DEADLINE_MS = { manual: 10_000, forced: FORCED_PHASE_DEADLINE_MS };
/** Recommendations are given up that long before the end, so that the rest of home is still renewed in time. */
const GENERAL_PART_MS = 1_000;
/** Talks that were recommended a moment ago may still be on their way into the catalogue. */
const CANDIDATE_WAIT_MS = 5_000;

interface Refresh {
  /** A pull during a forced refresh makes it a manual one. */
  kind: 'manual' | 'forced';
  readonly promise: Promise<HomeRefreshResult>;
}

type ForcedRefreshListener = (result: HomeRefreshResult, durationMs: number) => void;

interface Partners {
  readonly home: HomeState;
  readonly surroundings: Surroundings;
  readonly offers: Offers;
  readonly enrichment: Enrichment;
  readonly resolution: Resolution;
}

export type Refreshes = ReturnType<typeof createRefreshes>;

export function createRefreshes({ home, surroundings, offers, enrichment, resolution }: Partners) {
  let running: Refresh | null = null;
  const forcedRefreshListeners = new Set<ForcedRefreshListener>();

  /** Never rejects; a refresh that fails or takes too long leaves home as it was. */
  function refresh(kind: Refresh['kind'] = 'manual'): Promise<HomeRefreshResult> {
    if (kind === 'manual') offers.dropRound();
    if (running) {
      if (kind === 'manual') {
        running.kind = kind;
        home.publish(WITHDRAWN_OFFER);
      }
      return running.promise;
    }
    const wasOffered = home.get().promptReady;
    const isSameHome = home.generationGuard();
    const startedAt = Date.now();
    let isInTime = true;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const deadline = new Promise<HomeRefreshResult>((resolve) => {
      timer = setTimeout(() => {
        isInTime = false;
        surroundings.lookAgain();
        resolve(FAILED);
      }, DEADLINE_MS[kind]);
    });
    const work = async (): Promise<HomeRefreshResult> => {
      await undefined; // the refresh is known as running before its first step
      return perform(own, wasOffered, () => isInTime && isSameHome());
    };
    const settle = (result: HomeRefreshResult): HomeRefreshResult => {
      clearTimeout(timer);
      if (running === own) {
        running = null;
        home.publish({ refreshing: false });
        // Content that was held back for this refresh still has to reach a home that has none, or an old one.
        if (!result.success && (home.get().snapshot === null || home.isSnapshotDue())) void resolution.resolve();
      }
      if (own.kind === 'forced' && result.success && isSameHome()) {
        for (const listener of [...forcedRefreshListeners]) listener(result, Date.now() - startedAt);
      }
      return result;
    };
    const own: Refresh = { kind, promise: Promise.race([work().catch(() => FAILED), deadline]).then(settle) };
    running = own;
    home.publish({ refreshing: true, ...(kind === 'manual' && WITHDRAWN_OFFER) });
    return own.promise;
  }

  async function perform(own: Refresh, wasOffered: boolean, isActive: () => boolean): Promise<HomeRefreshResult> {
    const { identity, candidate, candidateIsPending, newContentAvailable } = home.get();
    if (identity === null || surroundings.isOnline === false || !isActive()) return FAILED;
    const isPrepared = (candidateIsPending || wasOffered) && (newContentAvailable || wasOffered);
    if (own.kind === 'manual' && candidate && isPrepared) return resolution.adopt(candidate, { isValid: isActive });

    const givenUpAt = Date.now() + DEADLINE_MS[own.kind] - GENERAL_PART_MS;
    const enriched =
      identity === HOME_SNAPSHOT_ANONYMOUS ||
      withTimeout(enrich(own.kind, identity, isActive), givenUpAt - Date.now()).then((outcome) => outcome === true);
    // Without a sync there is nothing new to show, whatever is recommended: nobody waits for that.
    if (!(await sync(own.kind, isActive)) || !isActive()) return FAILED;

    const isEnriched = await enriched;
    if (!isActive()) return FAILED;
    const whole = isEnriched ? await prepareCandidate(givenUpAt, isActive) : null;
    if (whole && isActive()) {
      // Promoted by a pull that came during the refresh: it is the reader's own now.
      const isRenewal = own.kind === 'forced';
      return resolution.adopt(whole, { ...(isRenewal && { maxAgeKind: 'normal' }), isValid: isActive });
    }
    // Recommendations that are only late are still to be offered.
    const general = isActive() && (await resolution.readGeneral());
    return general
      ? resolution.adopt(general, { maxAgeKind: 'short', isValid: isActive, consumeRound: false })
      : FAILED;
  }

  /** What has just been synced, with the recommendations that are known; null when it isn't complete in time. */
  async function prepareCandidate(givenUpAt: number, isActive: () => boolean): Promise<HomeData | null> {
    home.publish({ candidate: null });
    const hasCandidate = () => home.get().candidate !== null;
    let isResolved = await resolution.resolve();
    if (isResolved && !hasCandidate()) isResolved = await resolution.resolve();
    if (isResolved && enrichment.recommendedIds() && !hasCandidate() && isActive()) {
      const restMs = Math.min(CANDIDATE_WAIT_MS, givenUpAt - Date.now());
      await home.wait(() => hasCandidate() || !isActive() || undefined, restMs);
    }
    return home.get().candidate;
  }

  async function sync(kind: Refresh['kind'], isActive: () => boolean): Promise<boolean> {
    let { requestSync } = surroundings;
    if (!requestSync) {
      if (kind === 'manual' || surroundings.syncStatus === 'success') return surroundings.syncStatus === 'success';
      requestSync = await waitForSyncRequester(surroundings, isActive);
    }
    const isSynced = requestSync !== null && (await requestSync());
    if (isSynced) surroundings.syncStatus = 'success';
    return isSynced;
  }

  async function enrich(kind: Refresh['kind'], identity: string, isActive: () => boolean): Promise<boolean> {
    if (kind === 'forced') return enrichment.waitForOutcome(identity, isActive);
    try {
      await surroundings.requestEnrichment?.(identity);
      return true;
    } catch {
      return false;
    }
  }

  return {
    refresh,
    /** The running refresh puts on the page what it finds. */
    isManual: () => running?.kind === 'manual',
    /** A refresh for an earlier reader goes on without effect. */
    forget(): void {
      running = null;
    },
    /** Hears of each forced refresh that brought new content to the present reader. */
    subscribeForced(listener: ForcedRefreshListener): () => void {
      forcedRefreshListeners.add(listener);
      return () => void forcedRefreshListeners.delete(listener);
    },
    /** Renews content that has grown old while the app was away; what comes of it is offered, never put onto the page. */
    async refreshIfDue(): Promise<void> {
      if (!home.isColdStart() && home.isSnapshotDue()) await surroundings.requestSync?.();
    },
  };
}
