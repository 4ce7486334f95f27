/*
 * Checks three parts of the podcast pages by plain function calls, with nothing drawn: the layout
 * of the covers, the line under an episode's title and the start of an episode. The first two are
 * tables, each row holding the input and what must come out. The last runs startEpisode against
 * mocked setters and looks at the arguments they were given, or that none was called.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { PodcastEpisode, PodcastRecord } from '@/data/queries/podcasts';
import { layOutCovers } from './coverGrid';
import { describeEpisodeStatus } from './episodeStatus';
import { startEpisode } from './startEpisode';

// A phone of 844 keeps two columns although it is wider than the tablet of 768, so width alone
// doesn't decide. The equal covers at 1024 and 1366 show that they stop growing.
it.each([
  ['a phone', 390, false, 2, 165],
  ['a phone on its side', 844, false, 2, 392],
  ['a tablet a little too narrow for three', 768, true, 2, 354],
  ['a tablet on its side', 1024, true, 3, 238.33],
  ['a wide window', 1366, true, 3, 238.33],
])('covers on %s', (_name, width, isTablet, columns, coverWidth) => {
  const grid = layOutCovers(width, isTablet);
  expect(grid.columns).toBe(columns);
  expect(grid.coverWidth).toBeCloseTo(coverWidth, 1);
});

describe('the line under the title of an episode', () => {
  // Months count from 0 here, so 4 is May.
  const published = new Date(2020, 4, 17).getTime();

  // 61 minutes by 0.5 are 30.5, rounded to 31. 20 minutes by 0.001 round to 0 and are raised to 1.
  // A progress of 1 is looked at before the length, so a length of 0 still gives "Played".
  it.each([
    ['nobody has begun it', 125, undefined, '2:05 . '],
    ['it is long', 3_725, 0, '1:02:05 . '],
    ['half of 61 minutes', 3_660, 0.5, '31 min left . '],
    ['a few seconds are left', 1_200, 0.999, '1 min left . '],
    ['it was heard', 0, 1, 'Played . '],
    ['nobody knows its length', 0, 0.5, ''],
  ])('%s', (_name, duration, progress, expected) => {
    expect(describeEpisodeStatus({ duration, published }, progress)).toBe(`${expected}May 17, 2020`);
  });
});

describe('the start of an episode', () => {
  const episode = (id: string, fields: Partial<PodcastEpisode> = {}) =>
    ({ id, podcastId: '7', title: `Episode ${id}`, mediaUrl: `https://media/${id}.mp3`, ...fields }) as PodcastEpisode;
  const podcast = { id: '7', title: 'The Hour', imageUrl: 'http://images/7.jpg' } as PodcastRecord;
  const setters = {
    setPlayerMetadata: vi.fn(),
    setAudioData: vi.fn(),
    setSource: vi.fn(),
    setPlayerMode: vi.fn(),
    setPlaylist: vi.fn(),
    setCurrentIndex: vi.fn(),
    setIsPlayingLocal: vi.fn(),
  };
  // The setters are shared, so without this the second test would find the calls of the first.
  beforeEach(() => void vi.clearAllMocks());

  it('hands over the episode and those below it', () => {
    const episodes = [episode('3'), episode('2'), episode('1', { mediaUrl: '' })];
    startEpisode(setters, { podcast, episodes, sourceContext: 'podcasts' }, 1, 'mini');
    expect(setters.setAudioData).toHaveBeenCalledWith(
      expect.objectContaining({ episodeId: '2', uri: 'https://media/2.mp3', thumbnailUrl: 'http://images/7.jpg' }),
    );
    expect(setters.setSource).toHaveBeenCalledWith('https://media/2.mp3');
    // An array must match in length too, so episode 3, which stands above the chosen one, would
    // fail this. Episode 1 stays in although it has no address.
    expect(setters.setPlaylist.mock.lastCall?.[0]).toMatchObject([
      { id: '2', metadata: { podcast_name: 'the-hour', content_discovery_context: 'podcasts' } },
      { id: '1', mediaUrl: '' },
    ]);
    expect(setters.setIsPlayingLocal).toHaveBeenCalledWith(true);
  });

  it('changes nothing for an episode that has no sound', () => {
    startEpisode(setters, { podcast, episodes: [episode('1', { mediaUrl: '' })] }, 0, 'normal');
    for (const setter of Object.values(setters)) expect(setter).not.toHaveBeenCalled();
  });
});
