import { describe, expect, test, vi } from 'vitest';
import { usePodcastInfoStore } from '@/account/stores/progress';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { useToastStore } from '@/ui/toast/useToastStore';
import { takeConnection, takeFailure, takeHeadphonesOut } from './recovery';
import { takeBuffering, takeLoad, takeLoadStart } from './reports';
import { togglePlay } from './session';
import { beginEachAfresh, comeBack, LENGTH_SEC, leave, openPlayer } from './testPlayer';

vi.mock('@/player/playerEvents', () => ({ logPlayerEvent: vi.fn() }));

beginEachAfresh();

describe('an episode that breaks', () => {
  type Player = ReturnType<typeof openPlayer>;
  const fail = (player: Player) => takeFailure(player.playback, { message: '503' });
  const isShownPlaying = (player: Player) => player.ui().isPlayingLocal;

  test.each([
    ['one press of play', (player: Player) => togglePlay(player.playback)],
    ['the returning network', (player: Player) => takeConnection(player.playback)],
  ])('is reported once and offers to play: %s loads it where it stood', (_, begin) => {
    usePodcastInfoStore.getState().progressSet('a', 0.5);
    const player = openPlayer();
    player.start('a');
    player.play(4);
    fail(player);
    player.draw();
    vi.advanceTimersByTime(60_000);
    expect([isShownPlaying(player), player.playback.shown.getState().isLoading]).toEqual([false, false]);
    expect(player.device.loads).toEqual([]);
    expect(ErrorTracker.logError).toHaveBeenCalledExactlyOnceWith(
      'Podcast playback error',
      expect.objectContaining({ episodeId: 'a', uri: 'https://media/a.mp3' }),
    );
    begin(player);
    player.draw();
    player.load();
    expect([isShownPlaying(player), player.device.loads]).toEqual([true, ['https://media/a.mp3']]);
    expect(player.device.seeks.at(-1)).toBeCloseTo(54, 0);
  });

  test('only after the tunnel, once it has played what it had, goes on by itself', () => {
    const player = openPlayer();
    player.start('a');
    takeConnection(player.playback);
    player.play(20);
    fail(player);
    player.draw();
    expect([isShownPlaying(player), player.device.loads.length]).toEqual([true, 1]);
    fail(player);
    expect([isShownPlaying(player), player.device.loads.length]).toEqual([false, 1]);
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
    ['in a tunnel of 10 min plays on by itself', 10, false, true],
    ['in a tunnel of 20 min waits for a press', 20, false, false],
    ['waits for a press behind a sign-in, where nobody could pause it', 1, true, false],
  ])('%s', (_name, tunnelMin, isSigningIn, isAwaited) => {
    const player = openPlayer();
    player.start('a');
    player.play(20);
    fail(player);
    player.ui().setIsOnAuthScreen(isSigningIn);
    vi.setSystemTime(Date.now() + tunnelMin * 60_000); // timers rest while the phone sleeps
    takeConnection(player.playback);
    player.draw();
    expect(isShownPlaying(player)).toBe(isAwaited);
    if (!isAwaited) togglePlay(player.playback);
    player.draw();
    player.load();
    expect([isShownPlaying(player), player.device.seeks.at(-1)]).toEqual([true, expect.closeTo(20, 0)]);
  });

  test.each([
    ['is silent', true],
    ['has failed', false],
  ])('plays from no loudspeaker by itself when the headphones come out while it %s', (_name, isOutBefore) => {
    const player = openPlayer();
    player.start('a');
    takeBuffering(player.playback, true);
    if (isOutBefore) takeHeadphonesOut(player.playback);
    fail(player);
    if (!isOutBefore) takeHeadphonesOut(player.playback);
    takeConnection(player.playback);
    player.draw();
    expect([isShownPlaying(player), player.device.loads]).toEqual([false, []]);
    togglePlay(player.playback);
    player.draw();
    player.load();
    expect(isShownPlaying(player)).toBe(true);
  });

  test('leaves it to the player whether it plays after a stall in which the headphones came out', () => {
    const player = openPlayer();
    player.start('a');
    takeBuffering(player.playback, true);
    takeHeadphonesOut(player.playback);
    takeBuffering(player.playback, false); // play on the lock screen is told to nobody before that
    expect(isShownPlaying(player)).toBe(true);
  });

  test('without a network says so to whoever presses play, and then waits for it', () => {
    const player = openPlayer();
    player.start('a');
    useRuntimeStore.setState({ isConnected: false });
    fail(player);
    vi.setSystemTime(Date.now() + 1_200_000);
    player.ui().setIsPlayingLocal(true);
    player.draw();
    expect(useToastStore.getState().queue).toEqual(['player-offline']);
    expect([isShownPlaying(player), player.device.loads]).toEqual([false, []]);
    useRuntimeStore.setState({ isConnected: true });
    takeConnection(player.playback);
    expect([isShownPlaying(player), player.device.loads.length]).toEqual([true, 1]);
  });

  test('is not one that loads slowly: it shows that it does, and plays while somebody waits', () => {
    const player = openPlayer();
    player.start('a');
    for (const waitedMin of [10, 20]) {
      takeLoadStart(player.playback);
      vi.advanceTimersByTime(waitedMin * 60_000);
      player.draw();
      expect([isShownPlaying(player), player.playback.shown.getState().isLoading]).toEqual([true, true]);
      takeLoad(player.playback, LENGTH_SEC);
      expect(isShownPlaying(player)).toBe(waitedMin === 10);
    }
  });

  test.each([
    ['play on the lock screen has it play', false],
    ['the return to the app leaves it at rest, also when its listener has left again', true],
  ])('where nobody looks, is loaded by the device: %s', (_name, isBack) => {
    const player = openPlayer();
    player.start('a');
    leave(player);
    fail(player);
    if (isBack) comeBack(player);
    takeLoadStart(player.playback);
    leave(player);
    takeLoad(player.playback, LENGTH_SEC);
    expect(isShownPlaying(player)).toBe(!isBack);
  });

  test('where nobody looks, plays on with the network, also when its listener came back before that', () => {
    for (const isBack of [false, true]) {
      const player = openPlayer();
      player.start('a', 'b');
      leave(player);
      player.device.queued = undefined;
      player.end();
      expect(player.device.loads).toEqual(['https://media/b.mp3']);
      fail(player);
      vi.setSystemTime(Date.now() + 60_000);
      if (isBack) comeBack(player);
      takeConnection(player.playback);
      expect([isShownPlaying(player), player.device.loads.length]).toEqual([true, 2]);
    }
  });
});
