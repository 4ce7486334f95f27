import { beforeEach, expect, test, vi } from 'vitest';
import { useDownloadStore } from '@/account/stores/downloads';
import { useVideosProgressStore } from '@/account/stores/progress';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { pageState } from '@/platform/appState/pageState';
import { logPlayerEvent } from '../playerEvents';
import { mountPlayback } from './createPlayback';
import { takeFailure } from './failure';
import { takeBuffering, takeSource } from './loading';
import { startAfresh, takeHeadphonesOut } from './recovery';
import { seekToTime } from './seeking';
import { beginEachAfresh, DURATION_SEC, mountPlayer } from './testPlayer';

vi.mock('../playerEvents', async (original) => ({ ...(await original<object>()), logPlayerEvent: vi.fn() }));

const stored = () => useVideosProgressStore.getState().progress;
const eventsSent = () => vi.mocked(logPlayerEvent).mock.calls.map(([event]) => event);

beginEachAfresh();
beforeEach(() => void vi.mocked(logPlayerEvent).mockClear());

test('a broken stream is loaded twice more and then left alone; the network brings it back', () => {
  const player = mountPlayer();
  const reloads = () => player.playback.shown.getState().reloadKey;
  const fail = () => {
    takeFailure(player.playback, { message: 'broken' });
    vi.advanceTimersByTime(10_000);
  };
  player.start(42);
  player.load();
  player.play(100);
  fail();
  expect(reloads()).toBe(1);
  player.load();
  expect(player.seeks.at(-1)).toBeCloseTo(100, 0);
  player.play(30);
  fail();
  fail();
  expect(reloads()).toBe(2);
  const { ui } = player.session;
  expect(ui.getState()).toMatchObject({ hasGivenUp: true, isPlayingLocal: true });
  ui.getState().togglePlaying();
  expect(ui.getState()).toMatchObject({ hasGivenUp: false, isPlayingLocal: true });
  startAfresh(player.playback);
  expect(reloads()).toBe(3);
  // Whoever goes elsewhere while it loads wants to be there.
  seekToTime(player.playback, 300);
  player.load();
  expect(player.seeks.at(-1)).toBe(300);
  seekToTime(player.playback, 130);
  // A minute of good play, and all is forgotten.
  fail();
  player.load();
  player.play(62);
  expect(player.playback.address.retryAttempts).toBe(0);
  expect(eventsSent()).toEqual(['logPlayerStartEvent']);
});

test('out of sight a broken stream is loaded again in place and at once, and plays on with the network', () => {
  const player = mountPlayer();
  const unmount = mountPlayback(player.playback);
  const { ui } = player.session;
  const loads = () => player.view.load.mock.calls.map(([{ uri }]) => uri);
  const fail = () => takeFailure(player.playback, { message: 'broken' });
  player.start(42);
  player.load();
  player.play(100);
  fail();
  // No timer ends from here on, and no new view comes.
  pageState.set('background');
  expect(loads()).toEqual(['https://media/42']);
  fail();
  fail();
  expect([loads().length, ui.getState().hasGivenUp]).toEqual([2, true]);
  useRuntimeStore.setState({ isConnected: false });
  vi.setSystemTime(Date.now() + 600_000); // a long tunnel
  useRuntimeStore.setState({ isConnected: true });
  expect([loads().length, ui.getState().hasGivenUp]).toEqual([3, false]);
  player.load();
  expect(player.seeks).toEqual([expect.closeTo(100, 0)]);
  expect(player.playback.shown.getState().reloadKey).toBe(0);

  // Hours later nobody expects it any more: one press, and it goes on there.
  for (let attempt = 0; attempt < 3; attempt++) fail();
  useRuntimeStore.setState({ isConnected: false });
  const before = loads().length;
  ui.getState().togglePlaying();
  vi.setSystemTime(Date.now() + 1_200_000);
  useRuntimeStore.setState({ isConnected: true });
  expect([loads().length, ui.getState().hasGivenUp]).toEqual([before, true]);
  ui.getState().togglePlaying();
  startAfresh(player.playback);
  player.load();
  expect([ui.getState().isPlayingLocal, player.seeks.at(-1)]).toEqual([true, expect.closeTo(100, 0)]);
  unmount();
});

