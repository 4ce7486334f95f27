import type { StoreApi, UseBoundStore } from 'zustand';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { wait } from '@/core/withTimeout';
import { isRecord, type RecordStorage } from './recordStorage';

/** What others may ask about a store whose state outlives the app. */
export interface Persistence {
  hasHydrated(): boolean;
  /** Calls back once, when the saved state has arrived. Returns the way to stop listening. */
  onFinishHydration(listener: () => void): () => void;
  /** Fulfils once the saved state has arrived. */
  loaded(): Promise<void>;
  /** Fulfils when the present state is on the device; rejects when it can't be written now. */
  saved(): Promise<void>;
}

export type PersistedStore<S> = UseBoundStore<StoreApi<S>> & { readonly persist: Persistence };

export interface PersistOptions<S> {
  readonly storage: RecordStorage;
  /** Joins what was saved with what the user did before it arrived; by default the later change wins as a whole. */
  readonly merge?: (saved: Partial<S>, early: Partial<S>) => Partial<S>;
}

const FIRST_READ_RETRY_MS = 100;
const LAST_READ_RETRY_MS = 5_000;
const WRITE_RETRY_MS = 5_000; // a full device may have room again soon

/** A list stays a list and a record a record, whatever a damaged or older record holds. */
function fits(initial: unknown, saved: unknown): boolean {
  if (Array.isArray(initial)) return Array.isArray(saved);
  return isRecord(initial) ? isRecord(saved) : true;
}

/**
 * Keeps a store's state on the device: reads it once, then writes every change. Nothing is written before the saved
 * state is known, so a slow or failing read never costs the user what was there.
 */
export function persist<S extends object>(
  store: UseBoundStore<StoreApi<S>>,
  { storage, merge = (saved, early) => ({ ...saved, ...early }) }: PersistOptions<S>,
): PersistedStore<S> {
  const initial = store.getState();
  const waiting = new Set<() => void>();
  let hasHydrated = false;
  let running: Promise<void> = Promise.resolve();
  let next: Promise<void> | undefined;
  let retry: ReturnType<typeof setTimeout> | undefined;
  let isFailing = false;

  /** One write at a time, each of the newest state; changes during a write share the one after it. */
  const save = (): Promise<void> => {
    next ??= running
      .catch(() => {})
      .then(() => {
        next = undefined;
        // Functions and absent values drop out as JSON.
        return storage.write({ state: { ...store.getState() } as Record<string, unknown>, version: 0 });
      });
    running = next;
    return next;
  };

  const saveInBackground = () => {
    clearTimeout(retry);
    save().then(
      () => {
        isFailing = false;
      },
      (error) => {
        if (!isFailing) ErrorTracker.logError('persist.write', error);
        isFailing = true;
        clearTimeout(retry);
        retry = setTimeout(saveInBackground, WRITE_RETRY_MS);
      },
    );
  };

  const read = async () => {
    for (let pause = FIRST_READ_RETRY_MS; ; pause = Math.min(pause * 2, LAST_READ_RETRY_MS)) {
      try {
        return await storage.read();
      } catch (error) {
        if (pause === FIRST_READ_RETRY_MS) ErrorTracker.logError('persist.read', error);
        await wait(pause);
      }
    }
  };

  const load = async () => {
    const record = await read();
    const early = Object.entries(store.getState()).filter(([name, value]) => value !== initial[name as keyof S]);
    if (record) {
      const saved = Object.entries(record.state).filter(([name, value]) => fits(initial[name as keyof S], value));
      store.setState(merge(Object.fromEntries(saved) as Partial<S>, Object.fromEntries(early) as Partial<S>));
    }
    hasHydrated = true;
    store.subscribe(saveInBackground);
    // Unchanged records write nothing; one that was repaired or cleaned while reading does.
    if (record || early.length > 0) saveInBackground();
    for (const listener of waiting) listener();
    waiting.clear();
  };
  const loaded = load();

  const persistence: Persistence = {
    hasHydrated: () => hasHydrated,
    onFinishHydration(listener) {
      const call = () => listener();
      waiting.add(call);
      return () => void waiting.delete(call);
    },
    loaded: () => loaded,
    saved: () => loaded.then(save),
  };
  return Object.assign(store, { persist: persistence });
}
