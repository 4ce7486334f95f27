/*
 * Takes the app's one local server through a chain of restarts, with the native servers mocked and
 * the clock under control. The server lives in the module, so every step starts from what the step
 * before has left, and their order matters. The address in the download store shows the outcome of
 * each.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useDownloadStore } from '@/account/stores/downloads';
import { fileServers } from '@/platform/fileServer';
import { restartLocalServer } from './localServer';

const address = () => useDownloadStore.getState().internalServerUrl;
/**
 * All servers that are created share these two, so their calls count across restarts.
 */
const start = vi.fn<() => Promise<string | undefined>>();
const stop = vi.fn<() => Promise<void>>();

beforeEach(() => {
  for (const method of ['log', 'warn', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {});
  vi.spyOn(fileServers, 'create').mockReturnValue({ start, stop });
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it('one server after the other, whatever becomes of the old one', async () => {
  const stopRunning = vi.spyOn(fileServers, 'stopRunning').mockRejectedValue(new Error('gone'));
  vi.spyOn(fileServers, 'findRunning').mockResolvedValue(7);
  start.mockResolvedValueOnce('http://127.0.0.1:1');
  // The second call comes while the first is under way and does nothing, hence a single start. The
  // failing removal of server 7 doesn't prevent it.
  await Promise.all([restartLocalServer(), restartLocalServer()]);
  expect(stopRunning).toHaveBeenCalledExactlyOnceWith(7, expect.stringMatching(/downloads$/));
  expect([address(), start.mock.calls.length]).toEqual(['http://127.0.0.1:1/', 1]);

  // It hangs while it ends.
  stop.mockReturnValueOnce(new Promise(() => {}));
  start.mockResolvedValueOnce('http://127.0.0.1:2');
  const restarted = restartLocalServer();
  // The limit for stopping is 5,000 ms: after 4,900 the restart still waits and no address is
  // offered, after 5,100 it has gone on without the old server.
  await vi.advanceTimersByTimeAsync(4_900);
  expect(address()).toBeNull();
  await vi.advanceTimersByTimeAsync(200);
  await restarted;
  expect(address()).toBe('http://127.0.0.1:2/');

  stop.mockResolvedValue();
  // A failed start makes the module forget its server, so the next restart looks for a running one
  // again.
  start.mockRejectedValueOnce(new Error('no port'));
  await restartLocalServer();
  expect(address()).toBeNull();
  start.mockResolvedValueOnce(undefined);
  await restartLocalServer();
  expect(address()).toBeNull();
  start.mockResolvedValueOnce('http://127.0.0.1:3');
  await restartLocalServer();
  expect(address()).toBe('http://127.0.0.1:3/');
  // Once at the very first restart and once after the failed start. A start that merely gave no
  // address keeps its server, which the last restart stops directly.
  expect(stopRunning).toHaveBeenCalledTimes(2);
});
