/**
 * Decides what home shows: at once what is stored for this reader in this language, and newer content only when they ask
 * for it. A content sync opens a round; with it and the account's recommendations (`enrichment`) the catalogue is read
 * (`resolve`), which gives the candidate; where a reader would see a difference, it is offered, and a refresh adopts it.
 *
 * Each part holds its own state and is handed those before it. Everything runs on one thread: whatever waits takes a
 * guard before and asks it afterwards.
 */
import type { QueryClient } from '@tanstack/react-query';
import type { AppStateFacility } from '@/platform/appState/types';
import type { KeyValue } from '@/platform/keyValue/types';
import { createEnrichment } from './enrichment';
import { createHomeEntry } from './entry';
import { createFirstLoginRecord } from './firstLogin';
import { createFirstScreen } from './firstScreen';
import { createOffers } from './offers';
import { createHomeOwner } from './owner';
import { createRefreshes } from './refresh';
import { createResolution } from './resolve';
import { createSyncRounds } from './round';
import { createSight } from './sight';
import { createHomeState } from './state';
import { createHomeStorage } from './storage';
import {
  createSurroundings,
  type HomeDataResolver,
  type HomeEnrichmentRequester,
  type HomeOverlayProvider,
  type HomeSyncRequester,
  type HomeTalkFinder,
  type Surroundings,
} from './surroundings';
import { createWithdrawals } from './withdrawn';

export interface HomePartners {
  readonly keyValue: KeyValue;
  /** What screens have read; the first screen's part of it is kept for the next start. */
  readonly queryClient: QueryClient;
  readonly appState: Pick<AppStateFacility, 'subscribe'>;
}

export function createHomePreparation(partners: HomePartners) {
  const home = createHomeState();
  const storage = createHomeStorage(partners.keyValue);
  const firstScreen = createFirstScreen({ home, storage, ...partners });
  const surroundings = createSurroundings();
  const sight = createSight(home, surroundings, partners.appState);
  const firstLogin = createFirstLoginRecord(home);
  const offers = createOffers(home, firstLogin);
  const enrichment = createEnrichment(home, offers, surroundings);
  const resolution = createResolution({ home, storage, surroundings, firstLogin, offers, enrichment, sight });
  const refreshes = createRefreshes({ home, surroundings, offers, enrichment, resolution });
  const withdrawals = createWithdrawals({ home, storage, surroundings, sight });
  const rounds = createSyncRounds({ home, surroundings, offers, enrichment, resolution, refreshes, withdrawals });
  const entry = createHomeEntry({ home, surroundings, resolution, refreshes });
  const shared = { home, storage, surroundings, firstLogin, offers, enrichment, resolution, refreshes };
  const owner = createHomeOwner({ ...shared, firstScreen, rounds, entry });

  return {
    getHomePreparationState: home.get,
    subscribeHomePreparation: home.subscribe,
    isHomeIdentityCurrent: home.isOf,
    hasUsableHomeSnapshot: entry.hasUsableSnapshot,
    needsHomeResolution: (): boolean =>
      home.get().displayed === null || (enrichment.recommendedIds() !== null && home.get().candidate === null),

    ensureHomeIdentity: owner.ensure,
    markHomeStartupIdentityReady: owner.claimForStart,
    confirmHomeAccount: owner.confirm,
    clearHomePreparation: owner.clear,

    resolveHomePreparation: resolution.resolve,
    refreshHome: refreshes.refresh,
    refreshHomeIfDue: refreshes.refreshIfDue,
    subscribeForcedHomeRefresh: refreshes.subscribeForced,
    refreshHomeEnrichmentAfterSync(): Promise<void> {
      firstScreen.keepSoon();
      return rounds.open();
    },

    beginHomeEnrichment: enrichment.begin,
    completeHomeEnrichment(...outcome: Parameters<typeof enrichment.complete>): void {
      if (enrichment.complete(...outcome)) void resolution.resolve();
    },
    failHomeEnrichment(...attempt: Parameters<typeof enrichment.fail>): void {
      if (enrichment.fail(...attempt)) void resolution.resolve();
    },

    requestHomeEntrySync: entry.requestSync,
    waitForGenericHome: entry.waitForGeneric,
    waitForPersonalizedHome: entry.waitForPersonalized,

    // What the rest of the app plugs in; the latest registration counts, null withdraws it.
    registerHomeSyncRequester(requestSync: HomeSyncRequester | null): void {
      surroundings.requestSync = requestSync;
      surroundings.lookAgain();
    },
    registerHomeDataResolver(resolveData: HomeDataResolver | null): void {
      surroundings.resolveData = resolveData;
    },
    registerHomeTalkFinder(findTalks: HomeTalkFinder | null): void {
      surroundings.findTalks = findTalks;
    },
    registerHomeEnrichmentRequester(requestEnrichment: HomeEnrichmentRequester | null): void {
      surroundings.requestEnrichment = requestEnrichment;
      surroundings.lookAgain();
      // Later, so that who registers can begin an attempt of its own first.
      if (requestEnrichment) queueMicrotask(() => void rounds.prepare());
    },
    registerHomeOverlayProvider(provideOverlays: HomeOverlayProvider | null): void {
      surroundings.provideOverlays = provideOverlays;
    },

    // What it should know.
    setHomeOnline(isConnected: boolean | undefined): void {
      const isBack = isConnected === true && surroundings.isOnline !== true;
      surroundings.isOnline = isConnected;
      if (!isBack) return;
      void rounds.prepare();
      const { hydrated, visible } = home.get();
      if (hydrated && !visible) refreshes.refreshIfDue().catch(() => {});
    },
    setHomeSyncStatus(status: Surroundings['syncStatus']): void {
      surroundings.syncStatus = status;
      void resolution.resolve();
    },
    setHomeSyncLoading(syncLoading: boolean): void {
      home.publish({ syncLoading });
    },
    /** Home came to the front, or left it. */
    setHomeVisible(visible: boolean): void {
      const login = firstLogin.present();
      if (visible && login) login.hasEnteredHome = true;
      const { homeLoaderVisibility } = home.get();
      if (visible !== home.get().visible) {
        home.publish(
          visible ? { visible } : { visible, homeLoaderVisibility: { ...homeLoaderVisibility, pullAtom: false } },
        );
      }
      if (!visible) sight.leave();
    },
    /** The reader has scrolled or touched home. */
    noteHomeTouched: sight.touch,
    setHomePullAtomVisible(identity: string | null, pullAtom: boolean): void {
      const { homeLoaderVisibility } = home.get();
      if (!home.isOf(identity) || pullAtom === homeLoaderVisibility.pullAtom) return;
      home.publish({ homeLoaderVisibility: { ...homeLoaderVisibility, pullAtom } });
    },
  };
}
