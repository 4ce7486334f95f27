/*
 * Drives sessions through `start` and through the stores they listen to, then reads what came of
 * it: player mode, source, subtitles and the point to resume from. Sessions are built anew, while
 * downloads, network state and stored progress sit in stores that outlast them. Tests that change
 * the server, a download or the network in mid-talk call `followSurroundings` first and stop it at
 * their end. The last test needs no session and calls the media registry directly.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { type DownloadItem, useDownloadStore } from '@/account/stores/downloads';
import { useVideosProgressStore } from '@/account/stores/progress';
import { NavigationService } from '@/core/navigation/NavigationService';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { getLiveStoreDatabase } from '@/data/database/front';
import type { VideoRecord } from '@/data/queries/videos';
import { audioWillPlay, registerAudio, registerVideo, videoWillPlay } from '../mediaRegistry';
import { buildPlaylistItem } from '../playlistItems';
import { openTalks, testTalk } from '../testTalks';
import { createVideoSession, followSurroundings } from './createVideoSession';

vi.mock('@/data/database/front', () => ({ getLiveStoreDatabase: vi.fn() }));
// `fr` is named twice, as a stream's playlist may list one language in several entries.
vi.mock('@/downloads/readDownloadedText', () => ({
  readDownloadedText: () => Promise.resolve('LANGUAGE="fr"\nLANGUAGE="de"\nLANGUAGE="fr"'),
}));

afterEach(() => {
  vi.restoreAllMocks();
  // A server address left over from one test would decide where the next one's kept stream plays.
  useDownloadStore.setState({ downloads: {}, internalServerUrl: null });
});

const buildPlaylist = (talk: VideoRecord) => [buildPlaylistItem(talk, { recommendedList: [], isAuthenticated: false })];
/**
 * Replaces the whole record of downloads, so nothing of an earlier entry for talk 42 shows
 * through; the server's address stands beside it and stays. Progress 1 makes the talk count as
 * wholly kept unless the caller says otherwise.
 */
const keep = (download: Partial<DownloadItem>) =>
  useDownloadStore.setState({ downloads: { 42: { id: '42', downloadProgress: 1, ...download } } });

test('off the talk page the player shrinks; a swipe into the bar is remembered until it leaves it', () => {
  const session = createVideoSession().ui;
  const { setPlayerMode, setMinimizedByUser, isMinimizedByUser, start } = session.getState();
  const route = vi.spyOn(NavigationService, 'getCurrentRoute').mockReturnValue({ name: 'LibraryScreen' });
  // `normal` is asked for on another page than the talk's, so the request is vetoed and ends as
  // `mini`.
  void start({ uri: 'https://media/42' }, { videoId: 42, playerMode: 'normal' });
  expect(session.getState().playerMode).toBe('mini');
  setMinimizedByUser(true);
  // Asking for the mode that is there already must not wipe out the user's swipe.
  setPlayerMode('mini');
  expect(isMinimizedByUser()).toBe(true);
  route.mockReturnValue({ name: 'VideoScreen', params: { id: '42' } });
  // The function is given the present mode: `mini` leads to `normal`, which the route now allows,
  // as '42' and 42 are compared as strings. With any other present mode the result would be
  // `full`.
  setPlayerMode((mode) => (mode === 'mini' ? 'normal' : 'full'));
  expect([session.getState().playerMode, isMinimizedByUser()]).toEqual(['normal', false]);
});

