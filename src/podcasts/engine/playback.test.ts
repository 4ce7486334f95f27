import { beforeEach, describe, expect, it, test, vi } from 'vitest';
import { usePodcastInfoStore } from '@/account/stores/progress';
import { useUserSettingsStore } from '@/account/stores/settings';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { logPlayerEvent } from '@/player/playerEvents';
import { takeQueueAdvance } from './advance';
import { takeFailure } from './recovery';
import { takeLoad } from './reports';
import { confirmSeek, savedResumeTargetSec, seekTo, skip } from './seeking';
import { takePlaybackState } from './session';
import { beginEachAfresh, comeBack, LENGTH_SEC, leave, openPlayer } from './testPlayer';

// Vitest lifts this above the imports, so the engine's modules get the mock as well and events are
// recorded instead of sent.
vi.mock('@/player/playerEvents', () => ({ logPlayerEvent: vi.fn() }));

const stored = () => usePodcastInfoStore.getState().progress;
const events = () => vi.mocked(logPlayerEvent).mock.calls.map(([event, { episode_id: id }]) => `${event} ${id}`);

beginEachAfresh();
// Without void the arrow function would return the mock, and Vitest calls a function returned from
// beforeEach as its cleanup.
beforeEach(() => void vi.mocked(logPlayerEvent).mockClear());

// Half of 3600 is 1800. 0.98 of 10 would be 9.8, which is held back to 9.5, half a second before
// the end.
it.each([
  ['half of an hour', 0.5, 3_600, 1_800],
  ['never in the last half second', 0.98, 10, 9.5],
  ['from the beginning once it was heard', 0.995, 3_600, undefined],
  ['from the beginning without a place', undefined, 3_600, undefined],
  ['from the beginning while its length is unknown', 0.5, 0, undefined],
])('an episode goes on: %s', (_name, fraction, durationSec, expected) => {
  expect(savedResumeTargetSec(fraction, durationSec)).toBe(expected);
});

test('an episode is stored at each stretch of 10 seconds, and told of once', () => {
  const save = vi.spyOn(usePodcastInfoStore.getState(), 'progressSet');
  const player = openPlayer();
  player.start('a', 'b');
  player.play(98);
  // Turns the stored fraction back into whole seconds: one save for each ten, the first at 0.
  const seconds = save.mock.calls.map(([id, fraction]) => [id, Math.floor((fraction ?? 0) * LENGTH_SEC)]);
  expect(seconds).toEqual([0, 10, 20, 30, 40, 50, 60, 70, 80, 90].map((second) => ['a', second]));
  // Back to 50, once through the session's ref and once directly, then on to 99: the 95 percent
  // mark is passed a second time without a second event.
  player.ui().seekFunctionRef.current?.(50);
  seekTo(player.playback, 50);
  player.play(49);
  expect(events()).toEqual(['logPlayerStartEvent a', 'logPlayer95ProgressTimeEvent a']);
  expect(usePodcastInfoStore.getState().history).toMatchObject([{ id: 'a' }]);
});

test('each episode keeps its own place, whatever arrives late', () => {
  const player = openPlayer();
  player.start('a');
  player.play(42);
  // Waits for its turn while the other episode begins.
  player.report(50);
  player.start('b');
  // Time enough for the waiting report of 50 to arrive. It belongs to a, so it must neither move b
  // nor raise the 0.4 of a.
  vi.advanceTimersByTime(5_000);
  player.play(12);
  expect(stored()).toEqual({ a: expect.closeTo(0.4, 1), b: expect.closeTo(0.1, 1) });
  player.start('a');
  // a was heard up to 42, but the last save was at 40, and there it goes on.
  expect(player.device.seeks.at(-1)).toBeCloseTo(40, 0);
  // The player hasn't got there yet.
  player.report(0.3);
  // Taken at its word, the 0.3 would throw the shown place back to the beginning and overwrite the
  // stored one.
  expect([player.shownSec(), stored().a]).toEqual([expect.closeTo(40, 0), expect.closeTo(0.4, 1)]);
});

test('an episode that tells its length late still goes on where it was left', () => {
  usePodcastInfoStore.getState().progressSet('a', 0.5);
  const player = openPlayer();
  player.start('a');
  const late = openPlayer();
  late.ui().setAudioData({ mediaType: 'podcast', episodeId: 'a' });
  late.ui().setSource('https://media/a.mp3');
  late.draw();
  // Without a length, 0.5 can't be turned into a second, so the seek to 50 has to wait until the
  // episode plays.
  late.load(Number.NaN);
  late.play(1);
  expect([player.device.seeks, late.device.seeks]).toEqual([[50], [50]]);
  expect(stored()).toEqual({ a: expect.closeTo(0.5, 1) });
});

