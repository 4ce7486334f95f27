import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';

/** How long start-up waits for the saved state of the stores before it goes on with what is there. */
export const G10_TIMEOUT_MS = 5_000;

export interface PersistedStore {
  readonly persist: {
    hasHydrated(): boolean;
    /** Returns the way to stop listening. */
    onFinishHydration(listener: () => void): () => void;
  };
}

export interface HydrationGate {
  /** Fulfils once all stores have loaded or the time is over; never rejects. */
  readonly promise: Promise<void>;
  /** Gives up without fulfilling. */
  cancel(): void;
}

const component = 'createHydrationGate';

const asError = (failure: unknown): Error =>
  failure instanceof Error ? failure : new Error(`[${component}] ${String(failure)}`);

export function createHydrationGate(stores: readonly PersistedStore[], timeoutMs = G10_TIMEOUT_MS): HydrationGate {
  const pending = new Set(stores);
  const removers: (() => void)[] = [];
  let isSettled = false;
  let isReported = false;
  // A store that can't tell whether it has loaded: only the time limit opens the gate then.
  let isNeverLoading = false;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let fulfil = () => {};
  const promise = new Promise<void>((resolve) => {
    fulfil = resolve;
  });

  const report = (error: Error) => {
    if (!isReported) ErrorTracker.logError(error, { component });
    isReported = true;
  };
  const release = (): boolean => {
    if (isSettled) return false;
    isSettled = true;
    clearTimeout(timer);
    for (const remove of removers) {
      try {
        remove();
      } catch {}
    }
    return true;
  };
  const settle = () => {
    if (release()) fulfil();
  };
  const hold = (failure: unknown) => {
    isNeverLoading = true;
    report(asError(failure));
  };

  for (const store of stores) {
    try {
      removers.push(
        store.persist.onFinishHydration(() => {
          pending.delete(store);
          if (pending.size === 0 && !isNeverLoading) settle();
        }),
      );
    } catch (failure) {
      hold(failure);
      continue;
    }
    try {
      if (store.persist.hasHydrated()) pending.delete(store);
    } catch (failure) {
      hold(failure);
    }
  }

  if (pending.size === 0 && !isNeverLoading) {
    settle();
  } else if (!isSettled) {
    timer = setTimeout(() => {
      report(new Error(`[${component}] persisted stores did not hydrate within ${timeoutMs}ms`));
      settle();
    }, timeoutMs);
  }
  return { promise, cancel: () => void release() };
}

/** Waits without a limit. */
export async function waitForStoresHydrated(stores: readonly PersistedStore[]): Promise<void> {
  await Promise.all(
    stores.map(
      ({ persist }) =>
        new Promise<void>((resolve) => {
          if (persist.hasHydrated()) return resolve();
          const remove = persist.onFinishHydration(() => {
            remove();
            resolve();
          });
          if (persist.hasHydrated()) {
            remove();
            resolve();
          }
        }),
    ),
  );
}
