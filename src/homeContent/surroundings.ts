/** What the rest of the app has plugged in, and what it has told. */
import type { HomeData } from './snapshot';
import type { HomeOverlays } from './visibleHome';

/** Runs the content sync now; true when it succeeded. */
export type HomeSyncRequester = () => Promise<boolean>;
/** Reads home's content from the catalogue, with these talks as the recommendations. */
export type HomeDataResolver = (recommendedIds: readonly string[]) => Promise<HomeData>;
/** Which of these talks the device knows, from whatever source. */
export type HomeTalkFinder = (ids: readonly string[]) => Promise<readonly string[]>;
/**
 * Fetches an account's recommendations. It begins an attempt before its first wait, ends it with exactly one of complete
 * and fail, and rejects when the attempt fails or is stale, made for another reader.
 */
export type HomeEnrichmentRequester = (identity: string) => Promise<unknown>;
export type HomeOverlayProvider = () => Partial<HomeOverlays>;

/** The latest registration counts; null withdraws it. */
export interface Surroundings {
  requestSync: HomeSyncRequester | null;
  resolveData: HomeDataResolver | null;
  findTalks: HomeTalkFinder | null;
  requestEnrichment: HomeEnrichmentRequester | null;
  provideOverlays: HomeOverlayProvider | null;
  /** Only an explicit false counts as offline. */
  isOnline: boolean | undefined;
  syncStatus: 'pending' | 'success' | 'error';
  /** To be called after changes that somebody may wait for. */
  lookAgain(): void;
  /** Asks now and at each look, until the answer is other than undefined. */
  wait<T>(ask: () => T | undefined): Promise<T>;
}

export function createSurroundings(): Surroundings {
  const looks = new Set<() => void>();
  return {
    requestSync: null,
    resolveData: null,
    findTalks: null,
    requestEnrichment: null,
    provideOverlays: null,
    isOnline: undefined,
    syncStatus: 'pending',
    lookAgain() {
      for (const look of [...looks]) look();
    },
    wait(ask) {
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

/** The sync requester as soon as there is one; null once `isActive` says that nobody needs it any more. */
export const waitForSyncRequester = (
  surroundings: Surroundings,
  isActive: () => boolean,
): Promise<HomeSyncRequester | null> =>
  surroundings.wait(() => (isActive() ? (surroundings.requestSync ?? undefined) : null));
