/*
 * Tests how the connection is followed, with a fake device and fake timers. The start helper feeds
 * an observable source to the follower and records the time of each refresh and each state handed
 * on, so the tests can check both the rhythm of the questions and the list of changes. Each test
 * stops its follower at the end.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { NetworkState } from '@/core/stores/runtimeStore';
import type { Connectivity } from '@/platform/connectivity/types';
import { createSource } from '@/platform/observable';
import { followConnectivity } from './followConnectivity';

const unknown: Connectivity = { isConnected: null, type: 'unknown', isExpensive: false };
const offline: Connectivity = { isConnected: false, type: 'none', isExpensive: false };
const wifi: Connectivity = { isConnected: true, type: 'wifi', isExpensive: false };

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

function start(initial: Connectivity) {
  const source = createSource(initial);
  const asked: number[] = [];
  const device = {
    ...source,
    refresh: vi.fn(async () => {
      asked.push(Date.now());
      return source.current();
    }),
  };
  const applied: NetworkState[] = [];
  const stop = followConnectivity(device, (network) => applied.push(network));
  return { source, device, applied, asked, stop };
}

test('offline, the device is asked after growing delays, and each change is told once', async () => {
  vi.setSystemTime(0);
  const { source, applied, asked, stop } = start(offline);
  await vi.advanceTimersByTimeAsync(10_000);
  // Each delay is 150 ms longer than the one before: 150, then 300 more to 450, then 450 more to
  // 900.
  expect(asked.slice(0, 3)).toEqual([150, 450, 900]);
  // The tenth delay is 10 × 150 = 1500 ms and ends at 8250; the eleventh is held at that limit and
  // ends at 9750, the last within the ten seconds.
  expect((asked.at(-1) ?? 0) - (asked.at(-2) ?? 0)).toBe(1_500);
  expect(applied).toHaveLength(1);

  source.set(wifi);
  asked.length = 0;
  await vi.advanceTimersByTimeAsync(10_000);
  expect(asked).toEqual([]);

  source.set(offline);
  // The count of questions goes on across the reconnection, so a new outage begins with the full
  // 1500 ms instead of 150.
  await vi.advanceTimersByTimeAsync(1_499);
  expect(asked).toEqual([]);
  await vi.advanceTimersByTimeAsync(1);
  expect(asked).toHaveLength(1);
  expect(applied.map(({ isConnected }) => isConnected)).toEqual([false, true, false]);
  stop();
});

test('a reconnection that the device missed to tell is found by asking, also after a failed question', async () => {
  const { device, applied, stop } = start(unknown);
  // The failed question at 150 ms falls back to the current report, still unknown, so nothing is
  // applied; the next, at 450 ms, brings wifi.
  device.refresh.mockRejectedValueOnce(new Error('busy')).mockResolvedValueOnce(wifi);
  await vi.advanceTimersByTimeAsync(1_000);
  expect(applied.map(({ isConnected }) => isConnected)).toEqual([null, true]);
  stop();
});

test('a cellular connection counts as expensive whatever the device says', () => {
  const { applied, stop } = start({ ...wifi, type: 'cellular', cellularGeneration: '4g' });
  expect(applied).toEqual([
    { isConnected: true, isConnectionExpensive: true, networkType: 'cellular', cellularGeneration: '4g' },
  ]);
  stop();
});

test('nothing arrives after the end', async () => {
  const { device, applied, stop } = start(offline);
  // Asked at 150 ms, the device answers at 250, after the stop at 200, so the answer must be
  // ignored.
  device.refresh.mockImplementation(() => new Promise((resolve) => setTimeout(() => resolve(wifi), 100)));
  await vi.advanceTimersByTimeAsync(200);
  stop();
  await vi.advanceTimersByTimeAsync(5_000);
  expect(applied).toHaveLength(1);
  expect(device.refresh).toHaveBeenCalledOnce();
});
