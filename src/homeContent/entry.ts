/** For whoever is led onto home: what is still to happen before they come to see it, and for how long it may hold them up. */
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { FORCED_PHASE_DEADLINE_MS, type Refreshes } from './refresh';
import type { HomeRefreshResult, Resolution } from './resolve';
import { isUsableHome } from './snapshot';
import type { HomeState } from './state';
import { type Surroundings, waitForSyncRequester } from './surroundings';

interface Partners {
  readonly home: HomeState;
  readonly surroundings: Surroundings;
  readonly resolution: Resolution;
  readonly refreshes: Refreshes;
}

export type HomeEntry = ReturnType<typeof createHomeEntry>;

export function createHomeEntry({ home, surroundings, resolution, refreshes }: Partners) {
  /** The renewal of content that was too old at the start. */
  let coldStart: Promise<HomeRefreshResult> | undefined;

  const hasUsableSnapshot = (identity: string | null): boolean =>
    home.isOf(identity) && home.get().snapshot !== null && !home.isColdStart();

  function waitFor(identity: string, timeoutMs: number, isReady: () => boolean): Promise<boolean> {
    if (isReady()) return Promise.resolve(true);
    const isSameHome = home.generationGuard();
    const outcome = home.wait(() => (isSameHome() && home.isOf(identity) ? isReady() || undefined : false), timeoutMs);
    void resolution.resolve();
    return outcome;
  }

  return {
    /** Something was stored for this reader and may be shown. */
    hasUsableSnapshot,

    /** Home shows its loader while old content is renewed; if that fails, the old content. */
    startColdStart(): void {
      const isSameHome = home.generationGuard();
      coldStart = refreshes.refresh('forced');
      void coldStart.then(({ success }) => {
        if (!isSameHome()) return;
        const { homeLoaderVisibility, snapshot } = home.get();
        home.publish({
          homeLoaderVisibility: { ...homeLoaderVisibility, dueLoader: false },
          ...(!success && { displayed: snapshot?.data ?? null }),
        });
      });
    },

    /** Until home shows this reader something, be it the general part alone. */
    waitForGeneric: (identity: string, timeoutMs = FORCED_PHASE_DEADLINE_MS): Promise<boolean> =>
      waitFor(identity, timeoutMs, () => {
        const { hydrated, displayed } = home.get();
        return home.isOf(identity) && hydrated && displayed !== null && isUsableHome(displayed);
      }),

    /** Until this reader has a home of their own. */
    waitForPersonalized(identity: string, timeoutMs = FORCED_PHASE_DEADLINE_MS): Promise<boolean> {
      if (!coldStart || !home.isColdStart() || !home.isOf(identity))
        return waitFor(identity, timeoutMs, () => hasUsableSnapshot(identity));
      const renewal = coldStart;
      return new Promise((resolve) => {
        const timer = setTimeout(() => resolve(false), timeoutMs);
        void renewal.then(({ success }) => {
          clearTimeout(timer);
          resolve(success);
        });
      });
    },

    /** A content sync; true when it succeeded and home is still theirs. */
    async requestSync(identity: string): Promise<boolean> {
      const isSameHome = home.generationGuard();
      const isCurrent = () => home.isOf(identity) && isSameHome() && surroundings.isOnline !== false;
      if (!isCurrent()) return false;
      let isExpired = false;
      const timer = setTimeout(() => {
        isExpired = true;
        surroundings.lookAgain();
      }, FORCED_PHASE_DEADLINE_MS);
      const unsubscribe = home.subscribe(surroundings.lookAgain);
      try {
        const requestSync = await waitForSyncRequester(surroundings, () => !isExpired && isCurrent());
        if (!requestSync || !isCurrent()) return false;
        return (await requestSync()) && isCurrent();
      } catch (failure) {
        ErrorTracker.logError('HomePreparation.entrySync', failure);
        return false;
      } finally {
        clearTimeout(timer);
        unsubscribe();
      }
    },
  };
}
