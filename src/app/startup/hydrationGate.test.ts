/*
 * Tests the gate under a fake clock with small hand-made stores, one whose loading is finished by
 * hand and one that throws when asked. Besides the promise, the tests look at what is left behind:
 * listeners, timers and logged errors.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { createHydrationGate, type PersistedStore } from './hydrationGate';

/**
 * The answer of hasHydrated is fixed when the store is made; finish only calls the listeners, so
 * the gate has to react to the event itself.
 */
function store(isLoaded = false) {
  const listeners = new Set<() => void>();
  return {
    listeners,
    finish() {
      for (const listener of listeners) listener();
    },
    persist: {
      hasHydrated: () => isLoaded,
      onFinishHydration(listener: () => void) {
        listeners.add(listener);
        return () => void listeners.delete(listener);
      },
    },
  };
}
const broken: PersistedStore = {
  persist: {
    hasHydrated() {
      throw new Error('unreadable');
    },
    onFinishHydration: () => () => {},
  },
};

const logError = vi.spyOn(ErrorTracker, 'logError').mockImplementation(() => {});
beforeEach(() => {
  vi.useFakeTimers();
  logError.mockClear();
});
afterEach(() => void vi.useRealTimers());

/**
 * A promise can't be asked for its state, so a flag is set in then, and advancing by 0 ms lets
 * that callback run.
 */
const isOpen = async (promise: Promise<void>) => {
  let open = false;
  promise.then(() => {
    open = true;
  });
  await vi.advanceTimersByTimeAsync(0);
  return open;
};

it('opens at once over stores that have loaded, without a timer', async () => {
  expect(await isOpen(createHydrationGate([store(true), store(true)]).promise)).toBe(true);
  expect(await isOpen(createHydrationGate([]).promise)).toBe(true);
  expect(vi.getTimerCount()).toBe(0);
});

it('opens with the last store and lets go of all', async () => {
  const stores = [store(), store()] as const;
  const { promise } = createHydrationGate(stores);
  stores[0].finish();
  expect(await isOpen(promise)).toBe(false);
  stores[1].finish();
  expect(await isOpen(promise)).toBe(true);
  expect(stores.map(({ listeners }) => listeners.size)).toEqual([0, 0]);
  expect(logError).not.toHaveBeenCalled();
});

it.each([
  ['that never loads', store(), '[createHydrationGate] persisted stores did not hydrate within 5000ms'],
  ['that cannot tell', broken, 'unreadable'],
])('a store %s holds the gate until the limit, with one report', async (_name, held, message) => {
  const { promise } = createHydrationGate([store(true), held]);
  // Closed at 4,999 ms and open at 5,000 pins the limit exactly.
  await vi.advanceTimersByTimeAsync(4_999);
  expect(await isOpen(promise)).toBe(false);
  await vi.advanceTimersByTimeAsync(1);
  expect(await isOpen(promise)).toBe(true);
  // The broken store is reported when the gate is made, and the time-out then adds no second
  // message.
  expect(logError.mock.calls.map(([error]) => (error as unknown as Error).message)).toEqual([message]);
});

it('cancelled, it never opens', async () => {
  const held = store();
  const gate = createHydrationGate([held]);
  gate.cancel();
  // Past 5,000 ms, when a gate that wasn't cancelled would have opened.
  await vi.advanceTimersByTimeAsync(6_000);
  expect(await isOpen(gate.promise)).toBe(false);
  expect(held.listeners.size).toBe(0);
});
