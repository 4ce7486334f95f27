/*
 * Runs whole sessions against a test database and checks how one talk follows another: on request,
 * from a download, through the device's player, after closing and in the background. The address
 * lookup, navigation and app state are mocked; the stores and the session are real. playFirst
 * starts talk 1 with talk 2 behind it, and the tests then poll the ui store, because the next
 * address and the queue arrive asynchronously.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useDownloadStore } from '@/account/stores/downloads';
import { useUserSettingsStore } from '@/account/stores/settings';
import { NavigationService } from '@/core/navigation/NavigationService';
import { getLiveStoreDatabase } from '@/data/database/front';
import { resolveInitialDubbedUri } from '@/data/dubbing/initialStream';
import { appState } from '@/platform/appState';
import { buildPlaylistItem } from '../playlistItems';
import { openTalks, testTalk } from '../testTalks';
import { createVideoSession, followSurroundings } from './createVideoSession';

vi.mock('@/data/database/front', () => ({ getLiveStoreDatabase: vi.fn() }));
vi.mock('@/data/dubbing/initialStream', () => ({ resolveInitialDubbedUri: vi.fn() }));

/**
 * Four talks with the ids 1 to 4, each at an address that ends in its id, so an expected source
 * can be read straight from the id.
 */
const TALKS = ['1', '2', '3', '4'].map((id) => testTalk(id, { url: `https://media/${id}` }));
const setPageTo = vi.spyOn(NavigationService, 'setParams').mockImplementation(() => {});
const route = vi.spyOn(NavigationService, 'getCurrentRoute');
const platformState = vi.spyOn(appState, 'current');
/**
 * Does nothing until playFirst replaces it, so afterEach can call it even when a test fails before
 * a session exists.
 */
let stop = () => {};

beforeEach(async () => {
  vi.mocked(getLiveStoreDatabase).mockResolvedValue(await openTalks(...TALKS));
  vi.mocked(resolveInitialDubbedUri).mockImplementation(async (_database, _id, url) => url);
  platformState.mockReturnValue('active');
  route.mockReturnValue({ name: 'VideoScreen', params: { id: '1' } });
});
// The session is stopped before the downloads are cleared; otherwise its followers would still
// react to that change.
afterEach(() => {
  stop();
  setPageTo.mockClear();
  useDownloadStore.setState({ downloads: {} });
});

/** The first talk plays, the second follows. */
function playFirst() {
  const session = createVideoSession();
  stop = followSurroundings(session);
  const [first, second] = TALKS.map((talk) => buildPlaylistItem(talk, { recommendedList: [], isAuthenticated: false }));
  if (!first || !second) throw new Error('no talks');
  // The promise can be left alone: start awaits nothing inside, so the store already holds talk 1
  // when playFirst returns.
  void session.ui.getState().start({ uri: first.mediaUrl }, { videoId: 1, playlist: [first, second] });
  return session.ui;
}
const idsIn = (ui: ReturnType<typeof playFirst>) => ui.getState().playlist.map(({ id }) => id);

test('the next talk is known with its address, plays when asked, and brings its own followers and its page', async () => {
  const ui = playFirst();
  await expect.poll(() => ui.getState().nextResolvedUri).toBe('https://media/2');
  expect(ui.getState().nextVideoData).toMatchObject({ id: '2', title: 'Talk 2' });
  await ui.getState().watchNext();
  expect(ui.getState()).toMatchObject({ source: 'https://media/2', videoData: { videoId: 2 }, isPlayingLocal: true });
  expect(setPageTo.mock.calls).toEqual([[{ id: '2', isNativeAutoAdvance: false }]]);
  // Right after the change the playlist is just talk 2; its followers join once the queue has been
  // built, hence the poll.
  await expect.poll(() => idsIn(ui)).toEqual(['2', '3', '4']);
  expect(ui.getState().nextVideoData?.id).toBe('3');
});

test('a talk that would have followed the last one, too, tells how the present one was found', async () => {
  const ui = playFirst();
  const context = { recommendedList: [], isAuthenticated: false, sourceContext: 'Search' };
  const playlist = [TALKS[2], TALKS[1]].flatMap((talk) => (talk ? buildPlaylistItem(talk, context) : []));
  // Talk 2 was next behind talk 1 and is next again behind talk 3. Its id and address stay the
  // same, so the test shows that the item with its metadata is still taken from the newer
  // playlist.
  void ui.getState().start({ uri: 'https://media/3' }, { videoId: 3, playlist });
  await ui.getState().watchNext();
  expect(ui.getState().playerMetadata).toMatchObject({ talk_id: '2', content_discovery_context: 'Search' });
});

test('talks that are all related to each other follow in turn, not two of them for ever', async () => {
  const database = await getLiveStoreDatabase();
  // Relates each talk to the ones before it. Talk 3, for example, has last = 2 and gets talk 1 at
  // index -2 and talk 2 at index -1. Without regard to what was played, talk 2 would therefore
  // lead straight back to talk 1.
  const links = TALKS.flatMap(({ id }, last) =>
    TALKS.slice(0, last).map((earlier, index) => ({
      id: `${id}_${earlier.id}`,
      videoId: id,
      relatedVideoId: earlier.id,
      index: index - last, // before those that follow by number
      createdAt: 1,
      updatedAt: 1,
    })),
  );
  await database?.insert(database.tables.relatedVideosFromSync).values(links);
  const ui = playFirst();
  const heard: (string | undefined)[] = [];
  for (let turn = 0; turn < 6; turn++) {
    // watchNext clears the old next address at once, so a defined value here belongs to the talk
    // that comes after the present one.
    await expect.poll(() => ui.getState().nextResolvedUri).toBeDefined();
    await ui.getState().watchNext();
    heard.push(String(ui.getState().videoData?.videoId));
  }
  // After talk 4 begins, the played ids are 1, 2, 3, which puts talk 1 at the front as the one
  // heard longest ago. From there the round starts over.
  expect(heard).toEqual(['2', '3', '4', '1', '2', '3']);
});

