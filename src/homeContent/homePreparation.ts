/** The one preparation of home, by the names that the rest of the app uses. */
import { queryClient } from '@/data/queries/client';
import { appState } from '@/platform/appState';
import { keyValue } from '@/platform/keyValue';
import { createHomePreparation } from './createHomePreparation';

/**
 * Calls the factory once, when this module is first loaded, with the app's own storage, query
 * client and app state, and exports the functions it returns one by one. Importers therefore share
 * one preparation: what one registers or publishes is what the others meet. The functions are
 * taken off their object, so they must work without `this`.
 */
export const {
  getHomePreparationState,
  subscribeHomePreparation,
  isHomeIdentityCurrent,
  hasUsableHomeSnapshot,
  needsHomeResolution,
  ensureHomeIdentity,
  markHomeStartupIdentityReady,
  confirmHomeAccount,
  clearHomePreparation,
  resolveHomePreparation,
  refreshHome,
  refreshHomeIfDue,
  subscribeForcedHomeRefresh,
  refreshHomeEnrichmentAfterSync,
  beginHomeEnrichment,
  completeHomeEnrichment,
  failHomeEnrichment,
  requestHomeEntrySync,
  waitForGenericHome,
  waitForPersonalizedHome,
  registerHomeSyncRequester,
  registerHomeDataResolver,
  registerHomeTalkFinder,
  registerHomeEnrichmentRequester,
  registerHomeOverlayProvider,
  setHomeOnline,
  setHomeSyncStatus,
  setHomeSyncLoading,
  setHomeVisible,
  noteHomeTouched,
  setHomePullAtomVisible,
} = createHomePreparation({ keyValue, queryClient, appState });
