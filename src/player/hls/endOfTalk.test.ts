/*
 * Tests what follows when a talk reaches its end: the next one is offered or begins by itself, or
 * the player closes. Most tests start from playToEnd, which puts talk 1 near its end with talk 2
 * set as the next, and then call the handlers directly as the view or the platform would. Fake
 * timers drive the delays, and a spy decides whether the app counts as active. Progress, settings
 * and connection live in global stores, so they are set again before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useVideosProgressStore } from '@/account/stores/progress';
import { useUserSettingsStore } from '@/account/stores/settings';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { appState } from '@/platform/appState';
import { logPlayerEvent } from '../playerEvents';
import type { PlayerMode } from '../playerMode';
import { playTalk } from '../playTalk';
import type { VideoPlayerUI } from '../session/types';
import { testTalk } from '../testTalks';
import { takeAppState } from './appState';
import { closeSoon, playNext, takeEnd, takeQueueAdvance } from './endOfTalk';
import { takeFailure } from './failure';
import { takeSource } from './loading';
import { takeReport } from './progress';
import { syncQueue } from './queue';
import { seekToTime } from './seeking';
import { DURATION_SEC, mountPlayer } from './testPlayer';

vi.mock('@/data/database/front', () => ({ getLiveStoreDatabase: async () => null }));
// Only the logging call is replaced; the rest of the module stays real, so the events are still
// described by the real code.
vi.mock('../playerEvents', async (original) => ({ ...(await original<object>()), logPlayerEvent: vi.fn() }));

const NEXT = 'https://media/2';
/**
 * Changing this answer notifies no listener, so tests that leave or reopen the app also call
 * takeAppState themselves.
 */
const platformState = vi.spyOn(appState, 'current');
const stored = () => useVideosProgressStore.getState().progress;
const eventsSent = () => vi.mocked(logPlayerEvent).mock.calls.map(([event]) => event);

beforeEach(() => {
  vi.useFakeTimers();
  // The calls would otherwise pile up from test to test and spoil the counts of events.
  vi.mocked(logPlayerEvent).mockClear();
  useVideosProgressStore.getState().reset();
  useUserSettingsStore.setState({ autoplay: true });
  platformState.mockReturnValue('active');
  useRuntimeStore.setState({ isConnected: true });
});
afterEach(() => void vi.useRealTimers());

/** Talk 1 plays near its end, and talk 2 follows. */
function playToEnd(playerMode: PlayerMode, more: Partial<VideoPlayerUI> = {}) {
  const player = mountPlayer();
  const { ui } = player.session;
  player.start(1);
  player.load();
  seekToTime(player.playback, DURATION_SEC - 5);
  player.play(4);
  const follow = (source = NEXT) => {
    // The position goes back first, so the new source never stands beside the ended talk's
    // position.
    player.session.progress.setState({ positionMsLocal: 0 });
    ui.setState({ source, videoData: { mediaType: 'video', videoId: 2, uri: source }, isPlayingLocal: true });
  };
  // Although async, it runs follow before it returns its promise. So advance, which calls
  // takeSource right after watchNext, already finds the new source.
  const watchNext = vi.fn(async () => follow());
  // The answer true says that the session went along, and makes takeQueueAdvance call takeSource.
  const onNativeAutoAdvance = vi.fn((uri: string) => {
    follow(uri);
    return true;
  });
  const nextVideoData = { id: '2', url: NEXT };
  // The overrides come last, so a test can also remove the next talk by passing undefined.
  ui.setState({ playerMode, nextVideoData, nextResolvedUri: NEXT, watchNext, onNativeAutoAdvance, ...more });
  return { ...player, watchNext, isOfferShown: () => player.playback.shown.getState().showWatchNext, ui };
}

test('on its page the next talk is offered; going back into the ended one takes the offer away', () => {
  const { playback, watchNext, isOfferShown, ui } = playToEnd('normal');
  takeEnd(playback);
  expect(isOfferShown()).toBe(true);
  expect(stored()).toEqual({ 1: 1 });
  seekToTime(playback, 100);
  expect(isOfferShown()).toBe(false);

  takeEnd(playback);
  closeSoon(playback);
  // The close is due after 1,000 ms. The seek comes 100 ms before that, and the further 5,000 ms
  // show that the timer is really gone.
  vi.advanceTimersByTime(900);
  seekToTime(playback, 100);
  vi.advanceTimersByTime(5_000);
  expect(ui.getState().source).toBeDefined();

  takeEnd(playback);
  playNext(playback);
  expect([isOfferShown(), watchNext.mock.calls.length]).toEqual([false, 1]);
  // The end was taken three times, but the event is logged once a talk, even after going back into
  // it.
  expect(eventsSent().filter((event) => event === 'logPlayerCompleteEvent')).toHaveLength(1);
});