test('a talk on the device follows from there with the subtitles of the settings, and its download in progress resolves nothing anew', async () => {
  const ui = playFirst();
  await expect.poll(() => ui.getState().nextResolvedUri).toBe('https://media/2');
  const resolved = vi.mocked(resolveInitialDubbedUri).mock.calls.length;
  const file = { id: '2', downloadType: 'MP4', videoLocalUri: '/d/2.mp4', absolutePath: '/d' } as const;
  const keep = (downloadProgress: number) =>
    useDownloadStore.setState({ downloads: { 2: { ...file, availableSubtitles: ['de', 'fr'], downloadProgress } } });
  // Each step notifies the download store's subscribers, but an unfinished file does not change
  // the inputs that decide on the next address.
  for (const part of [0.1, 0.5, 0.9]) keep(part);
  expect(vi.mocked(resolveInitialDubbedUri)).toHaveBeenCalledTimes(resolved);
  keep(1);
  // No poll is needed: resolveNext writes a downloaded address before its first await, within the
  // store's own notification.
  expect(ui.getState().nextResolvedUri).toBe('/d/2.mp4');
  useUserSettingsStore.setState({ preferredSubtitleLanguage: 'de' });
  // Both languages are among the file's subtitles, so ending on 'de' proves that the setting
  // decided and that 'fr' was not carried over from the talk before.
  ui.getState().setSelectedSubtitle('fr');
  await ui.getState().watchNext();
  expect(ui.getState()).toMatchObject({ source: '/d/2.mp4', videoData: { uri: '/d/2.mp4' } });
  await expect.poll(() => ui.getState().selectedSubtitle).toBe('de');
});

test('what the device’s player went on to is taken over once, and only if it is known', async () => {
  // The resolved address differs from the one in the playlist, so the advance can be recognised
  // only by what was resolved for the candidate.
  vi.mocked(resolveInitialDubbedUri).mockImplementation(async (_database, id) => `https://media/${id}/fr`);
  const ui = playFirst();
  await expect.poll(() => ui.getState().nextResolvedUri).toBe('https://media/2/fr');
  const { onNativeAutoAdvance } = ui.getState();
  expect(onNativeAutoAdvance('https://media/unknown')).toBe(false);
  expect(ui.getState().videoData?.videoId).toBe(1);
  expect(onNativeAutoAdvance('https://media/2/fr')).toBe(true);
  expect(ui.getState()).toMatchObject({
    source: 'https://media/2/fr',
    videoData: { videoId: 2, uri: 'https://media/2/fr' },
  });
  // By now talk 2 is the previous candidate and also the loaded talk. It is found, but the equal
  // id makes the second report a no-op.
  expect(onNativeAutoAdvance('https://media/2/fr')).toBe(false);
});

test('a player that is closed while the next address is still looked for stays closed', async () => {
  // Holds the resolver of the latest lookup, so the test decides when the address arrives.
  let answer = (_uri: string) => {};
  const slowly = () =>
    new Promise<string>((resolve) => {
      answer = resolve;
    });
  vi.mocked(resolveInitialDubbedUri).mockImplementation(slowly);
  const ui = playFirst();
  const begun = ui.getState().watchNext();
  // Closing leaves the generation as it is; it is the changed source that stops watchNext later.
  ui.getState().setSource(undefined);
  // The lookup ahead of time passes four arguments and the one inside watchNext three. Waiting for
  // three makes sure that answer belongs to the call under test.
  await expect.poll(() => vi.mocked(resolveInitialDubbedUri).mock.lastCall?.length).toBe(3);
  answer('https://media/2');
  await begun;
  expect(ui.getState().source).toBeUndefined();
});

test('a page out of sight turns to its talk when the app returns, unless another page is there by then', async () => {
  const listeners: ((state: 'active') => void)[] = [];
  const subscribe = vi.spyOn(appState, 'subscribe').mockImplementation((listener) => {
    listeners.push(listener);
    return () => {};
  });
  const comeBack = () => {
    for (const listener of listeners) listener('active');
  };
  // Two talks go by unseen. The held page keeps its origin 1 and takes the newest target, so the
  // return leads from 1 to 3 in a single step.
  platformState.mockReturnValue('background');
  const ui = playFirst();
  await expect.poll(() => ui.getState().nextResolvedUri).toBeDefined();
  await ui.getState().watchNext();
  await expect.poll(() => ui.getState().nextResolvedUri).toBe('https://media/3');
  await ui.getState().watchNext();
  expect(setPageTo).not.toHaveBeenCalled();
  comeBack();
  expect(setPageTo.mock.calls).toEqual([[{ id: '3', isNativeAutoAdvance: false }]]);

  // The held turn now starts from page 3, but page 77 is in front, so the return must leave its
  // params alone and the count stays at one.
  route.mockReturnValue({ name: 'VideoScreen', params: { id: '77' } });
  await expect.poll(() => ui.getState().nextResolvedUri).toBe('https://media/4');
  await ui.getState().watchNext();
  comeBack();
  expect(setPageTo).toHaveBeenCalledTimes(1);
  subscribe.mockRestore();
});
