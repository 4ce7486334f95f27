/*
 * Plays talks through playTalk and looks at what reaches a mocked start. The database, the current
 * route and the runtime store are set by hand, so a test can change the page, the turn or the
 * network while a talk gets ready. The mocks outlive a test, so calls are cleared before a new
 * count.
 */
import { expect, test, vi } from 'vitest';
import { NavigationService, navigationRef } from '@/core/navigation/NavigationService';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { getLiveStoreDatabase } from '@/data/database/front';
import { callOffTalk, playTalk } from './playTalk';
import type { VideoPlayerUI } from './session/types';
import { openTalks, testTalk } from './testTalks';

vi.mock('@/data/database/front', () => ({ getLiveStoreDatabase: vi.fn() }));

const start = vi.fn<VideoPlayerUI['start']>().mockResolvedValue();
/**
 * The playlist counts the talk itself: a length of 2 is one related talk behind it.
 */
const started = () => start.mock.calls.map(([{ uri }, { videoId, playlist }]) => [videoId, uri, playlist?.length]);

test('the talk asked for last plays, once, with its followers and what its page was opened with', async () => {
  const talks = [testTalk('1'), testTalk('2'), testTalk('3')] as const;
  vi.mocked(getLiveStoreDatabase).mockResolvedValue(await openTalks(...talks));
  // Without a key the page reads "undefined 2" throughout, so the turn alone decides.
  vi.spyOn(NavigationService, 'getCurrentRoute').mockReturnValue({
    name: 'VideoScreen',
    params: { id: '2', sourceContext: 'home', initialSubtitleLanguageId: 'fr' },
  });
  const play = (index: 0 | 1 | 2) => playTalk(talks[index], 'poster', start);
  // All three take their turn before one gets past its first await, so the last holds it and the
  // others return without a start.
  await Promise.all([play(0), play(1), play(1)]);
  expect(started()).toEqual([[2, talks[1].url, 2]]);
  expect(start.mock.calls[0]?.[1]).toMatchObject({
    autoPlay: true,
    initialSubtitleLanguageId: 'fr',
    metadata: { content_discovery_context: 'home' },
  });

  start.mockClear();
  // Without a database the queue is empty, and the talk plays alone.
  vi.mocked(getLiveStoreDatabase).mockResolvedValue(null);
  await play(1);
  await playTalk(testTalk('4', { url: '' }), undefined, start);
  expect(started()).toEqual([[2, talks[1].url, 1]]);
});

test('a talk that was still getting ready doesn’t follow whoever left its page or closed the player', async () => {
  const talk = testTalk('1');
  vi.mocked(getLiveStoreDatabase).mockResolvedValue(await openTalks(talk));
  const route = vi.spyOn(NavigationService, 'getCurrentRoute');
  const leaveMeanwhile = async (leave: () => void) => {
    start.mockClear();
    route.mockReturnValue({ name: 'VideoScreen', key: 'page', params: { id: '1' } });
    const playing = playTalk(talk, undefined, start);
    // playTalk has run to its first await and noted the page by now, so it meets this change at
    // its last check.
    leave();
    await playing;
    return start.mock.calls.length;
  };
  expect(await leaveMeanwhile(() => route.mockReturnValue({ name: 'HomeScreen', key: 'home' }))).toBe(0);
  expect(await leaveMeanwhile(callOffTalk)).toBe(0);
  expect(await leaveMeanwhile(() => {})).toBe(1);
});

test('a talk that is asked for in a gap of the network begins after it, for whoever still waits on its page', async () => {
  const talk = testTalk('1');
  vi.mocked(getLiveStoreDatabase).mockResolvedValue(null);
  const route = vi.spyOn(NavigationService, 'getCurrentRoute');
  const listen = vi.spyOn(navigationRef, 'addListener');
  const { setState } = useRuntimeStore;
  const goTo = (id: string) => {
    route.mockReturnValue({ name: 'VideoScreen', key: 'page', params: { id } });
    for (const [, tell] of listen.mock.calls) (tell as () => void)();
  };
  const isHeardAfter = async (gapMs: number, meanwhile: () => void) => {
    start.mockClear();
    listen.mockClear();
    goTo('1');
    setState({ isConnected: false, appState: 'active' });
    const playing = playTalk(talk, undefined, start);
    meanwhile();
    vi.setSystemTime(Date.now() + gapMs);
    setState({ isConnected: true });
    // A talk that waited for the app in sight, not just for the network, begins at this second
    // change.
    setState({ appState: 'active' });
    await playing;
    return start.mock.calls.length === 1;
  };
  const MINUTE = 60_000;
  expect(await isHeardAfter(10 * MINUTE, () => {})).toBe(true);
  expect(await isHeardAfter(10 * MINUTE, () => setState({ appState: 'background' }))).toBe(true);
  // The limit lies between the 10 minutes above and these 20.
  expect(await isHeardAfter(20 * MINUTE, () => {})).toBe(false);
  expect(await isHeardAfter(MINUTE, callOffTalk)).toBe(false);
  const lookElsewhere = () => ['2', '1'].forEach(goTo);
  // Page 2 ends the wait at once, and coming back to page 1 doesn't revive it.
  expect(await isHeardAfter(MINUTE, lookElsewhere)).toBe(false);
  // Gives back the real clock after setSystemTime.
  vi.useRealTimers();
});