test('a talk on the device plays from there, with its own subtitles', async () => {
  vi.mocked(getLiveStoreDatabase).mockResolvedValue(await openTalks(testTalk('42')));
  const whole = createVideoSession();
  const session = whole.ui;
  const { start } = session.getState();
  const media = { uri: 'https://media/42', type: 'video' };
  const stop = followSurroundings(whole);

  // A single file needs no server: its path is the source as it stands, and the subtitles are
  // looked for below `absolutePath`.
  keep({ downloadType: 'MP4', videoLocalUri: '/d/42/video.mp4', absolutePath: '/d/42', availableSubtitles: ['fr'] });
  void start(media, { videoId: 42 });
  expect(session.getState().source).toBe('/d/42/video.mp4');
  expect(session.getState().localTextTracks).toEqual([{ language: 'fr', title: 'fr', uri: '/d/42/subtitles/fr.vtt' }]);

  // The stream from the network bridges the time until the local server is there.
  keep({ downloadType: 'HLS', videoLocalUri: '42/video.m3u8' });
  // Without a server address or an `absolutePath` the kept stream has no address, only the pending
  // `42/video.m3u8`. Once the server reports port 81, that path is appended to its address.
  void start(media, { videoId: 42 });
  expect(session.getState().source).toBe(media.uri);
  useDownloadStore.setState({ internalServerUrl: 'http://127.0.0.1:81/' });
  expect(session.getState().source).toBe('http://127.0.0.1:81/42/video.m3u8');
  // A server that goes and comes back on another port moves the talk along, from 81 to 82.
  for (const internalServerUrl of [null, 'http://127.0.0.1:82/']) useDownloadStore.setState({ internalServerUrl });
  expect(session.getState().source).toBe('http://127.0.0.1:82/42/video.m3u8');

  keep({ downloadType: 'HLS', videoLocalUri: '42/video.m3u8', absolutePath: '/d/42' });
  void start(media, { videoId: 42, initialSubtitleLanguageId: 'de' });
  await vi.waitFor(() => expect(session.getState().selectedSubtitle).toBe('de'));
  // This search for `de` is overtaken by talk 43 before it ends, so its result belongs to an
  // earlier generation and must be dropped.
  void start(media, { videoId: 42, initialSubtitleLanguageId: 'de' });
  void start(media, { videoId: 43 });
  // Gives the late result time to arrive; checked at once, `off` would prove nothing.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(session.getState().selectedSubtitle).toBe('off');
  stop();
});

test('a talk begins at a chosen time, also among its last lines, and else where it was left', () => {
  useVideosProgressStore.setState({ progress: { 42: 0.5 } });
  const session = createVideoSession();
  const playlist = buildPlaylist(testTalk('42', { duration: 600 }));
  // One session is started again and again, so each start must replace the resume point of the one
  // before, or clear it. It is read without awaiting `start`, and so must be set in the same turn.
  const begin = (startSec?: number) => {
    void session.ui.getState().start({ uri: 'https://media/42' }, { videoId: 42, playlist, startSec });
    return session.resume && [session.resume.progress, session.resume.timeSec];
  };
  // Of 600 s, 60 is 0.1. 598 would be 0.997, which `isResumable` takes for finished, so the
  // fraction is held at 0.98 while the exact time is kept beside it. A chosen 0 means the
  // beginning and outweighs the stored 0.5.
  expect([undefined, 60, 598, 0].map(begin)).toEqual([[0.5, undefined], [0.1, 60], [0.98, 598], undefined]);
});

test('a talk whose download is removed goes on from its stream, with the network', () => {
  const session = createVideoSession();
  const { ui } = session;
  const stop = followSurroundings(session);
  const playlist = buildPlaylist(testTalk('42', { url: 'https://media/42' }));
  keep({ downloadType: 'MP4', videoLocalUri: '/d/42/video.mp4', absolutePath: '/d/42', availableSubtitles: ['fr'] });
  void ui.getState().start({ uri: 'https://media/42' }, { videoId: 42, playlist });
  // The network goes first, so that the removal finds no stream to change to and the source stays;
  // its return then brings the change, and the local subtitles go with the file.
  useRuntimeStore.setState({ isConnected: false });
  useDownloadStore.setState({ downloads: {} });
  expect(ui.getState().source).toBe('/d/42/video.mp4');
  useRuntimeStore.setState({ isConnected: true });
  expect(ui.getState()).toMatchObject({ source: 'https://media/42', localTextTracks: [] });
  stop();
});

test('one medium silences the other; a session that is gone silences nobody', () => {
  const pauseAudio = vi.fn();
  // Throws on purpose: an error from the medium being silenced must not reach the one about to
  // play.
  const pauseVideo = vi.fn(() => {
    throw new Error('on its way out');
  });
  const stale = registerAudio(vi.fn());
  const unregisterAudio = registerAudio(pauseAudio);
  registerVideo(pauseVideo);
  // Takes back a registration that a newer one has replaced; the newer one must survive it. Hence
  // `pauseAudio` is called by the first `videoWillPlay`, and no more after its own removal.
  stale();
  videoWillPlay();
  audioWillPlay();
  unregisterAudio();
  videoWillPlay();
  expect([pauseAudio.mock.calls.length, pauseVideo.mock.calls.length]).toEqual([1, 1]);
});
