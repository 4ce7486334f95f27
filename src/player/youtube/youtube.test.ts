/*
 * Checks how a YouTube talk is followed, stored, resumed and reported, without a real player. Most
 * cases feed times and states by hand to a talk built on a real session, then read the session or
 * the progress store. The polling case uses a fake player and moves the clock itself. Time is
 * faked throughout, and the progress store, which all cases share, is emptied before each.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useVideosProgressStore } from '@/account/stores/progress';
import { useUserStore } from '@/account/stores/user';
import { Analytics } from '@/analytics/Analytics';
import { IMediaPlayerPlaybackState } from '@/core/enums';
import { createVideoSession } from '../session/createVideoSession';
import { followPlayback } from './followPlayback';
import { createYoutubeAnalytics } from './useYoutubeAnalytics';
import { createYoutubeTalk, findBeginning } from './youtubeTalk';

const { PLAYING, PAUSED, ENDED, BUFFERING } = IMediaPlayerPlaybackState;

beforeEach(() => {
  // The clock must be fake before a talk or a poll begins, since both the wait after a pause and
  // the polling are measured by it.
  vi.useFakeTimers();
  useVideosProgressStore.getState().reset();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * The video has to be set first: the talk takes its id from the session once, when it is created.
 */
function openTalk() {
  const { ui, progress } = createVideoSession();
  ui.getState().setVideoData({ mediaType: 'video', videoId: 71003 });
  return { ui, talk: createYoutubeTalk(ui, progress) };
}
/**
 * A function, so that each call reads the store as it is by then.
 */
const stored = () => useVideosProgressStore.getState().progress['71003'];

test('the position is stored at 5 seconds and in each new stretch of ten, and the end stays the end', () => {
  const engage = vi.spyOn(useUserStore.getState(), 'handleEngagement').mockResolvedValue();
  const { talk } = openTalk();
  // Without a length no part of the talk can be worked out, so 7 seconds leaves nothing stored.
  talk.takeTime(7);
  expect(stored()).toBeUndefined();
  talk.takeDuration(600);
  // 4.9 is too early, 5 is stored, 9.9 lies in the same stretch, 10 opens the next one and 12.3
  // stays within it.
  const saved = [4.9, 5, 9.9, 10, 12.3].map((time) => {
    talk.takeTime(time);
    return stored();
  });
  expect(saved).toEqual([undefined, 5 / 600, 5 / 600, 10 / 600, 10 / 600]);
  // A pause doesn't wait for a new stretch: the exact 12.3 seconds are stored.
  talk.takeState(PAUSED);
  expect(stored()).toBe(12.3 / 600);

  // Neither the late time nor the pause may replace the 1 stored at the end. Only playing again
  // lifts that, after which 20 seconds is stored as usual.
  talk.takeState(ENDED);
  talk.takeTime(599.9);
  talk.takeState(PAUSED);
  expect(stored()).toBe(1);
  talk.takeState(PLAYING);
  talk.takeTime(20);
  expect(stored()).toBe(20 / 600);
  expect(engage).toHaveBeenCalledExactlyOnceWith('71003', 'watch');
});

test('the session hears when its pause was ended in the player itself, and not from what it did before', () => {
  const { ui, talk } = openTalk();
  const pause = () => {
    ui.getState().setIsPlayingLocal(false);
    talk.takePause();
  };
  // No time passes between this pause and the state that follows, so PLAYING is taken as an echo.
  // Two seconds later it is beyond the 1,000 ms limit and counts.
  pause();
  talk.takeState(PLAYING);
  expect(ui.getState().isPlayingLocal).toBe(false);
  vi.advanceTimersByTime(2_000);
  talk.takeState(PLAYING);
  expect(ui.getState().isPlayingLocal).toBe(true);
});

test('a talk that was paused in the player itself rests when its page is seen again; a seek there pauses nothing', () => {
  const { ui, talk } = openTalk();
  // Gives the session's flag just before and just after the player goes, to show that a pause in
  // the player takes effect only on leaving.
  const leaveAfter = (...states: IMediaPlayerPlaybackState[]) => {
    ui.getState().setIsPlayingLocal(true);
    for (const state of states) talk.takeState(state);
    const { isPlayingLocal } = ui.getState();
    talk.leave();
    return [isPlayingLocal, ui.getState().isPlayingLocal];
  };
  // Buffering doesn't lift the pause, while playing on in the next case does.
  expect(leaveAfter(PLAYING, PAUSED, BUFFERING)).toEqual([true, false]);
  expect(leaveAfter(PLAYING, PAUSED, PLAYING)).toEqual([true, true]);
  // Another talk has begun in its place.
  ui.getState().setVideoData({ mediaType: 'video', videoId: 71063 });
  // The talk still carries 71003 while the session holds 71063, so leaving must not touch the flag
  // of the newer one.
  expect(leaveAfter(PLAYING, PAUSED)).toEqual([true, true]);
});

