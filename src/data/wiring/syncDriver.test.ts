/*
 * Runs the real driver on fake time, with the sync runs and the app's state replaced. A test sets
 * in `sync` how the runs end, starts the driver and moves the clock; the replaced runs note their
 * names in `sync.runs`, and what the driver publishes is merged into `progress`. The order and
 * number of those names show which runs took place, and whether they were forced.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import type { LiveStoreDatabase } from '../database/schema';
import { queryClient } from '../queries/client';
import type { SyncResult } from '../sync/runs';

/**
 * Vitest lifts the `vi.mock` calls above the imports, so what their factories use has to be lifted
 * too.
 */
const sync = vi.hoisted(() => ({
  isEmpty: false,
  talks: 'skipped' as SyncResult,
  translations: 'skipped' as SyncResult,
  runs: [] as string[],
  hold: Promise.resolve(),
  appState: { state: 'active', tell: (_: string) => {} },
}));
vi.mock('@/platform/appState', () => ({
  appState: {
    current: () => sync.appState.state,
    subscribe: (listener: (state: string) => void) => {
      // There is room for one listener. Stopping the driver puts an empty function back, so a
      // later `tell` reaches nobody.
      sync.appState.tell = listener;
      return () => {
        sync.appState.tell = () => {};
      };
    },
  },
}));
vi.mock('../sync/runs', () => {
  const end = async (
    name: string,
    result: SyncResult,
    fail?: (text: string) => void,
    succeed?: (text: string) => void,
  ) => {
    // Noted before the wait, so a run that `hold` keeps back counts already.
    sync.runs.push(name);
    await sync.hold;
    if (result !== 'skipped') (result === 'error' ? fail : succeed)?.(`${name} ${result}`);
    return result;
  };
  type Tell = (text: string) => void;
  return {
    shouldSyncDatabaseOnStartup: async () => sync.isEmpty,
    initializeDatabase: (_: unknown, __: string, fail: Tell, succeed: Tell) => end('all', sync.talks, fail, succeed),
    // The exclamation mark stands for a forced check: 'talks!' asks in any case, 'talks' only when
    // it is due.
    syncTalks: (_: unknown, __: string, fail: Tell, succeed: Tell, { forceCheck }: { forceCheck: boolean }) =>
      end(forceCheck ? 'talks!' : 'talks', sync.talks, fail, succeed),
    syncTranslations: (_: unknown, locale: string, fail: Tell, succeed: Tell) =>
      end(locale, sync.translations, fail, succeed),
  };
});

import { type SyncDriver, type SyncProgress, startSyncDriver } from './syncDriver';

let driver: SyncDriver;
let progress: Partial<SyncProgress>;
let isConnected = true;
const onComplete = vi.fn();
/**
 * No time passes, but promises that are ready are worked off, which takes an unheld run to its
 * end.
 */
const settled = () => vi.advanceTimersByTimeAsync(0);
const invalidate = vi.spyOn(queryClient, 'invalidateQueries');
const report = vi.spyOn(ErrorTracker, 'logError').mockReturnValue();

function start() {
  driver = startSyncDriver({
    database: {} as LiveStoreDatabase,
    locale: 'fr',
    isConnected: () => isConnected,
    onComplete,
    publish: (change) => Object.assign(progress, change),
  });
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  progress = {};
  isConnected = true;
  // Changed in place, because the replaced modules hold on to this very object.
  Object.assign(sync, { isEmpty: false, talks: 'skipped', translations: 'skipped', runs: [], hold: Promise.resolve() });
  sync.appState.state = 'active';
});
afterEach(() => {
  driver.stop();
  vi.useRealTimers();
});

