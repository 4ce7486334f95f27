/** New content on request: a pull, a tap on the offer, or content that was too old at the start. */
import type { Enrichment } from './enrichment';
import type { Offers } from './offers';
import { FAILED, type HomeRefreshResult, type Resolution } from './resolve';
import { HOME_SNAPSHOT_ANONYMOUS } from './snapshot';
import { type HomeState, WITHDRAWN_OFFER } from './state';
import { type Surroundings, waitForSyncRequester } from './surroundings';

/** How long old content may hold back home, and how long start-up's word on whose home it is counts. */
export const FORCED_PHASE_DEADLINE_MS = 5_000;
const DEADLINE_MS = { manual: 10_000, forced: FORCED_PHASE_DEADLINE_MS };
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
        // Content that was held back for this refresh still has to reach a home that has none.
        if (!result.success && home.get().snapshot === null) void resolution.resolve();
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

    const hasNews = await Promise.all([
      sync(own.kind, isActive),
      identity === HOME_SNAPSHOT_ANONYMOUS || enrich(own.kind, identity, isActive),
    ]);
    if (!hasNews.every(Boolean) || !isActive()) return FAILED;

    home.publish({ candidate: null });
    const hasCandidate = () => home.get().candidate !== null;
    let isResolved = await resolution.resolve();
    if (isResolved && !hasCandidate()) isResolved = await resolution.resolve();
    if (isResolved && enrichment.recommendedIds() && !hasCandidate() && isActive()) {
      await home.wait(() => hasCandidate() || !isActive() || undefined, CANDIDATE_WAIT_MS);
    }
    const prepared = home.get().candidate;
    if (!isActive() || !prepared) return FAILED;
    // Promoted by a pull that came during the refresh: it is the reader's own now.
    return resolution.adopt(prepared, { isFresh: own.kind === 'forced', isValid: isActive });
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
    await surroundings.requestEnrichment?.(identity);
    return true;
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
