/*
 * Checks when the element player reports and when it keeps still, with a bare event target in
 * place of a media element. No event comes by itself: a test changes the element's fields,
 * dispatches the event and looks at the mocks or the element. First it awaits `load` and sends
 * `loadeddata`, since the reports checked here are held back until a source is loaded and ready.
 */
import { setMaxListeners } from 'node:events';
import { expect, test, vi } from 'vitest';
import { AT_REST, createElementPlayer } from './elementPlayer';

setMaxListeners(20); // a film has more events than Node expects of anything

/**
 * The finite `duration` lets one `loadeddata` make a source both loaded and ready. `hasAttribute`
 * answers false, so closing a load skips `removeAttribute` and `load`, which this object lacks.
 */
const createElement = () =>
  Object.assign(new EventTarget(), {
    currentTime: 0,
    duration: 600,
    readyState: 4,
    paused: true,
    ended: false,
    seekable: { length: 0 },
    buffered: { length: 0 },
    play() {
      this.paused = false;
      return Promise.resolve();
    },
    pause() {
      this.paused = true;
    },
    hasAttribute: () => false,
    querySelectorAll: () => [],
  });

test('a place that the browser’s own controls went to is told before its picture is there', async () => {
  const element = createElement();
  const onProgress = vi.fn();
  const player = createElementPlayer(element as unknown as HTMLMediaElement, () => ({ onProgress }));
  await player.load('talk.mp4');
  element.dispatchEvent(new Event('loadeddata'));
  element.currentTime = 400;
  element.dispatchEvent(new Event('seeking'));
  expect(onProgress).toHaveBeenLastCalledWith(expect.objectContaining({ currentTimeSec: 400 }));

  // Our own seek counts once it has landed.
  player.seek(100);
  // `seek(100)` has set `seekSec`, which waits for `seeked`, so the count stays at one.
  element.dispatchEvent(new Event('seeking'));
  expect(onProgress).toHaveBeenCalledTimes(1);
});

test('a pause by the browser and its going on are told; ours, the end’s and a new source’s are not', async () => {
  const element = createElement();
  const onDevicePlayPause = vi.fn();
  const player = createElementPlayer(element as unknown as HTMLMediaElement, () => ({ onDevicePlayPause }));
  /** The element tells of a change some time after it. */
  const change = (paused: boolean) => {
    element.paused = paused;
    element.dispatchEvent(new Event(paused ? 'pause' : 'play'));
  };
  await player.load('talk.mp4');
  element.dispatchEvent(new Event('loadeddata'));
  player.set({ ...AT_REST, paused: false });
  change(false);
  // The pause that follows differs from the wanted state; `ended` alone keeps it quiet.
  element.ended = true;
  change(true);
  element.ended = false;
  await player.load('next.mp4');
  // Here it is `isLoaded`, still false for the new source, that holds the report back.
  change(true);
  element.dispatchEvent(new Event('loadeddata'));
  change(false);
  player.set(AT_REST);
  change(true);
  expect(onDevicePlayPause).not.toHaveBeenCalled();

  player.set({ ...AT_REST, paused: false });
  change(true);
  expect(onDevicePlayPause).toHaveBeenLastCalledWith(false);
  player.set(AT_REST); // the app agrees
  change(false);
  expect(onDevicePlayPause).toHaveBeenLastCalledWith(true);
  expect(onDevicePlayPause).toHaveBeenCalledTimes(2);
});

test('what plays goes on after its engine has begun anew in the middle, and what rests goes on resting', async () => {
  const element = createElement();
  const player = createElementPlayer(element as unknown as HTMLMediaElement, () => ({}));
  await player.load('talk.mp4');
  element.dispatchEvent(new Event('loadeddata'));
  const isPausedAfterwards = (paused: boolean) => {
    player.set({ ...AT_REST, paused });
    element.paused = true; // without a word, as an element does that gets a new source
    element.dispatchEvent(new Event('loadeddata'));
    return element.paused;
  };
  // The source is ready already, so each further `loadeddata` goes through `followPaused`, which
  // calls `play` for the first case and `pause` for the second.
  expect([isPausedAfterwards(false), isPausedAfterwards(true)]).toEqual([false, true]);
});
