/** Where the rest of the app plugs in what home's preparation needs, and tells it what it should know. */

import {
  enrichmentWaiters,
  type HomeDataResolver,
  type HomeEnrichmentRequester,
  type HomeOverlayProvider,
  type HomeSyncRequester,
  memory,
  requesterWaiters,
} from './memory';
import { resolveHomePreparation } from './resolve';
import { preparePendingSyncRound } from './round';
import { getHomePreparationState, isColdStart, isSnapshotInForceDue } from './state';

// The latest registration counts; null withdraws it.

export function registerHomeSyncRequester(requestSync: HomeSyncRequester | null): void {
  memory.requestSync = requestSync;
  requesterWaiters.lookAgain();
}

export function registerHomeDataResolver(resolveData: HomeDataResolver | null): void {
  memory.resolveData = resolveData;
}

export function registerHomeEnrichmentRequester(requestEnrichment: HomeEnrichmentRequester | null): void {
  memory.requestEnrichment = requestEnrichment;
  enrichmentWaiters.lookAgain();
  // Later, so that who registers can begin an attempt of its own first.
  if (requestEnrichment) queueMicrotask(() => void preparePendingSyncRound());
}

export function registerHomeOverlayProvider(provideOverlays: HomeOverlayProvider | null): void {
  memory.provideOverlays = provideOverlays;
}

export function setHomeOnline(isConnected: boolean | undefined): void {
  const isBack = isConnected === true && memory.isOnline !== true;
  memory.isOnline = isConnected;
  if (!isBack) return;
  void preparePendingSyncRound();
  const { hydrated, visible } = getHomePreparationState();
  if (hydrated && !visible && !isColdStart() && isSnapshotInForceDue()) memory.requestSync?.().catch(() => {});
}

export function setHomeSyncStatus(status: 'pending' | 'success' | 'error'): void {
  memory.syncStatus = status;
  void resolveHomePreparation();
}
