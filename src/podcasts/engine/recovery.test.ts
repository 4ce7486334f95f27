import { describe, expect, test, vi } from 'vitest';
import { usePodcastInfoStore } from '@/account/stores/progress';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { pageState } from '@/platform/appState/pageState';
import { takeConnection, takeFailure } from './recovery';
import { takeBytes, takeLoad, takeLoadStart } from './reports';
import { togglePlay } from './session';
import { beginEachAfresh, comeBack, LENGTH_SEC, leave, openPlayer } from './testPlayer';

vi.mock('@/player/playerEvents', () => ({ logPlayerEvent: vi.fn() }));

beginEachAfresh();

describe('an episode that breaks', () => {
  const fail = (player: ReturnType<typeof openPlayer>) => takeFailure(player.playback, { message: '503' });
  const isShownPlaying = (player: ReturnType<typeof openPlayer>) => player.ui().isPlayingLocal;

  test('is asked for again and goes on where it stood', () => {
    usePodcastInfoStore.getState().progressSet('a', 0.5);
    const player = openPlayer();
    player.start('a');
    player.play(4);
    fail(player);
    expect([isShownPlaying(player), player.playback.shown.getState().isLoading]).toEqual([true, false]);
    vi.advanceTimersByTime(2_000);
    expect(player.device.loads).toEqual(['https://media/a.mp3']);
    player.load();
    expect(player.device.seeks.at(-1)).toBeCloseTo(54, 0);
    expect(ErrorTracker.logError).toHaveBeenCalledWith(
      'Podcast playback error',
      expect.objectContaining({ episodeId: 'a', uri: 'https://media/a.mp3' }),
    );
  });

  test.each([
    ['one press of play', (player: ReturnType<typeof openPlayer>) => togglePlay(player.playback)],
    ['the returning network', (player: ReturnType<typeof openPlayer>) => takeConnection(player.playback)],
  ])('and stays away, offers to play: %s loads it', (_, begin) => {
    const player = openPlayer();
    player.start('a');
    for (let failure = 0; failure < 3; failure++) {
      fail(player);
      vi.advanceTimersByTime(2_000);
    }
    player.draw();
    expect([isShownPlaying(player), player.device.loads.length]).toEqual([false, 2]);
    begin(player);
    player.draw();
    expect([isShownPlaying(player), player.device.loads.length]).toEqual([true, 3]);
  });

  test('at the same place each time it loads, is given up like one that does not load', () => {
    const player = openPlayer();
    player.start('a');
    player.play(20);
    for (let failure = 0; failure < 9; failure++) {
      fail(player);
      vi.advanceTimersByTime(2_000);
      if (!isShownPlaying(player)) break;
      player.load();
      player.play(1);
    }
    expect([isShownPlaying(player), player.device.loads.length]).toEqual([false, 2]);

    // A good minute later it counts anew.
    togglePlay(player.playback);
    player.draw();
    player.load();
    player.play(70);
    fail(player);
    expect(isShownPlaying(player)).toBe(true);
  });

  test('while it was paused, waits for its listener alone', () => {
    const player = openPlayer();
    player.start('a');
    togglePlay(player.playback);
    fail(player);
    takeConnection(player.playback);
    player.draw();
    expect([isShownPlaying(player), player.device.loads]).toEqual([false, []]);
  });

  test.each([
    ['in a tunnel of 30 s plays on by itself', 30, false, true],
    ['in a tunnel of 10 min waits for a press', 600, false, false],
    ['waits for a press behind a sign-in, where nobody could pause it', 30, true, false],
  ])('%s', (_name, tunnelSec, isSigningIn, isAwaited) => {
    const player = openPlayer();
    player.start('a');
    player.play(20);
    for (let failure = 0; failure < 3; failure++) fail(player);
    player.ui().setIsOnAuthScreen(isSigningIn);
    vi.setSystemTime(Date.now() + tunnelSec * 1000); // timers rest while the phone sleeps
    takeConnection(player.playback);
    player.draw();
    expect(isShownPlaying(player)).toBe(isAwaited);
    if (!isAwaited) togglePlay(player.playback);
    player.draw();
    player.load();
    expect([isShownPlaying(player), player.device.seeks.at(-1)]).toEqual([true, expect.closeTo(20, 0)]);
  });

  test('or whose host says nothing, is given up after some seconds; if it comes after all, it plays while somebody waits', () => {
    const player = openPlayer();
    player.start('a');
    const isLoading = () => player.playback.shown.getState().isLoading;
    for (const waitedSec of [60, 600]) {
      takeLoadStart(player.playback);
      vi.advanceTimersByTime(10_000);
      takeBytes(player.playback);
      vi.advanceTimersByTime(10_000);
      expect([isShownPlaying(player), isLoading()]).toEqual([true, true]);
      vi.advanceTimersByTime(5_000);
      player.draw();
      expect([isShownPlaying(player), isLoading()]).toEqual([false, false]);
      vi.setSystemTime(Date.now() + waitedSec * 1000);
      takeLoad(player.playback, LENGTH_SEC);
      expect(isShownPlaying(player)).toBe(waitedSec === 60);
    }
  });

  test('where nobody looks, needs no timer: the next one loads, breaks, and plays on with the network', () => {
    const player = openPlayer();
    player.start('a', 'b');
    leave(player);
    player.device.queued = undefined;
    player.end();
    expect(player.device.loads).toEqual(['https://media/b.mp3']);
    player.load();
    for (let failure = 0; failure < 3; failure++) fail(player);
    expect(player.device.loads).toHaveLength(3);
    takeConnection(player.playback);
    expect([isShownPlaying(player), player.device.loads.length]).toEqual([true, 4]);

    const tunnel = openPlayer();
    tunnel.start('a', 'b');
    leave(tunnel);
    tunnel.device.queued = undefined;
    tunnel.end();
    for (let failure = 0; failure < 3; failure++) fail(tunnel);
    vi.setSystemTime(Date.now() + 60_000);
    comeBack(tunnel);
    takeConnection(tunnel.playback);
    expect([isShownPlaying(tunnel), tunnel.device.loads.length]).toEqual([true, 4]);

    pageState.set('active');
    const left = openPlayer();
    left.start('a');
    fail(left);
    leave(left);
    expect(left.device.loads).toHaveLength(1);
  });
});
