/*
 * Plays the pill's stored counts and the refresh's turning time against vitest's fake clock. Each
 * call of start() makes a new store over the same Map, which stands for the app being started
 * again on one device. The tests then ask for an occurrence, move the clock or hold back a write,
 * and compare both the answer and the stored JSON.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { getRefreshRestOffset } from './geometry';
import { createPullPromptStore } from './promptStore';
import { isWithinPromptCap, PROMPT_NEVER_PULLED_RETRY_MS } from './timing';
import { spinWhile } from './usePullRefreshController';

/**
 * The reader's identity is the last part of the key, so the tests can put a record in place before
 * a start or read it afterwards.
 */
const KEY = '@home_refresh_prompt_v2/anonymous';
const NOW = Date.UTC(2026, 0, 1);

/** A device whose storage outlives the app. */
function createDevice() {
  const pairs = new Map<string, string>();
  // Both functions are mocks, so that one test can delay or refuse a single call while the others
  // still reach the Map.
  const storage = {
    get: vi.fn(async (key: string) => pairs.get(key) ?? null),
    set: vi.fn(async (key: string, value: string) => void pairs.set(key, value)),
  };
  // Hydrates before it hands the store over, so a test begins with the record already looked up,
  // or with that lookup failed.
  const start = async (identity = 'anonymous') => {
    const store = createPullPromptStore(storage);
    await store.hydrate(identity);
    return store;
  };
  return { pairs, storage, start };
}

// Every test begins at NOW, which is why the expected lastShownAt can be an exact number.
beforeEach(() => vi.useFakeTimers({ now: NOW }));
afterEach(() => vi.useRealTimers());

it('one pill a start and two in all; a third a month later, for who never refreshed by hand', async () => {
  const { pairs, start } = createDevice();
  const first = await start();
  expect(await first.reserveOccurrence(1)).toBe(1);
  // Another offer does not help: the limit of one pill belongs to the start, not to the offer's
  // number.
  expect(await first.reserveOccurrence(2)).toBe(null);
  expect(await (await start()).reserveOccurrence(1)).toBe(2);
  expect(pairs.get(KEY)).toBe(JSON.stringify({ shownCount: 2, everUsed: false, lastShownAt: NOW }));

  // One millisecond short of 30 days is refused and exactly 30 days is enough, since the cap
  // compares with >=.
  vi.setSystemTime(NOW + PROMPT_NEVER_PULLED_RETRY_MS - 1);
  expect(await (await start()).reserveOccurrence(1)).toBe(null);
  vi.setSystemTime(NOW + PROMPT_NEVER_PULLED_RETRY_MS);
  expect(await (await start()).reserveOccurrence(1)).toBe(3);
  // After the third pill no length of time brings a fourth, because a shownCount above 2 ends it.
  vi.setSystemTime(NOW + 5 * PROMPT_NEVER_PULLED_RETRY_MS);
  expect(await (await start()).reserveOccurrence(1)).toBe(null);
  // Far more than a month lies between 0 and NOW, so only everUsed can be what refuses here.
  expect(isWithinPromptCap({ shownCount: 2, everUsed: true, lastShownAt: 0 }, NOW)).toBe(false);
});

it('a count that takes longer than a second to write shows no pill, but is not forgotten', async () => {
  const { pairs, storage, start } = createDevice();
  const store = await start();
  let write = () => {};
  // Only the next write is held: the pair reaches the Map when write() is called, not when the
  // store asks for it.
  storage.set.mockImplementationOnce((key, value) => {
    return new Promise((resolve) => {
      write = () => resolve(void pairs.set(key, value));
    });
  });
  const reserved = store.reserveOccurrence(1);
  // The async form also lets pending promises go on between timers, which the waiting reservation
  // needs.
  await vi.advanceTimersByTimeAsync(1_000);
  expect(await reserved).toBe(null);
  write();
  // The count arrives late and the use comes after it; the record must hold both, shownCount 1 and
  // everUsed true.
  store.recordUse();
  await store.flush();
  expect(JSON.parse(pairs.get(KEY) ?? '')).toEqual({ shownCount: 1, everUsed: true, lastShownAt: NOW });
});

it('a record that could not be read is read again before anything is written over it', async () => {
  const { pairs, storage, start } = createDevice();
  pairs.set(KEY, JSON.stringify({ shownCount: 2, everUsed: false, lastShownAt: NOW }));
  // The first read alone fails, so the store starts without knowing of the two pills that are
  // already stored.
  storage.get.mockRejectedValueOnce(new Error('busy'));
  const store = await start();
  store.recordUse();
  await store.flush();
  // A shownCount of 0 here would mean that the use had been written over a record nobody had read.
  expect(JSON.parse(pairs.get(KEY) ?? '')).toEqual({ shownCount: 2, everUsed: true, lastShownAt: NOW });
});

it.each([
  'not JSON',
  '{"shownCount":"1","everUsed":false,"lastShownAt":null}',
  '{"shownCount":9,"everUsed":0,"lastShownAt":null}',
])('a damaged record counts as none: %s', async (text) => {
  const { pairs, start } = createDevice();
  pairs.set(KEY, text);
  // Had the count of 9 been believed, the answer would be null. The offer's number 0 is a valid
  // one too.
  expect(await (await start()).reserveOccurrence(0)).toBe(1);
});

it('each reader has counts of their own, and nobody sees a pill that was meant for another', async () => {
  const { storage, start } = createDevice();
  const store = await start();
  const reserved = store.reserveOccurrence(1);
  // The reader changes while the reservation for the one before is still under way, so that one
  // must end with null.
  await store.hydrate('7 a');
  expect(await reserved).toBe(null);
  expect(await store.reserveOccurrence(1)).toBe(1);
  // The identity is encoded in the key: the space in '7 a' becomes %20.
  expect(storage.set).toHaveBeenLastCalledWith('@home_refresh_prompt_v2/7%20a', expect.any(String));
});

it('the atom turns for two seconds at least, unless the refresh fails; its own time is what counts', async () => {
  const after = <T>(ms: number, answer: T) => new Promise<T>((resolve) => setTimeout(resolve, ms, answer));
  const measure = async (refresh: Parameters<typeof spinWhile>[0]) => {
    const startedAt = Date.now();
    // The catch is attached before the clock moves; otherwise the rejection would go unhandled
    // while the timers run.
    const result = spinWhile(refresh).catch(() => 'failed');
    // Runs whatever timers are left, so the second value is 300 after a failure only if the
    // two-second wait was really cancelled.
    await vi.runAllTimersAsync();
    return [await result, Date.now() - startedAt];
  };
  const outcome = { success: true, contentUpdated: true };
  expect(await measure(() => after(300, outcome))).toEqual([{ outcome, durationMs: 300 }, 2_000]);
  expect(await measure(() => after(3_000, outcome))).toEqual([{ outcome, durationMs: 3_000 }, 3_000]);
  expect(await measure(() => after(300, undefined).then(() => Promise.reject(new Error('no'))))).toEqual([
    'failed',
    300,
  ]);
  expect([24, 120].map(getRefreshRestOffset)).toEqual([78, 0]);
});