test('seeks stay within the episode, and reports from before them count for a moment no more', () => {
  const player = openPlayer();
  player.start('a');
  player.play(20);
  // Pairs of the second asked for and the second shown. 5000 is cut to 99.5, half a second before
  // the end, and -3 is raised to 0.
  const cases = [
    [5_000, 99.5],
    [-3, 0],
    [60, 60],
  ] as const;
  for (const [target, landed] of cases) {
    seekTo(player.playback, target);
    expect(player.shownSec()).toBe(landed);
  }
  // One second after the seek to 60, a report of 10 still passes for an old one; after another
  // second it is believed.
  vi.advanceTimersByTime(1_000);
  player.report(10);
  expect(player.shownSec()).toBe(60);
  vi.advanceTimersByTime(1_000);
  player.report(10);
  expect(player.shownSec()).toBe(10);
  skip(player.playback, -1);
  // The confirmed place counts, wherever the skip was aimed: 200 ms are shown as 0.2 seconds.
  confirmSeek(player.playback, 200);
  expect(player.shownSec()).toBe(0.2);
});

describe('the end of an episode', () => {
  test('on its page: the next one loads and goes on where it was left', () => {
    usePodcastInfoStore.getState().progressSet('b', 0.3);
    const player = openPlayer();
    player.start('a', 'b');
    player.play(99);
    player.report(99.9);
    player.end();
    // takeEnd cancels waiting reports before it moves the session, so the 99.9 of a can't turn up
    // as a place in b, however much time passes.
    vi.advanceTimersByTime(3_000);
    player.draw();
    expect(player.ui()).toMatchObject({ source: 'https://media/b.mp3', currentIndex: 1, isPlayingLocal: true });
    expect(player.playback.shown.getState()).toMatchObject({ isLoading: true, hasEnded: false });
    player.load();
    player.play(5);
    // b goes on from 30 and reaches 35, still within the stretch that was saved at 30.
    expect(stored()).toEqual({ a: 1, b: expect.closeTo(0.3, 1) });
    expect(events().slice(-2)).toEqual(['logPlayerCompleteEvent a', 'logPlayerStartEvent b']);
  });

  test('without another one it rests, and whoever presses play hears it again', () => {
    const player = openPlayer();
    player.start('a');
    player.play(99);
    player.end();
    expect([player.ui().isPlayingLocal, player.playback.shown.getState().hasEnded]).toEqual([false, true]);
    // A straggler after the end must not lower the stored 1 to 0.999.
    player.report(99.9);
    expect(stored()).toEqual({ a: 1 });
    player.ui().setIsPlayingLocal(true);
    player.draw();
    expect([player.device.seeks.at(-1), player.playback.shown.getState().hasEnded]).toEqual([0, false]);
    player.play(30);
    player.end();
    // The replay clears hasEnded; otherwise takeEnd would return at once and the second completion
    // would be missing. The start isn't told again.
    expect(events()).toEqual([
      'logPlayerStartEvent a',
      'logPlayer95ProgressTimeEvent a',
      'logPlayerCompleteEvent a',
      'logPlayerCompleteEvent a',
    ]);
  });

  test('with autoplay off the player closes', () => {
    useUserSettingsStore.setState({ autoplay: false });
    const player = openPlayer();
    player.start('a', 'b');
    player.end();
    expect(player.ui()).toMatchObject({ source: undefined, audioData: undefined, playlist: [] });
    // The episode is marked as heard before cleanState empties the session, so its 1 survives the
    // closing.
    expect(stored()).toEqual({ a: 1 });
  });
});