test('a talk goes on where it was left as soon as its length is known, and begins without it', async () => {
  let duration = 0;
  // As long as `duration` is 0 the length is a promise that never settles, which leaves only the
  // time limit to end `prepared`.
  const player = {
    seek: vi.fn(),
    getDuration: vi.fn(() => (duration ? Promise.resolve(duration) : new Promise<number>(() => {}))),
    getCurrentTime: vi.fn(async () => 0.04),
  };
  const listeners = { onChangePlaybackDuration: vi.fn(), onProgress: vi.fn(), onStart: vi.fn() };
  const { prepared, stop } = followPlayback(player, 0.5, listeners);
  // Polls at 250 and 500 ms both answer 0.04, under the 0.1 that counts as the start, yet
  // `onStart` is heard once.
  await vi.advanceTimersByTimeAsync(500);
  await prepared;
  expect(listeners.onStart).toHaveBeenCalledOnce();
  expect(player.seek).not.toHaveBeenCalled();
  duration = 600;
  // One failed answer must not stop the polling. Later ones give 300.04, rounded to 300, and 300 /
  // 600 is 0.5.
  player.getCurrentTime.mockRejectedValueOnce(new Error('busy')).mockResolvedValue(300.04);
  await vi.advanceTimersByTimeAsync(1_000);
  expect(player.seek).toHaveBeenCalledExactlyOnceWith(300);
  expect(listeners.onChangePlaybackDuration).toHaveBeenCalledExactlyOnceWith({ duration: 600 });
  expect(listeners.onProgress).toHaveBeenLastCalledWith({ currentTime: 300, currentProgress: 0.5 });

  stop();
  listeners.onProgress.mockClear();
  await vi.advanceTimersByTimeAsync(1_000);
  expect(listeners.onProgress).not.toHaveBeenCalled();
  // At 0.99 the talk is too near its end to be resumed, so the count of seeks stays at the one
  // from before.
  followPlayback(player, 0.99, listeners);
  await vi.advanceTimersByTimeAsync(250);
  expect(player.seek).toHaveBeenCalledOnce();
});

test('whoever leaves before the player has moved comes back to where the talk was left', () => {
  useVideosProgressStore.getState().videoProgressSet('71003', 0.5);
  const session = createVideoSession();
  // The start isn't awaited, so what `findBeginning` reads has to be in the session as soon as the
  // call returns.
  void session.ui.getState().start({ uri: 'https://y/1', youtube_indentifier: 'y' }, { videoId: 71003 });
  expect(findBeginning(session)).toEqual({ initialProgress: 0.5 });
  const open = () => createYoutubeTalk(session.ui, session.progress);
  const first = open();
  first.takeDuration(600);
  // A 0 from a player that hasn't moved is dropped; taken as a position, it would hide where the
  // talk was left.
  first.takeTime(0);
  first.leave();
  expect(findBeginning(session)).toEqual({ initialProgress: 0.5 });
  // Now there is a position of 310 of 600 seconds, which goes before the stored half, and the next
  // player's 0 leaves it alone.
  first.takeTime(310);
  // Paused since then, the next player tells no time of its own.
  open().takeTime(0);
  expect(findBeginning(session)).toEqual({ startSec: 310 });
});

test('start, near end and end are told once a talk, pauses and speeds each time', async () => {
  const { ui } = openTalk();
  const events: unknown[] = [];
  for (const name of [
    'logPlayerStartEvent',
    'logPlayer95ProgressTimeEvent',
    'logPlayerPausedEvent',
    'logPlayerCompleteEvent',
    'logPlayerSetPlaybackSpeedEvent',
    'logPlayerEnterFullScreenEvent',
    'logPlayerExitFullScreenEvent',
  ] as const) {
    // Only the fields compared below are kept, in the order in which the events arrive.
    vi.spyOn(Analytics, name).mockImplementation((event) => {
      const { action_time, playback_rate, stream_host } = event as Record<string, unknown>;
      events.push([name, action_time, playback_rate, stream_host]);
      return undefined as never;
    });
  }
  // 570,000 ms is the 570 seconds expected as `action_time` in each event.
  const progress = { positionMs: 570_000, durationMs: 600_000 };
  const analytics = createYoutubeAnalytics(ui, progress);
  const stop = analytics.followFullscreen();
  // The second of the two adjacent pauses is dropped and the later one counts, which makes two.
  // The repeated ENDED and the later PLAYING add nothing.
  for (const state of [PLAYING, PAUSED, PAUSED, PLAYING, PAUSED, ENDED, PLAYING, ENDED])
    analytics.onChangePlaybackState(state);
  // NaN and 0.94 tell nothing, 0.95 reaches the mark, and 0.96 finds it already told.
  for (const currentProgress of [Number.NaN, 0.94, 0.95, 0.96]) analytics.onProgress({ currentProgress });
  // The speed is taken to be 1 at first, so only the change to 1.5 and the one back are told.
  for (const rate of [1, 1.5, 1.5, 1]) analytics.onPlaybackRateChange(rate);
  ui.getState().setPlayerMode('full');
  ui.getState().setPlayerMode('mini');
  stop();
  // Lets waiting promises and timers that are due run before the list is compared.
  await vi.advanceTimersByTimeAsync(0);
  // The last entry is `stream_host`, which must be absent from a YouTube event.
  const told = (name: string, rate = 1) => [name, 570, rate, undefined];
  expect(events).toEqual([
    told('logPlayerStartEvent'),
    told('logPlayerPausedEvent'),
    told('logPlayerPausedEvent'),
    told('logPlayerCompleteEvent'),
    told('logPlayer95ProgressTimeEvent'),
    told('logPlayerSetPlaybackSpeedEvent', 1.5),
    told('logPlayerSetPlaybackSpeedEvent'),
    told('logPlayerEnterFullScreenEvent'),
    told('logPlayerExitFullScreenEvent'),
  ]);
});