test('the first run checks whatever is due, later ones only what is', async () => {
  sync.isEmpty = true;
  sync.talks = 'synced';
  start();
  await settled();
  expect(progress).toMatchObject({ shouldSync: true, successTalks: 'all synced', initialSyncSucceeded: true });
  expect([invalidate, onComplete].map((mock) => mock.mock.calls.length)).toEqual([1, 1]);

  sync.talks = 'skipped';
  // Exactly one interval of the driver. `isEmpty` is still true, yet the run is called 'talks' and
  // not 'all': only a driver's first run looks at it.
  await vi.advanceTimersByTimeAsync(300_000);
  expect(sync.runs).toEqual(['all', 'fr', 'talks', 'fr']);
  expect(progress).toMatchObject({ shouldSync: false, loading: false, initialSyncSettled: true });
  expect([invalidate, onComplete].map((mock) => mock.mock.calls.length)).toEqual([1, 1]);

  // An unchanged answer was still heard from the service, so `onComplete` goes from 1 to 2, while
  // the queries stay as they are.
  sync.translations = 'unchanged';
  expect(await driver.refresh()).toBe(true);
  expect(sync.runs.slice(4)).toEqual(['talks!', 'fr']);
  expect([invalidate, onComplete].map((mock) => mock.mock.calls.length)).toEqual([1, 2]);
});

test('a failure is mended as soon as there is a chance', async () => {
  sync.talks = 'error';
  isConnected = false;
  start();
  await settled();
  expect(progress).toMatchObject({ errorTalks: 'talks! error', initialSyncSucceeded: false, initialSyncSettled: true });
  expect(report).not.toHaveBeenCalled();
  expect(sync.runs).toEqual(['talks!', 'fr']);

  // Neither call may start a run without a connection, although the last one failed.
  driver.recheck(); // offline
  sync.appState.tell('active');
  await settled();
  expect(sync.runs).toHaveLength(2);

  isConnected = true;
  driver.recheck();
  // The run that `recheck` began is still going, so this is only remembered. Once that run has
  // failed, the wish starts another: 2 + 2 + 2 names.
  sync.appState.tell('active'); // during that run, which fails too
  await settled();
  expect(sync.runs).toHaveLength(6);
  expect(report).toHaveBeenCalledWith(new Error('talks! error'), { context: { phase: 'talks' } });

  sync.talks = 'unchanged';
  sync.appState.tell('active');
  await settled();
  expect(sync.runs.slice(6)).toEqual(['talks!', 'fr']);
  // After a run without failure neither has anything to mend, so the count stays at 8.
  sync.appState.tell('active');
  driver.recheck();
  await settled();
  expect(sync.runs).toHaveLength(8);
});

test('translations that fail hold back no talks, and are tried again', async () => {
  sync.talks = 'synced';
  sync.translations = 'error';
  start();
  await settled();
  expect(progress).toMatchObject({ errorTranslations: 'fr error', initialSyncSucceeded: true });
  expect(onComplete).toHaveBeenCalledTimes(1);
  // True in spite of the failed translations, as it speaks for the talks alone. The run still
  // counts as failed, which is why the app's return starts a third.
  expect(await driver.refresh()).toBe(true);
  sync.appState.tell('active');
  await settled();
  expect(sync.runs).toHaveLength(6);
});

test('one run at a time; a stopped driver is silent, but what it wrote is shown', async () => {
  start();
  // Comes before the driver's first `await` is over, so not even the first run gets to the
  // services.
  driver.stop();
  await settled();
  expect(sync.runs).toEqual([]);

  start();
  await settled();
  let release = () => {};
  sync.hold = new Promise<void>((resolve) => {
    release = resolve;
  });
  sync.talks = 'synced';
  const asked = [driver.refresh(), driver.refresh()];
  // Two intervals go by during the held run and add nothing; both refreshes share it too. The
  // third name is its 'talks!'.
  await vi.advanceTimersByTimeAsync(600_000);
  expect(sync.runs).toHaveLength(3);
  driver.stop();
  // A fresh object, in which anything published after the stop would show up.
  progress = {};
  release();
  expect(await Promise.all(asked)).toEqual([false, false]);
  expect(await driver.refresh()).toBe(false);
  expect(progress).toEqual({});
  expect([invalidate, onComplete].map((mock) => mock.mock.calls.length)).toEqual([1, 0]);
});
