/** What the preparation of home remembers for itself, and the partners it works with. */
import type { HomeData } from './snapshot';
import type { HomeOverlays } from './visibleHome';

/** Runs the content sync now; true when it succeeded. */
export type HomeSyncRequester = () => Promise<boolean>;
/** Reads home's content from the catalogue, with these talks as the recommendations. */
export type HomeDataResolver = (recommendedIds: readonly string[]) => Promise<HomeData>;
/**
 * Fetches an account's recommendations. It begins an attempt before its first wait, ends it with exactly one of complete
 * and fail, and rejects when the attempt fails or is stale, made for another reader.
 */
export type HomeEnrichmentRequester = (identity: string) => Promise<unknown>;
export type HomeOverlayProvider = () => Partial<HomeOverlays>;

export interface HomeRefreshResult {
  readonly success: boolean;
  /** Home shows something else than before. */
  readonly contentUpdated: boolean;
}

/** One successful content sync on its way to an offer. */
export interface SyncRound {
  readonly id: number;
  /** null while nobody's home is prepared; the first identity takes the round over. */
  readonly generation: number | null;
  /** The recommendations that the round waits for; null until they are being fetched. */
  readonly enrichmentAttempt: number | null;
  readonly requested: boolean;
}

export interface FirstLogin {
  readonly identityGeneration: number;
  readonly generation: number;
  readonly appliedAt: number;
  /** The general content that stands in at first is still to be found. */
  baselinePending: boolean;
  /** The account's own content is still to be offered. */
  offerPending: boolean;
  offerId: number | null;
  hasEnteredHome: boolean;
}

export interface Refresh {
  /** A pull during a forced refresh makes it a manual one. */
  kind: 'manual' | 'forced';
  readonly promise: Promise<HomeRefreshResult>;
}

interface Memory {
  requestSync: HomeSyncRequester | null;
  resolveData: HomeDataResolver | null;
  requestEnrichment: HomeEnrichmentRequester | null;
  provideOverlays: HomeOverlayProvider | null;
  /** Only an explicit false counts as offline. */
  isOnline: boolean | undefined;
  syncStatus: 'pending' | 'success' | 'error';
  enrichmentAttempt: number;
  isEnrichmentRunning: boolean;
  failedAttempt: number | null;
  /** null while unknown. */
  recommendedIds: readonly string[] | null;
  recommendationTokens: Readonly<Record<string, string>>;
  round: SyncRound | null;
  lastOfferId: number;
  firstLogin: FirstLogin | null;
  /** The renewal of content that was too old at the start. */
  coldStart: { readonly generation: number; readonly result: Promise<HomeRefreshResult> } | null;
  resolution: { readonly generation: number; readonly attempt: number; readonly promise: Promise<boolean> } | null;
  refresh: Refresh | null;
}

export const memory: Memory = {
  requestSync: null,
  resolveData: null,
  requestEnrichment: null,
  provideOverlays: null,
  isOnline: undefined,
  syncStatus: 'pending',
  enrichmentAttempt: 0,
  isEnrichmentRunning: false,
  failedAttempt: null,
  recommendedIds: null,
  recommendationTokens: {},
  round: null,
  lastOfferId: 0,
  firstLogin: null,
  coldStart: null,
  resolution: null,
  refresh: null,
};

/** How long old content may hold back home, and how long start-up's word on whose home it is counts. */
export const FORCED_PHASE_DEADLINE_MS = 5_000;

export function nextOfferId(): number {
  memory.lastOfferId += 1;
  return memory.lastOfferId;
}

/** People who wait for something that is looked at again whenever it may have changed. */
export function createWaiters() {
  const looks = new Set<() => void>();
  return {
    lookAgain(): void {
      for (const look of [...looks]) look();
    },
    /** The first answer other than undefined. */
    wait<T>(ask: () => T | undefined): Promise<T> {
      return new Promise((resolve) => {
        const look = () => {
          const answer = ask();
          if (answer === undefined) return;
          looks.delete(look);
          resolve(answer);
        };
        looks.add(look);
        look();
      });
    },
  };
}

export const requesterWaiters = createWaiters();
export const enrichmentWaiters = createWaiters();

/** The sync requester as soon as there is one; null once `isActive` says that nobody needs it any more. */
export const waitForSyncRequester = (isActive: () => boolean): Promise<HomeSyncRequester | null> =>
  requesterWaiters.wait(() => (isActive() ? (memory.requestSync ?? undefined) : null));
