/** New content on request: a pull, a tap on the offer, or content that was too old at the start. */

import { waitForEnrichmentOutcome } from './enrichment';
import {
  enrichmentWaiters,
  FORCED_PHASE_DEADLINE_MS,
  type HomeRefreshResult,
  memory,
  type Refresh,
  requesterWaiters,
  waitForSyncRequester,
} from './memory';
import { adopt, FAILED, resolveHomePreparation } from './resolve';
import { HOME_SNAPSHOT_ANONYMOUS } from './snapshot';
import {
  getHomePreparationState,
  isColdStart,
  isSnapshotInForceDue,
  publish,
  WITHDRAWN_OFFER,
  waitForHomeState,
} from './state';

export type { HomeRefreshResult };

const DEADLINE_MS = { manual: 10_000, forced: FORCED_PHASE_DEADLINE_MS };
/** Talks that were recommended a moment ago may still be on their way into the catalogue. */
const CANDIDATE_WAIT_MS = 5_000;

type ForcedRefreshListener = (result: HomeRefreshResult, durationMs: number) => void;
const forcedRefreshListeners = new Set<ForcedRefreshListener>();

/** Hears of each forced refresh that brought new content to the present reader. */
export function subscribeForcedHomeRefresh(listener: ForcedRefreshListener): () => void {
  forcedRefreshListeners.add(listener);
  return () => void forcedRefreshListeners.delete(listener);
}

/** Never rejects; a refresh that fails or takes too long leaves home as it was. */
export function refreshHome(kind: Refresh['kind'] = 'manual'): Promise<HomeRefreshResult> {
  const running = memory.refresh;
  if (running) {
    if (kind === 'manual') {
      running.kind = kind;
      withdrawOffer();
    }
    return running.promise;
  }
  const { generation, promptReady } = getHomePreparationState();
  const startedAt = Date.now();
  let isInTime = true;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const deadline = new Promise<HomeRefreshResult>((resolve) => {
    timer = setTimeout(() => {
      isInTime = false;
      enrichmentWaiters.lookAgain();
      requesterWaiters.lookAgain();
      resolve(FAILED);
    }, DEADLINE_MS[kind]);
  });
  const work = async (): Promise<HomeRefreshResult> => {
    await undefined; // the refresh is known as running before its first step
    return perform(refresh, promptReady, () => isInTime && getHomePreparationState().generation === generation);
  };
  const settle = (result: HomeRefreshResult): HomeRefreshResult => {
    clearTimeout(timer);
    if (memory.refresh === refresh) {
      memory.refresh = null;
      publish({ refreshing: false });
      // Content that was held back for this refresh still has to reach a home that has none.
      if (!result.success && getHomePreparationState().snapshot === null) void resolveHomePreparation();
    }
    if (refresh.kind === 'forced' && result.success && getHomePreparationState().generation === generation) {
      for (const listener of [...forcedRefreshListeners]) listener(result, Date.now() - startedAt);
    }
    return result;
  };
  const refresh: Refresh = { kind, promise: Promise.race([work().catch(() => FAILED), deadline]).then(settle) };
  memory.refresh = refresh;
  if (kind === 'manual') memory.round = null;
  publish({ refreshing: true, ...(kind === 'manual' && WITHDRAWN_OFFER) });
  return refresh.promise;
}

function withdrawOffer(): void {
  memory.round = null;
  publish(WITHDRAWN_OFFER);
}

async function perform(refresh: Refresh, wasOffered: boolean, isActive: () => boolean): Promise<HomeRefreshResult> {
  const { identity, generation, candidate, candidateIsPending, newContentAvailable } = getHomePreparationState();
  if (identity === null || memory.isOnline === false || !isActive()) return FAILED;
  const isPrepared = (candidateIsPending || wasOffered) && (newContentAvailable || wasOffered);
  if (refresh.kind === 'manual' && candidate && isPrepared) return adopt(candidate, { generation, isValid: isActive });

  const hasNews = await Promise.all([
    syncFor(refresh.kind, isActive),
    identity === HOME_SNAPSHOT_ANONYMOUS || enrichFor(refresh.kind, identity, isActive),
  ]);
  if (!hasNews.every(Boolean) || !isActive()) return FAILED;

  publish({ candidate: null });
  const hasCandidate = () => getHomePreparationState().candidate !== null;
  let isResolved = await resolveHomePreparation();
  if (isResolved && !hasCandidate()) isResolved = await resolveHomePreparation();
  if (isResolved && memory.recommendedIds && !hasCandidate() && isActive()) {
    await waitForHomeState(() => hasCandidate() || !isActive() || undefined, CANDIDATE_WAIT_MS);
  }
  const prepared = getHomePreparationState().candidate;
  if (!isActive() || !prepared) return FAILED;
  // Promoted by a pull that came during the refresh: it is the reader's own now.
  return adopt(prepared, { generation, isFresh: refresh.kind === 'forced', isValid: isActive });
}

async function syncFor(kind: Refresh['kind'], isActive: () => boolean): Promise<boolean> {
  let { requestSync } = memory;
  if (!requestSync) {
    if (kind === 'manual' || memory.syncStatus === 'success') return memory.syncStatus === 'success';
    requestSync = await waitForSyncRequester(isActive);
  }
  const isSynced = requestSync !== null && (await requestSync());
  if (isSynced) memory.syncStatus = 'success';
  return isSynced;
}

async function enrichFor(kind: Refresh['kind'], identity: string, isActive: () => boolean): Promise<boolean> {
  const { generation } = getHomePreparationState();
  if (kind === 'forced') return waitForEnrichmentOutcome(identity, generation, isActive);
  await memory.requestEnrichment?.(identity);
  return true;
}

/** Renews content that has grown old while the app was away; what comes of it is offered, never put onto the page. */
export async function refreshHomeIfDue(): Promise<void> {
  if (!isColdStart() && isSnapshotInForceDue()) await memory.requestSync?.();
}
