/*
 * Runs the media player store against talks from a test database and checks what `play` leaves in
 * the state. The stores live as long as the module, so the first test ends with `clear`, and the
 * downloads are reset after each test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { useDownloadStore } from '@/account/stores/downloads';
import { getLiveStoreDatabase } from '@/data/database/front';
import { openTalks, testTalk } from '../testTalks';
import { MATERIALISED_KEYS, useMediaPlayerStore } from './mediaPlayerStore';

vi.mock('@/data/database/front', () => ({ getLiveStoreDatabase: vi.fn() }));

const player = useMediaPlayerStore.getState;

afterEach(() => useDownloadStore.setState({ downloads: {}, internalServerUrl: null }));

test('of two calls the last plays, unknown ids are left out, and clearing leaves nothing behind', async () => {
  vi.mocked(getLiveStoreDatabase).mockResolvedValue(await openTalks(testTalk('12'), testTalk('13')));
  // The first call is still waiting when the second takes its turn, so talk 12 never reaches the
  // playlist. Of the second call's ids, 'abc' is no number and 99 has no talk.
  await Promise.all([
    player().play([12], { mediaType: 'VIDEO' }),
    player().play(['13', 'abc', 99], { mediaType: 'VIDEO' }),
  ]);
  expect(player().playlist.map(({ id }) => id)).toEqual([13]);
  expect(player().config).toMatchObject({ initialPlayerMode: 'INLINE', disableAds: false });

  player().playerStateChanged({ currentIndex: 0, currentMode: 'MINI' });
  expect(player()).toMatchObject({ currentItem: { id: 13 }, navigationSpacer: true });
  player().clear();
  for (const key of MATERIALISED_KEYS) expect(player()).not.toHaveProperty(key);
  expect(player()).toMatchObject({ playlist: [], currentMode: 'CLOSED' });
});

test('a kept stream waits for the local file server', async () => {
  vi.mocked(getLiveStoreDatabase).mockResolvedValue(await openTalks(testTalk('12')));
  const download = {
    id: '12',
    state: 'DONE',
    downloadProgress: 1,
    downloadType: 'HLS',
    videoLocalUri: '12/video.m3u8',
  };
  useDownloadStore.setState({ downloads: { 12: download as never } });
  const playing = player().play([12]);
  // The address comes after 30 ms, well within the 1,500 ms that `play` waits for it.
  setTimeout(() => useDownloadStore.setState({ internalServerUrl: 'http://127.0.0.1:81/' }), 30);
  await playing;
  expect(player().playlist[0]?.mediaUrl).toBe('http://127.0.0.1:81/12/video.m3u8');
});
