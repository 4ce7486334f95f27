import { setMaxListeners } from 'node:events';
import { expect, test, vi } from 'vitest';
import { createElementPlayer } from './elementPlayer';

setMaxListeners(20); // a film has more events than Node expects of anything

test('a place that the browser’s own controls went to is told before its picture is there', async () => {
  const element = Object.assign(new EventTarget(), {
    currentTime: 0,
    duration: 600,
    readyState: 4,
    paused: true,
    seekable: { length: 0 },
    buffered: { length: 0 },
    pause: () => {},
    hasAttribute: () => false,
    querySelectorAll: () => [],
  });
  const onProgress = vi.fn();
  const player = createElementPlayer(element as unknown as HTMLMediaElement, () => ({ onProgress }));
  await player.load('talk.mp4');
  element.dispatchEvent(new Event('loadeddata'));
  element.currentTime = 400;
  element.dispatchEvent(new Event('seeking'));
  expect(onProgress).toHaveBeenLastCalledWith(expect.objectContaining({ currentTimeSec: 400 }));

  // Our own seek counts once it has landed.
  player.seek(100);
  element.dispatchEvent(new Event('seeking'));
  expect(onProgress).toHaveBeenCalledTimes(1);
});
