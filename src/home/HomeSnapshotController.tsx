/*
 * Runs home's side effects for as long as the component is mounted. Its hooks hand the sync's
 * refresh, the database readers and the overlay reader to the home preparation, and report network
 * and sync state to it. Resolving is asked for when the owner is known, when there is a database,
 * on a poll and after a query is invalidated. The registrations are undone with null when what
 * they close over changes and on unmount, so no reader outlives its database or language.
 */
import { useEffect } from 'react';
import { useUserStore } from '@/account/stores/user';
import { Analytics } from '@/analytics/Analytics';
import { OPERATING_SYSTEM } from '@/analytics/operatingSystem';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { queryClient } from '@/data/queries/client';
import { useDatabase } from '@/data/queries/useDatabaseQuery';
import { plimpFull } from '@/data/services/imagePresets';
import { useLiveStoreSync } from '@/data/wiring/useLiveStoreSync';
import {
  ensureHomeIdentity,
  getHomePreparationState,
  needsHomeResolution,
  refreshHomeEnrichmentAfterSync,
  refreshHomeIfDue,
  registerHomeDataResolver,
  registerHomeOverlayProvider,
  registerHomeSyncRequester,
  registerHomeTalkFinder,
  resolveHomePreparation,
  setHomeOnline,
  setHomeSyncLoading,
  setHomeSyncStatus,
  subscribeForcedHomeRefresh,
  subscribeHomePreparation,
} from '@/homeContent/homePreparation';
import { getHomeIdentity } from '@/homeContent/identity';
import { arrangeHome } from '@/homeContent/visibleHome';
import { useAppLocale } from '@/i18n/LocaleProvider';
import { appState } from '@/platform/appState';
import { prepareImage } from '@/ui/CacheableImage';
import { collectHomeOverlays, createHomeDataResolver, findStoredTalks } from './homeData';

/** How soon home looks again for what it lacks. */
const POLL_MS = 500;

/** Joins the content sync, the catalogue and the preparation of home, which don't know one another. Draws nothing. */
export function HomeSnapshotController() {
  const isConnected = useRuntimeStore((state) => state.isConnected);
  useHomeSync(isConnected);
  useEffect(() => setHomeOnline(isConnected), [isConnected]);
  useEffect(
    () =>
      subscribeForcedHomeRefresh(({ contentUpdated }, loadDurationMs) =>
        logPullToRefreshEvent({ triggerSource: 'forced_update', contentUpdated, loadDurationMs }),
      ),
    [],
  );
  useHomeOwner();
  useHomeContent();
  useEffect(refreshOnReturn, []);
  useEffect(prepareFirstPicture, []);
  return null;
}

/** The large picture is on its way before home is on the screen. */
function prepareFirstPicture(): () => void {
  const stop = subscribeHomePreparation(() => {
    const { displayed } = getHomePreparationState();
    if (!displayed) return;
    // Ends at the first displayed content, even if that has no spotlight, so later changes start
    // no further pictures.
    stop();
    const { spotlight } = arrangeHome(displayed);
    if (spotlight) prepareImage(plimpFull(spotlight.imageUrl));
  });
  return stop;
}

function useHomeSync(isConnected: boolean | undefined): void {
  const database = useDatabase();
  const sync = useLiveStoreSync(true, refreshHomeEnrichmentAfterSync, isConnected);
  const { refresh, loading, initialSyncSettled, initialSyncSucceeded } = sync;
  useEffect(() => {
    if (!database) return;
    registerHomeSyncRequester(refresh);
    return () => registerHomeSyncRequester(null);
  }, [database, refresh]);
  useEffect(() => setHomeSyncLoading(loading), [loading]);
  useEffect(() => {
    // Success or error counts only once the first sync has settled; until then the status is
    // pending, whatever initialSyncSucceeded says.
    if (initialSyncSettled) setHomeSyncStatus(initialSyncSucceeded ? 'success' : 'error');
    else setHomeSyncStatus('pending');
  }, [initialSyncSettled, initialSyncSucceeded]);
}

function useHomeOwner(): void {
  const identity = useUserStore(getHomeIdentity);
  const locale = useAppLocale();
  useEffect(() => {
    if (identity === null) return;
    // One step waits for the other: the identity is ensured before anything is resolved, and the
    // refresh comes last. A change of language alone runs all three again.
    void ensureHomeIdentity(identity, { locale }).then(async () => {
      await resolveHomePreparation();
      await refreshHomeIfDue();
    });
  }, [identity, locale]);
}

function useHomeContent(): void {
  const database = useDatabase();
  const locale = useAppLocale();
  useEffect(() => {
    if (!database) return;
    registerHomeDataResolver(createHomeDataResolver(database));
    registerHomeTalkFinder((ids) => findStoredTalks(database, ids));
    // Comes after both registrations so that it can use them, and spares the first content the
    // wait for a poll.
    void resolveHomePreparation();
    const timer = setInterval(() => {
      if (needsHomeResolution()) void resolveHomePreparation();
    }, POLL_MS);
    const unsubscribe = queryClient.getQueryCache().subscribe((event) => {
      // An invalidation asks at once, whether or not home lacks something; other cache events,
      // such as a finished fetch, are passed over.
      if (event.type === 'updated' && event.action.type === 'invalidate') void resolveHomePreparation();
    });
    return () => {
      clearInterval(timer);
      unsubscribe();
      registerHomeDataResolver(null);
      registerHomeTalkFinder(null);
    };
  }, [database]);
  // Apart from the effect above, so that a new language swaps the overlay reader without
  // restarting the poll or dropping the resolver with the data it remembers.
  useEffect(() => {
    registerHomeOverlayProvider(() => collectHomeOverlays(queryClient, locale));
    return () => registerHomeOverlayProvider(null);
  }, [locale]);
}

function refreshOnReturn(): () => void {
  let known = appState.current();
  return appState.subscribe((state) => {
    // Only background followed directly by active counts: active, inactive, active refreshes
    // nothing. The comparison must come before known is overwritten.
    const isReturn = state === 'active' && known === 'background';
    known = state;
    if (isReturn && getHomePreparationState().identity !== null) void refreshHomeIfDue();
  });
}

export function logPullToRefreshEvent(refresh: {
  readonly triggerSource: 'manual' | 'forced_update';
  readonly contentUpdated: boolean;
  readonly loadDurationMs: number;
  /** The how-manyth offer the reader took up. */
  readonly promptOccurrence?: number;
}): void {
  // The occurrence is sent for manual refreshes only, as 0 when left out. A connection that isn't
  // known yet is logged as no internet.
  const { triggerSource, contentUpdated, loadDurationMs, promptOccurrence = 0 } = refresh;
  void Analytics.logEvent('pull_to_refresh', {
    trigger_source: triggerSource,
    content_updated: contentUpdated,
    load_duration_ms: loadDurationMs,
    has_internet: useRuntimeStore.getState().isConnected === true,
    'Operating System': OPERATING_SYSTEM,
    ...(triggerSource === 'manual' && { prompt_occurrence: promptOccurrence }),
  });
}
