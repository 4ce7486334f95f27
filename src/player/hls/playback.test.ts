/*
 * Plays whole talks through a test player and checks what is left of them: stored positions, the
 * user's history, events, the seeks asked of the view and what is shown. A test mounts a player,
 * starts a talk, reports it as loaded and lets time play on, in that order, since progress counts
 * only after the load. What a view or the app would report besides is handed straight to the
 * `take…` functions. Time is faked, so timers run only when a test moves the clock. The stores are
 * shared by all players of a test, while each player has its own session and playback.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { rememberBeforeSignIn, restoreBeforeSignIn } from '@/account/flows/beforeSignIn';
import { type DownloadState, useDownloadStore } from '@/account/stores/downloads';
import { useVideosProgressStore } from '@/account/stores/progress';
import { useUserStore } from '@/account/stores/user';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { logPlayerEvent } from '../playerEvents';
import { buildPlaylistItem } from '../playlistItems';
import { followSurroundings } from '../session/createVideoSession';
import { testTalk } from '../testTalks';
import { takeAppState } from './appState';
import { mountPlayback } from './createPlayback';
import { takeEnd, takeQueueAdvance } from './endOfTalk';
import { takeFailure } from './failure';
import { takeBuffering, takeLanguageSwitchEnd, takeLoadStart, takeSource } from './loading';
import { takeReport } from './progress';
import { flushProgress } from './saving';
import { confirmSeek, seekBy, seekToTime } from './seeking';
import { beginEachAfresh, DURATION_SEC, mountPlayer } from './testPlayer';

// Only the sending is replaced; the rest of the module stays real. Vitest lifts this call above
// the imports, so that the code under test gets the replaced function too.
vi.mock('../playerEvents', async (original) => ({ ...(await original<object>()), logPlayerEvent: vi.fn() }));

const stored = () => useVideosProgressStore.getState().progress;
const eventsSent = () => vi.mocked(logPlayerEvent).mock.calls.map(([event]) => event);

beginEachAfresh();
// The mock's calls outlive a test and would be counted in the next one. `void` matters:
// `mockClear` returns the mock, and Vitest would call a function returned from here as a clean-up.
beforeEach(() => void vi.mocked(logPlayerEvent).mockClear());

test('a talk is stored at 5 seconds and at each further stretch of 10, and told of once', () => {
  const save = vi.spyOn(useVideosProgressStore.getState(), 'videoProgressSet');
  const engage = vi.spyOn(useUserStore.getState(), 'handleEngagement').mockResolvedValue();
  const player = mountPlayer();
  player.start(42);
  player.load();
  player.play(32);
  // Turns the stored fractions back into seconds of the 600 that a test talk lasts. Rounding down
  // takes off what a report lies past its mark.
  const savedAt = save.mock.calls.map(([id, fraction]) => [id, Math.floor(fraction * DURATION_SEC)]);
  expect(savedAt).toEqual([5, 10, 20, 30].map((second) => ['42', second]));
  // Four saves, yet one entry in the history: the talk remembers whose history it is already in.
  expect(engage.mock.calls).toEqual([['42', 'watch']]);
  expect(eventsSent()).toEqual(['logPlayerStartEvent']);
  save.mockRestore();
  engage.mockRestore();
});

test('a talk that a guest began reaches the history of the account that they sign in to', () => {
  const user = useUserStore.getState;
  const player = mountPlayer();
  player.start(42);
  player.load();
  player.play(20);
  expect(user().activity.watched).toEqual([{ op: 'add', id: '42' }]);
  // Signing in drops what a guest has yet to send, and keeps the list.
  user().receiveAccount({ id: 7 });
  expect([user().activity.watched, user().historyList]).toEqual([[], ['42']]);
  // The talk was counted for a guest. Now that an account is there, playing on must count it once
  // more, for that account.
  player.play(20);
  // The entry waits to be sent again, while the list still names the talk once.
  expect([user().activity.watched, user().historyList]).toEqual([[{ op: 'add', id: '42' }], ['42']]);
  player.play(20);
  // A further 20 seconds under the same account add no second entry.
  expect(user().activity.watched).toHaveLength(1);
  user().clearUserData();
});

test('a talk that plays on keeps its place for a guest who has taken their sign-in back', () => {
  const player = mountPlayer();
  player.start(42);
  player.load();
  player.play(20);
  // The order matters: what the guest has is remembered before the account comes in, and brought
  // back while the talk still plays.
  rememberBeforeSignIn();
  useUserStore.getState().receiveAccount({ id: 7 });
  player.play(20);
  restoreBeforeSignIn();
  player.play(20);
  // After 60 seconds played, the last save lies near 50. Two digits allow 0.005 of 600 seconds,
  // which is 3 seconds either way.
  expect(stored()).toEqual({ 42: expect.closeTo(50 / DURATION_SEC, 2) });
  useUserStore.getState().clearUserData();
});

test.each([
  ['another account', () => useUserStore.getState().receiveAccount({ id: 8 })],
  ['nobody', () => useUserStore.getState().clearUserData()],
])('a player that closes late leaves nothing of its user to %s', (_case, changeUser) => {
  const user = useUserStore.getState;
  user().receiveAccount({ id: 7 });
  const player = mountPlayer();
  player.start(42);
  player.load();
  player.play(20);
  changeUser();
  // Empties the store, so that whatever is found in it below can only have come from the player
  // that closes late.
  useVideosProgressStore.getState().reset();
  // Tries both ways to a save: the one during play, and the flush when a player closes.
  player.play(20);
  flushProgress(player.playback.talk);
  expect([stored(), user().historyList]).toEqual([{}, []]);
  user().clearUserData();
});

test('each talk keeps its own position when another takes its place', () => {
  const player = mountPlayer();
  player.start(1);
  player.load();
  player.play(60);
  player.start(2);
  // The new talk is not there yet, and its length neither.
  flushProgress(player.playback.talk);
  // 60 of 600 seconds make 0.1. The tolerance of 3 seconds rules out 50, the mark before, and talk
  // 2 must not appear with a position that belongs to talk 1.
  expect(stored()).toEqual({ 1: expect.closeTo(0.1, 2) });
  // The second talk has another length on purpose: 20 of 100 seconds make 0.2, whereas the length
  // of the first would give 0.03.
  player.load(100);
  player.play(20, 100);
  flushProgress(player.playback.talk);
  expect(stored()).toEqual({ 1: expect.closeTo(0.1, 2), 2: expect.closeTo(0.2, 1) });
});

test('a talk goes on where it was left, also when its length is told late', () => {
  // Half of 600 seconds is 300, which is sought also when the load tells no usable length and the
  // reports bring it later. Without autoplay the place is taken up all the same, but the talk
  // rests there. At 0.99 it counts as finished, so nothing is sought.
  const cases = [
    { fraction: 0.5, durationSec: DURATION_SEC, seeks: [300], isPlaying: true },
    { fraction: 0.5, durationSec: Number.NaN, seeks: [300], isPlaying: true },
    { fraction: 0.5, durationSec: DURATION_SEC, autoPlay: false, seeks: [300], isPlaying: false },
    { fraction: 0.99, durationSec: DURATION_SEC, seeks: [], isPlaying: true },
  ];
  for (const { fraction, durationSec, seeks, isPlaying, autoPlay = true } of cases) {
    // Set in each round, since playing in the round before has stored a position of its own.
    useVideosProgressStore.getState().videoProgressSet(42, fraction);
    const player = mountPlayer();
    player.start(42, { autoPlay });
    player.load(durationSec);
    player.play(1);
    expect(player.seeks).toEqual(seeks);
    expect(player.session.ui.getState().isPlayingLocal).toBe(isPlaying);
    // A precision of -1 allows 5 seconds, enough for the one second that was played after the
    // jump.
    expect(player.shownSec()).toBeCloseTo(seeks[0] ?? 0, -1);
  }
});

// The stored 0.6 is 360 of 600 seconds; 0.97 lies so near the end that the talk starts from 0. The
// two texts fill the gaps in the title.
test.each([
  ['a half-watched talk', 'goes on where it was left', 0.6, 360],
  ['one that was left at its applause', 'begins anew', 0.97, 0],
])('%s that follows by itself %s', (_talk, _end, left, beginSec) => {
  useVideosProgressStore.getState().videoProgressSet(2, left);
  const player = mountPlayer();
  const [first, second] = ['1', '2'].map((id) =>
    buildPlaylistItem(testTalk(id, { url: `https://media/${id}` }), { recommendedList: [], isAuthenticated: false }),
  );
  player.start(1, { playlist: first && second && [first, second] });
  player.load();
  player.play(20);
  // The view has gone on to the second address by itself, before the session has named it as its
  // source.
  takeQueueAdvance(player.playback, { uri: 'https://media/2', durationSec: DURATION_SEC });
  player.load();
  expect(player.shownSec()).toBe(beginSec);
  player.play(12);
  // The first talk played 20 seconds only, yet going on from it stores it as finished. The second
  // played 12 and was last stored at 10, so 360 becomes 370 of 600.
  expect(stored()).toEqual({ 1: 1, 2: expect.closeTo((beginSec + 10) / DURATION_SEC, 2) });
});

test('whoever goes elsewhere before the talk has loaded begins there, and a later voice leaves them there', () => {
  useVideosProgressStore.getState().videoProgressSet(42, 0.5);
  const player = mountPlayer();
  player.start(42);
  // Before the load there is no view position to move, so the wish must be kept and win over the
  // stored 300 seconds.
  seekToTime(player.playback, 120);
  player.load();
  expect(player.seeks.at(-1)).toBe(120);
  expect(player.session.ui.getState().isPlayingLocal).toBe(true);
  // Zero is a place like any other here: were it taken for "not begun yet", the new voice would
  // jump to the stored position.
  seekToTime(player.playback, 0);
  player.session.ui.setState({ sourceUrl: 'https://media/42/fr' });
  takeSource(player.playback);
  player.load();
  expect(player.shownSec()).toBe(0);
});

test('a phone’s clock that is set back by an hour holds no position back', () => {
  const player = mountPlayer();
  player.start(42);
  player.load();
  player.play(10);
  // A throttle that only compares the clock with its last reading would now wait for an hour. 30
  // seconds have been played in all, and at most the last two may be missing.
  vi.setSystemTime(Date.now() - 3_600_000);
  player.play(20);
  expect(player.shownSec()).toBeGreaterThan(28);
});

test('ten seconds on count from what is heard now, though the last report still waits', () => {
  const player = mountPlayer();
  player.start(42);
  player.load();
  player.play(5.75);
  // Reports come four a second and about one a second is let through, so the shown position may
  // lag behind 5.75. The jump has to start from the raw time.
  seekBy(player.playback, 10);
  expect(player.seeks).toEqual([15.75]);
  // In quick succession the view still confirms the first one.
  seekBy(player.playback, 10);
  // The second jump already aims at 25.75. Confirming 15.75 must not bring the target back, or the
  // third jump would end at 25.75 and not at 35.75.
  confirmSeek(player.playback, 15_750);
  seekBy(player.playback, 10);
  expect(player.seeks.at(-1)).toBe(35.75);
});

test('another voice goes on where the first one was heard last, though that report still waits', () => {
  const player = mountPlayer();
  const { session, playback } = player;
  player.start(42);
  player.load();
  player.play(5.75);
  const dubbedStreams = { en: 'https://media/42', fr: 'https://media/42/fr' };
  // The French stream is chosen from this record and its preference; the test does not set
  // `sourceUrl` itself.
  session.dubbing = {
    videoId: 42,
    data: { hasDubbedStreams: true, dubbedStreams, subtitlesMetadataUrl: null },
    preference: { ...session.dubbing.preference, isHydrated: true, vocariEnabled: true, preferredLanguage: 'fr' },
  };
  session.ui.getState().setIsSwitchingLanguage(true);
  takeSource(playback);
  player.load();
  expect(player.seeks).toEqual([5.75]);
});

test('another voice that is long in coming shows that it loads, and neither the poster nor a black picture', () => {
  const player = mountPlayer();
  const { session, playback } = player;
  // Reloading first, buffering second: the first covers a talk under way, the second shows the
  // poster.
  const look = () => [playback.shown.getState().isReloading, playback.shown.getState().isBuffering];
  // Follows the order in which a view would report: new address, start of the load, then
  // buffering, which must not bring the poster back here.
  const changeVoice = (code: string) => {
    session.ui.setState({ sourceUrl: `https://media/42/${code}` });
    takeSource(playback);
    takeLoadStart(playback);
    takeBuffering(playback, true);
  };
  player.start(42);
  player.load();
  expect(look()).toEqual([false, false]);
  changeVoice('fr');
  expect(look()).toEqual([true, false]);
  player.load();
  expect(look()).toEqual([false, false]);
  changeVoice('de');
  // A failure has to end the waiting as well, or the picture would stay covered by a voice that
  // never comes.
  takeFailure(playback, { message: 'no answer' });
  expect(look()).toEqual([false, false]);
});

test('reports from before a seek move nothing', () => {
  const player = mountPlayer();
  player.start(42);
  player.load();
  player.play(10);
  seekToTime(player.playback, 700);
  // 700 lies beyond the 600 seconds of the talk and is held half a second before its end.
  expect(player.shownSec()).toBe(599.5);
  seekToTime(player.playback, 90);
  // A late report of the first jump arrives while 90 is still sought. Accepting it would throw the
  // position back to 599.5.
  takeReport(player.playback, { currentTimeSec: 599.5, seekableDurationSec: DURATION_SEC });
  expect(player.shownSec()).toBe(90);
  player.play(2);
  expect(player.shownSec()).toBeGreaterThan(90);
});

test('out of sight a talk is stored and shows nothing; it shows where it stands when the app returns', () => {
  const player = mountPlayer();
  player.start(42);
  player.load();
  player.play(42);
  // Both lines are needed: positions are hidden or shown by the store's state, while the call
  // below carries out the change itself.
  useRuntimeStore.getState().setAppState('background');
  takeAppState(player.playback, 'background');
  expect(stored()).toEqual({ 42: expect.closeTo(0.07, 2) });
  player.play(60);
  // About one report a second is let through, so the shown second may be off by a little more than
  // one.
  expect(Math.abs(player.shownSec() - 42)).toBeLessThan(1.1);
  useRuntimeStore.getState().setAppState('active');
  takeAppState(player.playback, 'active');
  // 42 seconds before leaving and 60 out of sight make 102, shown at once without a new report.
  expect(Math.abs(player.shownSec() - 102)).toBeLessThan(1.1);
  // A paused picture that went black is drawn again where it is.
  player.session.ui.getState().setIsPlayingLocal(false);
  takeAppState(player.playback, 'active');
  vi.advanceTimersByTime(250);
  expect(player.seeks).toEqual([player.shownSec()]);

  // Another talk that begins in that moment has nothing to do with it.
  takeAppState(player.playback, 'active');
  player.start(43);
  player.load();
  // The redraw still pending for talk 42 would fall due now and move talk 43; it has to end with
  // its address.
  vi.advanceTimersByTime(250);
  expect(player.shownSec()).toBe(0);
});

test('a talk heard to its end is stored as watched and begins anew the next time', () => {
  const player = mountPlayer();
  player.start(42);
  player.load();
  seekToTime(player.playback, 580);
  player.play(10);
  takeEnd(player.playback);
  expect(stored()).toEqual({ 42: 1 });
  // The source stays for a moment after the end and is taken away by a timer within a second.
  expect(player.session.ui.getState().source).toBeDefined();
  vi.advanceTimersByTime(1_000);
  expect(player.session.ui.getState().source).toBeUndefined();
  expect(eventsSent()).toEqual(['logPlayerStartEvent', 'logPlayer95ProgressTimeEvent', 'logPlayerCompleteEvent']);
  player.start(42);
  player.load();
  expect(player.shownSec()).toBe(0);
});

test('a talk started again loads afresh, unless it was closed in between', () => {
  const player = mountPlayer();
  const { start, setSource } = player.session.ui.getState();
  const source = () => player.session.ui.getState().source;
  const media = { uri: 'https://media/42' };
  void start(media, { videoId: 42 });
  void start(media, { videoId: 42 });
  // Starting the same address again first takes the source away and gives it back from a timer.
  // Otherwise nothing would change and nothing would load.
  expect(source()).toBeUndefined();
  vi.advanceTimersByTime(0);
  expect(source()).toBe(media.uri);
  void start(media, { videoId: 42 });
  // Closing must also cancel the source that the start above has yet to give back.
  setSource(undefined);
  vi.advanceTimersByTime(100);
  expect(source()).toBeUndefined();
});

test('two players side by side know nothing of each other', () => {
  const [one, other] = [mountPlayer(), mountPlayer()];
  const unmount = [one, other].map(({ playback }) => mountPlayback(playback));
  one.start(1);
  other.start(2);
  one.load();
  other.load();
  one.play(60);
  other.play(30);
  takeFailure(other.playback, { message: 'broken' });
  one.session.ui.getState().seekToSeconds(590);
  takeEnd(one.playback);
  // Long enough both for the first player to close after its end and for the second to try again
  // after its failure.
  vi.advanceTimersByTime(2_000);
  const look = ({ session, playback }: typeof one) => [
    session.ui.getState().source,
    playback.shown.getState().reloadKey,
    playback.address.retryAttempts,
  ];
  expect([look(one), look(other)]).toEqual([
    [undefined, 0, 0],
    ['https://media/2', 1, 1],
  ]);
  // Unmounting the first player must not stop the second, which still goes back to the 30 seconds
  // where it failed.
  unmount[0]?.();
  other.load();
  expect(other.seeks).toEqual([expect.closeTo(30, 0)]);
  unmount[1]?.();
  expect(stored()).toEqual({ 1: 1, 2: expect.closeTo(30 / DURATION_SEC, 2) });
});

test('a talk that begins while the voice of another is being changed goes on from its own place', () => {
  useVideosProgressStore.getState().videoProgressSet(2, 0.5);
  const player = mountPlayer();
  const { ui } = player.session;
  player.start(1);
  player.load();
  player.play(100);
  ui.getState().setIsSwitchingLanguage(true);
  player.start(2);
  // The end of the switch belongs to talk 1 but arrives when talk 2 has begun. Talk 2 must go to
  // its own 300 seconds and not to the 100 of the other.
  takeLanguageSwitchEnd(player.playback);
  player.load();
  expect(player.seeks).toEqual([300]);
  // Lets timers left over from the change of voice run out, to show that they neither silence talk
  // 2 nor set the flag again.
  vi.advanceTimersByTime(10_000);
  player.play(20);
  flushProgress(player.playback.talk);
  expect(ui.getState()).toMatchObject({ isSwitchingLanguage: false, isPlayingLocal: true });
  expect(stored()).toEqual({ 1: expect.closeTo(100 / 600, 2), 2: expect.closeTo(320 / 600, 2) });
});

test('a talk whose address changes in the middle goes on where it is heard, and is told of and counted once', () => {
  const engage = vi.spyOn(useUserStore.getState(), 'handleEngagement').mockResolvedValue();
  useVideosProgressStore.getState().videoProgressSet(42, 0.5);
  const player = mountPlayer();
  const { session, playback } = player;
  const stop = followSurroundings(session);
  useDownloadStore.setState({ internalServerUrl: 'http://127.0.0.1:81/' });
  const download = { id: '42', downloadProgress: 1, downloadType: 'HLS', videoLocalUri: '42/video.m3u8' } as const;
  // A finished download plays from the internal server, so both a new server address and the loss
  // of the download change the source in the middle of the talk.
  useDownloadStore.setState({ downloads: { 42: download } });
  const talk = testTalk('42', { url: 'https://media/42' });
  player.start(42, { playlist: [buildPlaylistItem(talk, { recommendedList: [], isAuthenticated: false })] });
  player.load();
  player.play(5.75);
  const goOnAfter = (change: Partial<DownloadState>) => {
    useDownloadStore.setState(change);
    takeSource(playback);
    player.load();
    player.play(10);
    return [session.ui.getState().source, player.seeks.at(-1)];
  };
  // Each return to the app brings a new server.
  const moved = goOnAfter({ internalServerUrl: 'http://127.0.0.1:82/' });
  // The stored half is 300 seconds; with 5.75 played the new address begins at 305.75, and 10
  // seconds later the next one at 315.75.
  expect(moved).toEqual(['http://127.0.0.1:82/42/video.m3u8', 305.75]);
  expect(goOnAfter({ downloads: {} })).toEqual(['https://media/42', 315.75]);
  expect(eventsSent()).toEqual(['logPlayerStartEvent']);
  expect(engage).toHaveBeenCalledOnce();
  // Begun once more, it is told of anew.
  player.start(42, { startSec: 0 });
  player.load();
  player.play(1);
  // The start named second 0, which wins over the position stored by now, far beyond 300.
  expect(player.shownSec()).toBeLessThan(2);
  expect(eventsSent()).toHaveLength(2);
  stop();
  engage.mockRestore();
});

test('whoever wants silence while a talk loads has it: the talk goes to its place and rests there', () => {
  useVideosProgressStore.getState().videoProgressSet(42, 0.5);
  const player = mountPlayer();
  const { ui } = player.session;
  const isPlayingAfter = (silence: () => void) => {
    player.start(42);
    silence();
    player.load();
    return [player.seeks.at(-1), ui.getState().isPlayingLocal];
  };
  expect(isPlayingAfter(() => ui.getState().setIsPlayingLocal(false))).toEqual([300, false]);
  // Ends the first round, so that the second start is a fresh one and does not inherit its load.
  ui.getState().setSource(undefined);
  takeSource(player.playback);
  const pressTwice = () => {
    ui.getState().togglePlaying();
    ui.getState().togglePlaying();
  };
  // Two presses must not cancel out and leave the talk to its autoplay: the last one asked for
  // silence.
  expect(isPlayingAfter(pressTwice)).toEqual([300, false]);
});