test.each([
  ['stalls', true],
  ['has failed', false],
])('a talk plays from no loudspeaker by itself when the headphones come out while it %s', (_name, isOutBefore) => {
  const player = mountPlayer();
  const unmount = mountPlayback(player.playback);
  const { ui } = player.session;
  player.start(42);
  player.load();
  player.play(100);
  takeBuffering(player.playback, true);
  if (isOutBefore) takeHeadphonesOut(player.playback);
  for (let attempt = 0; attempt < 3; attempt++) takeFailure(player.playback, { message: 'no network' });
  useRuntimeStore.setState({ isConnected: false });
  if (!isOutBefore) takeHeadphonesOut(player.playback);
  useRuntimeStore.setState({ isConnected: true });
  player.load();
  expect(ui.getState()).toMatchObject({ isPlayingLocal: false, hasGivenUp: false });
  ui.getState().togglePlaying();
  expect([ui.getState().isPlayingLocal, player.seeks.at(-1)]).toEqual([true, expect.closeTo(100, 0)]);
  unmount();
});

test.each([
  ['on its page', 'active'],
  ['out of sight', 'background'],
] as const)(
  'a talk that was downloaded while it played %s goes on from the file once its stream fails',
  (_place, state) => {
    const player = mountPlayer();
    const { ui } = player.session;
    player.start(42);
    player.load();
    player.play(100);
    ui.getState().setSelectedSubtitle('off');
    pageState.set(state);
    const download = { id: '42', downloadProgress: 1, downloadType: 'MP4', videoLocalUri: 'file:///42.mp4' } as const;
    useDownloadStore.setState({ downloads: { 42: download } });
    takeSource(player.playback);
    expect(ui.getState().source).toBe('https://media/42');
    takeFailure(player.playback, { message: 'no network' });
    expect(ui.getState()).toMatchObject({ source: 'file:///42.mp4', isPlayingLocal: true, selectedSubtitle: 'off' });
    // Out of sight no new view comes: the running one is told.
    const loads = player.view.load.mock.calls.map(([{ uri }]) => uri);
    expect(loads).toEqual(state === 'active' ? [] : ['file:///42.mp4']);
    player.load();
    expect(player.seeks).toEqual([expect.closeTo(100, 0)]);
    player.play(20);
    expect(stored()).toEqual({ 42: expect.closeTo(110 / DURATION_SEC, 2) });
  },
);

test.each([
  ['isn’t there is left for the talk’s own, where it stopped, until it is chosen again', true, 'https://m/en'],
  ['can’t be had now is waited for', false, 'https://m/fr'],
])('a voice whose stream %s', (_end, isMissing, expected) => {
  const player = mountPlayer();
  const { session, playback } = player;
  const { ui } = session;
  const preference = { ...session.dubbing.preference, vocariEnabled: true, preferredLanguage: 'fr', isHydrated: true };
  const dubbedStreams = { en: 'https://m/en', fr: 'https://m/fr' };
  session.dubbing = {
    videoId: 42,
    data: { hasDubbedStreams: true, dubbedStreams, subtitlesMetadataUrl: null },
    preference,
  };
  void ui.getState().start({ uri: 'https://m/fr' }, { videoId: 42 });
  takeSource(playback);
  player.load();
  player.play(100);
  const failThrice = () => {
    for (let attempt = 0; attempt < 3; attempt++) takeFailure(playback, { message: 'broken', isMissing });
  };
  failThrice();
  expect(ui.getState()).toMatchObject({ sourceUrl: expected, selectedLanguage: 'fr', hasGivenUp: !isMissing });
  if (!isMissing) return;
  player.load();
  expect(player.seeks).toEqual([expect.closeTo(100, 0)]);
  player.play(50);
  ui.getState().commitLanguage('fr');
  expect(ui.getState().sourceUrl).toBe('https://m/fr');
  takeSource(playback);
  failThrice();
  player.load();
  expect([ui.getState().sourceUrl, player.seeks.at(-1)]).toEqual(['https://m/en', expect.closeTo(150, 0)]);
});
