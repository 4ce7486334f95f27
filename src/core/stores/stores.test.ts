/*
 * Covers the runtime store, the start-up handler runner and the availability store that calls into
 * it. The stores and the handler table live for the whole file, and only the recorded `logError`
 * calls are cleared between tests. The missing-handler test therefore has to come before the tests
 * that inject an `initialization` or `startup` handler.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { ErrorTracker } from '../errorTracker/ErrorTracker';
import { useAppAvailabilityStore } from './appAvailabilityStore';
import { getRuntimeStore, useRuntimeStore } from './runtimeStore';
import { runStartupHandler, setStartupHandlers } from './startupHandlers';

const logError = vi.spyOn(ErrorTracker, 'logError').mockReturnValue();
beforeEach(() => logError.mockClear());

test('the runtime store tells of each change once', () => {
  const listener = vi.fn();
  const stop = useRuntimeStore.subscribe(listener);
  const wifi = { isConnected: true, isConnectionExpensive: false, networkType: 'wifi', cellularGeneration: '4g' };
  getRuntimeStore().setAppState('active');
  getRuntimeStore().setAppState('active');
  // The null connection is stored as undefined, and with type "unknown" that equals the initial
  // state, so the count stays at the one call from `setAppState`.
  getRuntimeStore().setNetworkState({ ...wifi, networkType: 'unknown', isConnected: null, cellularGeneration: null });
  expect(listener).toHaveBeenCalledTimes(1);

  getRuntimeStore().setNetworkState(wifi);
  getRuntimeStore().setNetworkState(wifi);
  expect(listener).toHaveBeenCalledTimes(2);
  // The "4g" passed in is dropped because the network type is "wifi".
  expect(getRuntimeStore().cellularGeneration).toBeUndefined();

  getRuntimeStore().setNetworkState({ ...wifi, networkType: 'cellular' });
  expect(getRuntimeStore().cellularGeneration).toBe('4g');
  stop();
});

test('a handler that is missing or fails is reported, and nothing is thrown', async () => {
  await runStartupHandler('startup');
  setStartupHandlers({
    startup: () => {
      throw 'no reason';
    },
  });
  await runStartupHandler('startup');
  const component = 'appAvailabilityStoreBridge.runStartupHandler';
  expect(logError.mock.calls).toEqual([
    [
      new Error('[appAvailabilityStoreBridge] startup could not run: no handler injected'),
      { component, name: 'startup' },
    ],
    [new Error('no reason'), { component, name: 'startup' }],
  ]);
});

test('initialization runs once at a time, each start-up for itself', async () => {
  const ends: (() => void)[] = [];
  // Each call hands its resolver to `ends`, so the test decides when a run finishes.
  const handler = vi.fn(() => new Promise<void>((resolve) => ends.push(resolve)));
  setStartupHandlers({ initialization: handler, startup: handler });
  const first = runStartupHandler('initialization');
  expect(runStartupHandler('initialization')).toBe(first);
  ends[0]?.();
  // The shared promise fulfils only after its in-flight entry is deleted, so the next request
  // starts a new run.
  await first;
  const second = runStartupHandler('initialization');
  expect(handler).toHaveBeenCalledTimes(2);
  ends[1]?.();
  await second;
  void runStartupHandler('startup');
  void runStartupHandler('startup');
  // Two initialization runs plus two overlapping startup runs; handlers are called synchronously,
  // so no wait is needed before counting.
  expect(handler).toHaveBeenCalledTimes(4);
});

test('a handler reads what the action that started it has written', () => {
  const seen: unknown[] = [];
  setStartupHandlers({
    initialization: () => seen.push(useAppAvailabilityStore.getState().hasRehydrated),
    syncAnalyticsProfile: () => seen.push(useAppAvailabilityStore.getState().hasStartedUp > 0),
  });
  useAppAvailabilityStore.getState().appRehydrated();
  useAppAvailabilityStore.getState().appStartedUp();
  // Nothing is awaited before this check, so both actions must write their state first and then
  // call the handler synchronously.
  expect(seen).toEqual([true, true]);
});
