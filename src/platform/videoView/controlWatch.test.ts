import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createControlWatch } from './controlWatch';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

type Steps = Parameters<ReturnType<typeof createControlWatch>['take']>[0][];
const PLAYING: Steps = [{ isWanted: true }, { isPlaying: true }, { isBusy: false }];

test.each<[string, Steps, boolean[]]>([
  ['a pause on the lock screen', [{ isPlaying: false }], [false]],
  ['a start there, after a pause in the app', [{ isWanted: false }, { isPlaying: false }, { isPlaying: true }], [true]],
  ['a pause in the app', [{ isWanted: false }, { isPlaying: false }], []],
  ['a stall', [{ isPlaying: false }, { isBusy: true }, { isBusy: false }, { isPlaying: true }], []],
  ['the end', [{ isPlaying: false }, { isBusy: true }], []],
])('%s', (_name, steps, told) => {
  const onPlayPause = vi.fn();
  const watch = createControlWatch(onPlayPause);
  for (const step of [...PLAYING, ...steps]) watch.take(step);
  vi.advanceTimersByTime(1_000);
  expect(onPlayPause.mock.calls.flat()).toEqual(told);
});