describe('where nobody looks', () => {
  test('the player goes through all episodes by itself, each told of and stored once', () => {
    const player = openPlayer();
    player.start('a', 'b', 'c');
    usePodcastInfoStore.getState().progressSet('b', 0.4);
    leave(player);
    player.play(99);
    player.end();
    // Only b had a stored place, 0.4, hence a single seek. From 40, the next 59 seconds lead to
    // 99.
    expect(player.device.seeks).toEqual([40]);
    player.play(59);
    player.end();
    player.play(99);
    player.end();
    expect(player.device.asked).toEqual(['https://media/b.mp3', 'https://media/c.mp3']);
    expect(stored()).toEqual({ a: 1, b: 1, c: 1 });
    const ofKind = (kind: string) => events().filter((event) => event.startsWith(kind));
    expect(ofKind('logPlayerStart')).toEqual(['a', 'b', 'c'].map((id) => `logPlayerStartEvent ${id}`));
    expect(ofKind('logPlayerComplete')).toEqual(['a', 'b', 'c'].map((id) => `logPlayerCompleteEvent ${id}`));
    // Nothing follows c, so takeEnd leaves the session on index 2 and stops playing.
    expect(player.ui()).toMatchObject({ currentIndex: 2, isPlayingLocal: false });
  });

  test('the queue is there in the bar, and gone on the open page', () => {
    const player = openPlayer();
    player.start('a', 'b');
    expect(player.device.queued).toBeUndefined();
    player.ui().setPlayerMode('mini');
    player.draw();
    expect(player.device.queued).toBe('https://media/b.mp3');
    // The device loses its queue around the failure. After the new load b must be queued again,
    // which keepQueue does only if the record no longer names b as queued.
    player.device.queued = undefined;
    takeFailure(player.playback, { message: '503' });
    player.load();
    expect(player.device.queued).toBe('https://media/b.mp3');
    player.ui().setPlayerMode('normal');
    player.draw();
    expect(player.device.queued).toBeUndefined();
    // The player had gone on in the very moment in which the queue was taken back.
    takeQueueAdvance(player.playback, { uri: 'https://media/b.mp3', durationSec: 0 });
    // Taking the queue back clears queuedNextUri but not wasQueued, and so takeQueueAdvance still
    // accepts b.
    expect(player.ui().currentIndex).toBe(1);
  });

  test('an advance that the session does not know leaves the finished episode finished', () => {
    const player = openPlayer();
    player.start('a', 'b');
    leave(player);
    // a is stored as finished before the search in the playlist fails. From then on isAstray marks
    // the sound as not belonging to a, and the 30 seconds below must not replace its 1.
    takeQueueAdvance(player.playback, { uri: 'https://media/other.mp3', durationSec: LENGTH_SEC });
    takeLoad(player.playback, LENGTH_SEC);
    player.play(30);
    expect([player.ui().source, stored()]).toEqual(['https://media/a.mp3', { a: 1 }]);
    player.start('b');
    // Comes late, from the queue of an episode that was left.
    takeQueueAdvance(player.playback, { uri: 'https://media/c.mp3', durationSec: LENGTH_SEC });
    player.play(22);
    expect(stored()).toEqual({ a: 1, b: expect.closeTo(0.2, 1) });
    // The first advance came from a valid queue but named no episode of the playlist; the second
    // came when nothing had been queued for b.
    expect(vi.mocked(ErrorTracker.logError).mock.calls.map(([tag]) => tag)).toEqual([
      'Podcast native advance to an unknown episode',
      'Podcast native advance ignored: stale queue',
    ]);
  });

  test('a next episode that does not load is loaded anew at the return, by the clock alone', () => {
    const cases = [
      { awaySec: 4, isReloaded: false },
      { awaySec: 6, isReloaded: true },
    ];
    for (const { awaySec, isReloaded } of cases) {
      const player = openPlayer();
      player.start('a', 'b');
      leave(player);
      // It wasn't ready in time.
      player.device.queued = undefined;
      player.end();
      // Moves the clock without firing timers, so the return has to find out from the time itself
      // how long the next episode has been due.
      vi.setSystemTime(Date.now() + awaySec * 1000);
      comeBack(player);
      // takeEnd causes the first load, as the app isn't active when a ends. The second is the
      // reload at the return, due after 6 seconds but not after 4.
      expect(player.device.loads).toEqual(Array(isReloaded ? 2 : 1).fill('https://media/b.mp3'));
    }
  });

  test('on return the controls say what the player does', () => {
    const player = openPlayer();
    player.start('a');
    leave(player);
    player.play(20);
    takePlaybackState(player.playback, { isPlaying: false, isSeeking: false });
    // While the app is away, the player's pause doesn't touch the session; it is applied at the
    // return.
    expect(player.ui().isPlayingLocal).toBe(true);
    comeBack(player);
    expect(player.ui().isPlayingLocal).toBe(false);

    player.ui().setIsPlayingLocal(true);
    leave(player);
    player.play(20.5);
    comeBack(player);
    // 20 and 20.5 seconds of play make 40.5, and the return sends the player there.
    expect(player.device.seeks.at(-1)).toBe(40.5);
    takePlaybackState(player.playback, { isPlaying: true, isSeeking: false });
    expect(player.ui().isPlayingLocal).toBe(true);
  });
});

test('closing forgets everything but what the last events said', () => {
  const player = openPlayer();
  player.start('a', 'b');
  player.ui().setPlaybackSpeed(2);
  player.ui().cleanState();
  expect(player.ui()).toMatchObject({ source: undefined, playbackSpeed: 1, nextAudioData: undefined, playlist: [] });
  // cleanState resets the fields in CLOSED, and playerMetadata isn't among them, so an event sent
  // after the closing can still name the episode.
  expect(player.ui().playerMetadata).toMatchObject({ episode_id: 'a' });
});
