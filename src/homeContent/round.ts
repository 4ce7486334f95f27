/** From a content sync that succeeded to the offer of what it brought. */
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { FORCED_PHASE_DEADLINE_MS, memory, nextOfferId, requesterWaiters, waitForSyncRequester } from './memory';
import { resolveHomePreparation } from './resolve';
import { HOME_SNAPSHOT_ANONYMOUS } from './snapshot';
import { getHomePreparationState, publish, subscribeHomePreparation, WITHDRAWN_OFFER } from './state';

/** To be called after each sync that heard from the services. */
export async function refreshHomeEnrichmentAfterSync(): Promise<void> {
  memory.syncStatus = 'success';
  if (memory.refresh?.kind === 'manual') return; // it puts on the page what it finds
  const { identity, generation } = getHomePreparationState();
  memory.round = {
    id: nextOfferId(),
    generation: identity === null ? null : generation,
    enrichmentAttempt: null,
    requested: false,
  };
  publish(WITHDRAWN_OFFER);
  await preparePendingSyncRound();
}

/** Takes the waiting round as far as it can go now. */
export async function preparePendingSyncRound(): Promise<void> {
  const { identity, generation, hydrated } = getHomePreparationState();
  const { round } = memory;
  if (!round || identity === null || !hydrated || memory.isOnline === false || round.generation !== generation) return;
  const bind = () => {
    memory.round = { ...round, enrichmentAttempt: memory.enrichmentAttempt };
  };
  const isAnonymous = identity === HOME_SNAPSHOT_ANONYMOUS;
  // The end of a running attempt leads on from here by itself.
  if (memory.isEnrichmentRunning && !isAnonymous) return bind();
  if (isAnonymous || (memory.refresh && memory.recommendedIds)) {
    bind();
    await resolveHomePreparation();
    return;
  }
  if (memory.refresh || !memory.requestEnrichment || round.requested) return;
  await requestEnrichment(identity, generation);
}

async function requestEnrichment(identity: string, generation: number): Promise<void> {
  if (!memory.round || !memory.requestEnrichment) return;
  const { id } = memory.round;
  memory.round = { ...memory.round, requested: true };
  let attempt: number | undefined;
  try {
    const outcome = memory.requestEnrichment(identity);
    attempt = memory.enrichmentAttempt; // begun within the call
    await outcome;
  } catch {
    const { round } = memory;
    if (round?.id === id && [null, attempt].includes(round.enrichmentAttempt)) memory.round = null;
    return;
  }
  if (getHomePreparationState().generation === generation) await resolveHomePreparation();
}

/** A content sync for whoever is being led onto home; true when it succeeded and home is still theirs. */
export async function requestHomeEntrySync(identity: string): Promise<boolean> {
  const { generation } = getHomePreparationState();
  const isCurrent = () => {
    const state = getHomePreparationState();
    return state.identity === identity && state.generation === generation && memory.isOnline !== false;
  };
  if (!isCurrent()) return false;
  let isExpired = false;
  const timer = setTimeout(() => {
    isExpired = true;
    requesterWaiters.lookAgain();
  }, FORCED_PHASE_DEADLINE_MS);
  const unsubscribe = subscribeHomePreparation(requesterWaiters.lookAgain);
  try {
    const requestSync = await waitForSyncRequester(() => !isExpired && isCurrent());
    if (!requestSync || !isCurrent()) return false;
    return (await requestSync()) && isCurrent();
  } catch (failure) {
    ErrorTracker.logError('HomePreparation.entrySync', failure);
    return false;
  } finally {
    clearTimeout(timer);
    unsubscribe();
  }
}