// Each row holds the name, the mode, the overrides, the autoplay setting and the delay in
// milliseconds until the player closes.
test.each<[string, PlayerMode, Partial<VideoPlayerUI>, boolean, number]>([
  ['with autoplay off at once', 'normal', {}, false, 0],
  ['from full screen when the device has turned', 'full', {}, false, 200],
  ['a moment after the last talk', 'normal', { nextVideoData: undefined }, true, 1_000],
  ['without a network before a talk that isn’t on the phone', 'normal', {}, true, 1_000],
  [
    'in the bar before a talk that it can’t play',
    'mini',
    { nextVideoData: { id: '2', url: NEXT, youtubeIdentifier: 'y' } },
    true,
    1_000,
  ],
])('the player closes %s', (name, mode, more, autoplay, afterMs) => {
  useUserSettingsStore.setState({ autoplay });
  // The row's name decides about the connection, so rewording its beginning changes what is
  // tested.
  useRuntimeStore.setState({ isConnected: !name.startsWith('without a network') });
  const { playback, ui } = playToEnd(mode, more);
  takeEnd(playback);
  // One millisecond before the time the player is still there, and with the next one it is gone. A
  // delay of 0 skips this: the source must be gone without any timer.
  if (afterMs) {
    vi.advanceTimersByTime(afterMs - 1);
    expect(ui.getState().source).toBeDefined();
    vi.advanceTimersByTime(1);
  }
  expect(ui.getState().source).toBeUndefined();
  expect(stored()).toEqual({ 1: 1 });
});

test('without a network the next talk is offered if it lies on the phone, and only as long as it can be had', () => {
  useRuntimeStore.setState({ isConnected: false });
  const kept = playToEnd('normal', { nextResolvedUri: 'file:///downloads/2/video.mp4' });
  takeEnd(kept.playback);
  expect(kept.isOfferShown()).toBe(true);

  useRuntimeStore.setState({ isConnected: true });
  const streamed = playToEnd('normal');
  takeEnd(streamed.playback);
  // The network goes between the offer and the press, so playNext finds no next talk and closes
  // after 1,000 ms without calling watchNext.
  useRuntimeStore.setState({ isConnected: false });
  playNext(streamed.playback);
  vi.advanceTimersByTime(1_000);
  expect([streamed.watchNext.mock.calls.length, streamed.ui.getState().source]).toEqual([0, undefined]);
});

test('the view gets the next talk ready while nobody looks at this one, and only then', () => {
  const { playback, view, ui } = playToEnd('normal');
  syncQueue(playback);
  expect(view.queueNextSrc).not.toHaveBeenCalled();
  ui.setState({ playerMode: 'mini' });
  view.queueNextSrc.mockImplementationOnce(() => {
    throw new Error('not yet');
  });
  // The first call throws, the second succeeds and the third change finds the talk queued: two
  // calls for three changes.
  for (let change = 0; change < 3; change++) syncQueue(playback);
  expect(view.queueNextSrc).toHaveBeenCalledTimes(2);
  ui.setState({ playerMode: 'normal' });
  // Back on the page the queue is emptied once, not with each change.
  for (let change = 0; change < 3; change++) syncQueue(playback);
  expect(view.clearQueuedNextSrc).toHaveBeenCalledTimes(1);
  // In the background even a player on its page counts as unattended, so the talk is queued again:
  // the third call in all.
  platformState.mockReturnValue('background');
  syncQueue(playback);
  expect(view.queueNextSrc).toHaveBeenCalledTimes(3);
});

test('a talk that the view went on to has its own seconds from the first one on', () => {
  const player = playToEnd('mini');
  const { playback } = player;
  takeQueueAdvance(playback, { uri: NEXT, durationSec: 100 });
  // Until it has loaded, a device tells the ended talk's last second, or one before all time.
  for (const currentTimeSec of [DURATION_SEC - 0.1, -9e15])
    takeReport(playback, { currentTimeSec, seekableDurationSec: DURATION_SEC });
  expect(stored()).toEqual({ 1: 1 });
  // The last event is still the end of talk 1, since talk 2 logs its start only when it has
  // loaded.
  expect([player.shownSec(), eventsSent().at(-1)]).toEqual([0, 'logPlayerCompleteEvent']);
  player.load(100);
  player.play(7, 100);
  // With one digit, closeTo accepts a difference below 0.05, so any share between 0 and 0.1
  // passes.
  expect(stored()).toEqual({ 1: 1, 2: expect.closeTo(0.05, 1) });
  expect(eventsSent().at(-1)).toBe('logPlayerStartEvent');
});

test('of a stream that the session doesn’t know nothing is stored or logged, until its own talk is back', () => {
  // The answer false leaves the session at talk 1 while the view plays something else.
  const player = playToEnd('mini', { onNativeAutoAdvance: () => false });
  takeQueueAdvance(player.playback, { uri: 'https://media/unknown', durationSec: 100 });
  const events = eventsSent().length;
  player.play(30, 100);
  expect(stored()).toEqual({ 1: 1 });
  expect(eventsSent()).toHaveLength(events);
  player.start(3);
  player.load();
  player.play(7);
  expect(stored()).toEqual({ 1: 1, 3: expect.closeTo(0.01, 2) });
});

