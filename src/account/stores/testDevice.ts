import { setImmediate } from 'node:timers/promises';
import { vi } from 'vitest';

type Store = 'keyValue' | 'secureStore';
type Operation = 'get' | 'set' | 'remove';

/** A phone for tests: its two stores outlive the app, which can be killed before any of its reads or writes. */
export function createTestDevice(pairs: Readonly<Record<string, string>> = {}) {
  const keyValue = new Map(Object.entries(pairs));
  const secrets = new Map<string, string>();
  /** Answers "error" or "hang" for operations that go wrong. */
  let fault: (store: Store, operation: Operation, key: string) => 'error' | 'hang' | undefined = () => undefined;
  let endRunningApp = () => {};

  /** Starts the app anew; it dies before its operation number `operationsToLive`. */
  async function start(operationsToLive = Number.POSITIVE_INFINITY) {
    endRunningApp();
    let left = operationsToLive;
    let isReplaced = false;
    let isKilled = false;
    endRunningApp = () => {
      isReplaced = true;
      left = 0;
    };
    const pass = async (store: Store, operation: Operation, key: string) => {
      await setImmediate();
      left -= 1;
      if (left < 0 && !isReplaced) isKilled = true;
      const trouble = left < 0 ? 'hang' : fault(store, operation, key);
      if (trouble === 'hang') await new Promise(() => {});
      if (trouble === 'error') throw new Error(`${store}.${operation} ${key}`);
    };
    const facility = (store: Store, map: Map<string, string>) => ({
      async get(key: string) {
        await pass(store, 'get', key);
        return map.get(key) ?? null;
      },
      async set(key: string, value: string) {
        await pass(store, 'set', key);
        map.set(key, value);
      },
      async setMany(added: Readonly<Record<string, string>>) {
        await pass(store, 'set', Object.keys(added).at(-1) ?? '');
        for (const [key, value] of Object.entries(added)) map.set(key, value);
      },
      async remove(...keys: string[]) {
        await pass(store, 'remove', keys.join());
        for (const key of keys) map.delete(key);
      },
    });
    vi.resetModules();
    vi.doMock('@/platform/keyValue', () => ({ keyValue: facility('keyValue', keyValue) }));
    vi.doMock('@/platform/secureStore', () => ({ secureStore: facility('secureStore', secrets) }));
    const [user, settings, progress, carryOver, legacy] = await Promise.all([
      import('./user'),
      import('./settings'),
      import('./progress'),
      import('./userCarryOver'),
      import('./legacy'),
    ]);
    /** Whether it died before its time, not because the next one was started. */
    const isDead = () => isKilled;
    const dieAfter = (operations: number) => {
      left = operations;
    };
    return { ...user, ...settings, ...progress, ...carryOver, ...legacy, isDead, dieAfter };
  }

  return {
    keyValue,
    secrets,
    start,
    /** The state part of a store's record. */
    record: (key: string) => JSON.parse(keyValue.get(key) ?? 'null')?.state,
    failWhen(answer: typeof fault) {
      fault = answer;
    },
  };
}

/** Gives the app the time for some hundred operations. */
export async function settle(turns = 60): Promise<void> {
  for (let turn = 0; turn < turns; turn += 1) await setImmediate();
}
