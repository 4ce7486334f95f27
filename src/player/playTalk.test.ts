import { expect, test, vi } from 'vitest';
import { NavigationService } from '@/core/navigation/NavigationService';
import { getLiveStoreDatabase } from '@/data/database/front';
import { playTalk } from './playTalk';
import { openTalks, testTalk } from './testTalks';
import type { VideoPlayerUI } from './videoPlayerContext';

vi.mock('@/data/database/front', () => ({ getLiveStoreDatabase: vi.fn() }));

const start = vi.fn<VideoPlayerUI['start']>().mockResolvedValue();
const started = () => start.mock.calls.map(([{ uri }, { videoId, playlist }]) => [videoId, uri, playlist?.length]);

test('the talk asked for last plays, once, with its followers and what its page was opened with', async () => {
  const talks = [testTalk('1'), testTalk('2'), testTalk('3')] as const;
  vi.mocked(getLiveStoreDatabase).mockResolvedValue(await openTalks(...talks));
  vi.spyOn(NavigationService, 'getCurrentRoute').mockReturnValue({
    name: 'VideoScreen',
    params: { id: '2', sourceContext: 'home', initialSubtitleLanguageId: 'fr' },
  });
  const play = (index: 0 | 1 | 2) => playTalk(talks[index], 'poster', start);
  await Promise.all([play(0), play(1), play(1)]);
  expect(started()).toEqual([[2, talks[1].url, 2]]);
  expect(start.mock.calls[0]?.[1]).toMatchObject({
    autoPlay: true,
    initialSubtitleLanguageId: 'fr',
    metadata: { content_discovery_context: 'home' },
  });

  start.mockClear();
  vi.mocked(getLiveStoreDatabase).mockResolvedValue(null);
  await play(1);
  await playTalk(testTalk('4', { url: '' }), undefined, start);
  expect(started()).toEqual([[2, talks[1].url, 1]]);
});