test('in the background a next talk that comes only after twenty minutes of silence rests', () => {
  const { playback, load, ui } = playToEnd('normal');
  platformState.mockReturnValue('background');
  takeEnd(playback);
  // This moves the clock by twenty minutes without firing timers, so the load comes before the
  // check that waits 2,000 ms.
  vi.setSystemTime(Date.now() + 1_200_000);
  load();
  expect(ui.getState().isPlayingLocal).toBe(false);
});

test.each([
  ['never came', false],
  ['failed', true],
])('in the background the running view goes on; what %s is loaded when the app returns', (_case, isFailure) => {
  const returnAfter = (awayMs: number) => {
    const player = playToEnd('normal');
    const { playback, view, ui } = player;
    platformState.mockReturnValue('background');
    takeEnd(playback);
    expect(view.load).toHaveBeenCalledWith(expect.objectContaining({ uri: NEXT }));
    expect([ui.getState().source, playback.talk.videoId, playback.advance?.uri]).toEqual([NEXT, 2, NEXT]);
    // This is the time after which advance checks on the new talk. In the background it only notes
    // that a reload is due, so the count stays 0.
    vi.advanceTimersByTime(2_000);
    // One failure more than the two retries allow, so the last one makes the player give up.
    for (let attempt = 0; isFailure && attempt < 3; attempt++) takeFailure(playback, { message: 'no network' });
    const reloads = () => playback.shown.getState().reloadKey;
    expect(reloads()).toBe(0);
    vi.setSystemTime(Date.now() + awayMs);
    platformState.mockReturnValue('active');
    takeAppState(playback, 'active');
    // However the talk got stuck, the return brings exactly one reload.
    expect(reloads()).toBe(1);
    player.load();
    return player;
  };
  // After one minute away the talk goes on by itself; after an hour, as below, it is loaded but
  // stays paused.
  const soon = returnAfter(60_000);
  expect(soon.ui.getState().isPlayingLocal).toBe(true);
  soon.play(7);
  expect(stored()).toEqual({ 1: 1, 2: expect.closeTo(0.01, 2) });
  // Hours later nobody expects a voice any more.
  expect(returnAfter(3_600_000).ui.getState().isPlayingLocal).toBe(false);
});

test('whoever leaves the app while the next talk is offered hears it begin; after the last one the player is gone', () => {
  const leave = (player: ReturnType<typeof playToEnd>) => {
    // The state must change first, because endOffer leads to code that asks for the current one to
    // choose between offering and advancing.
    platformState.mockReturnValue('background');
    takeAppState(player.playback, 'background');
    return [player.view.load.mock.calls.map(([{ uri }]) => uri), player.ui.getState().source];
  };
  const offered = playToEnd('normal');
  takeEnd(offered.playback);
  expect(leave(offered)).toEqual([[NEXT], NEXT]);
  expect(offered.isOfferShown()).toBe(false);

  platformState.mockReturnValue('active');
  const last = playToEnd('normal', { nextVideoData: undefined });
  takeEnd(last.playback);
  // No time is advanced here: leaving brings the close forward that was still waiting, and nothing
  // is loaded into the view.
  expect(leave(last)).toEqual([[], undefined]);
});

test.each([
  ['whoever fetches a password from another app to sign in finds the offer again', { isOnAuthScreen: true }],
  ['whoever has paused the bar and locks the phone hears no next talk', { playerMode: 'mini' }],
] as const)('%s', (_case, place) => {
  const { playback, ui, isOfferShown } = playToEnd('normal');
  takeEnd(playback);
  // Either place puts the offer at rest, so leaving doesn't settle it. On return the offer also
  // holds back the redrawing seek, which would take it away.
  ui.setState({ ...place, isPlayingLocal: false });
  for (const state of ['background', 'active'] as const) {
    platformState.mockReturnValue(state);
    takeAppState(playback, state);
  }
  vi.advanceTimersByTime(10_000);
  expect([isOfferShown(), ui.getState().source]).toEqual([true, 'https://media/1']);
});

test('a player that closes by itself leaves alone the talk that gets ready to play', async () => {
  const { playback, ui } = playToEnd('mini', { nextVideoData: undefined });
  const start = vi.fn();
  takeEnd(playback);
  const playing = playTalk(testTalk('3'), undefined, start);
  // Closing only clears the source, so the start that playTalk is preparing must still come
  // through.
  vi.advanceTimersByTime(1_000);
  expect(ui.getState().source).toBeUndefined();
  await playing;
  expect(start).toHaveBeenCalledOnce();
});

test('while the next address is looked for, the ended talk neither begins again nor loses its 1', () => {
  // A promise that never settles keeps the source at the ended talk. The check after 2,000 ms then
  // returns without a reload, and takeSource stops early because the address is unchanged.
  const player = playToEnd('mini', { watchNext: () => new Promise(() => {}) });
  takeEnd(player.playback);
  vi.advanceTimersByTime(10_000);
  takeSource(player.playback);
  expect(player.playback.shown.getState().reloadKey).toBe(0);
  expect(stored()).toEqual({ 1: 1 });
});
