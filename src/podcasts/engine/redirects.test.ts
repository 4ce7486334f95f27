import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { createRedirects } from './redirects';

const platform = vi.hoisted(() => ({ isIOS: true }));
vi.mock('@/ui/metrics', () => ({
  get isIOS() {
    return platform.isIOS;
  },
}));

const EPISODE = 'https://podcast-hosting.example/1.mp3';
const SOUND = 'https://sound.example/1.mp3';

/** What the hosting service answers: a final address, or nothing at all. */
let answer: string | undefined;
let requests: string[];

class Request {
  readyState = 0;
  responseURL = '';
  onreadystatechange = () => {};
  private uri = '';
  open(_method: string, uri: string) {
    this.uri = uri;
    requests.push(uri);
  }
  setRequestHeader() {}
  abort() {}
  send() {
    const url = answer;
    if (url === undefined) return;
    queueMicrotask(() => {
      this.readyState = 2;
      this.onreadystatechange();
      this.responseURL = url || this.uri;
    });
  }
}

const playing = (source: string, nextUri?: string) => ({ source, nextUri, isPlaying: true });

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('XMLHttpRequest', Request);
  vi.spyOn(ErrorTracker, 'logError').mockReturnValue(undefined as never);
  platform.isIOS = true;
  answer = SOUND;
  requests = [];
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test('other platforms play the address itself and ask nobody', () => {
  platform.isIOS = false;
  const redirects = createRedirects();
  redirects.follow(playing(EPISODE));
  expect([redirects.playable(EPISODE), requests]).toEqual([EPISODE, []]);
});

test('the final address is asked for once in two hours, and ahead of time for the next episode', async () => {
  const redirects = createRedirects();
  redirects.follow(playing('https://elsewhere.example/0.mp3', EPISODE));
  await vi.advanceTimersByTimeAsync(0);
  redirects.follow(playing(EPISODE));
  expect([redirects.playable(EPISODE), requests]).toEqual([SOUND, [EPISODE]]);
  redirects.follow(playing('https://elsewhere.example/0.mp3'));
  await vi.advanceTimersByTimeAsync(7_201_000);
  redirects.follow(playing(EPISODE));
  expect(redirects.playable(EPISODE)).toBeUndefined();
  await vi.advanceTimersByTimeAsync(0);
  expect([redirects.playable(EPISODE), requests]).toEqual([SOUND, [EPISODE, EPISODE]]);
});

test.each([
  ['no answer', undefined, 'timed out'],
  ['no redirect', '', 'was not redirected'],
])('%s: the address itself plays', async (_name, given, reason) => {
  answer = given;
  const redirects = createRedirects();
  redirects.follow(playing(EPISODE));
  expect(redirects.playable(EPISODE)).toBeUndefined();
  await vi.advanceTimersByTimeAsync(5_000);
  expect(redirects.playable(EPISODE)).toBe(EPISODE);
  expect(ErrorTracker.logError).toHaveBeenCalledWith('Podcast redirect resolution failed', {
    uri: EPISODE,
    error: expect.objectContaining({ message: expect.stringContaining(reason) }),
  });
});

test('a final address that fails is resolved once more; the address itself is tried three times, and at each play', async () => {
  const redirects = createRedirects();
  redirects.follow(playing(EPISODE));
  await vi.advanceTimersByTimeAsync(0);
  redirects.takeFailure();
  expect(redirects.playable(EPISODE)).toBeUndefined();
  await vi.advanceTimersByTimeAsync(0);
  redirects.takeFailure();
  await vi.advanceTimersByTimeAsync(60_000);
  expect([redirects.playable(EPISODE), requests.length]).toEqual([SOUND, 2]);

  answer = '';
  const others = createRedirects();
  requests = [];
  others.follow(playing(EPISODE));
  await vi.advanceTimersByTimeAsync(0);
  others.takeFailure();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(requests).toHaveLength(5);
  others.follow({ ...playing(EPISODE), isPlaying: false });
  answer = SOUND;
  others.follow(playing(EPISODE));
  await vi.advanceTimersByTimeAsync(0);
  expect([others.playable(EPISODE), requests.length]).toEqual([SOUND, 6]);
});
