/*
 * Checks what analytics are told of a talk or an episode, and which related talks get into the
 * queue. The builders are plain calls; buildWatchNextQueue alone reads the mocked database, so its
 * test sets that first.
 */
import { expect, test, vi } from 'vitest';
import { getLiveStoreDatabase } from '@/data/database/front';
import {
  buildPlaylistItem,
  buildPodcastPlayerMetadata,
  buildVideoEventPayload,
  buildWatchNextQueue,
} from './playlistItems';
import { openTalks, testTalk } from './testTalks';

vi.mock('@/data/database/front', () => ({ getLiveStoreDatabase: vi.fn() }));

const VISITOR = { recommendedList: [{ id: 7, recommendationToken: 'token' }], isAuthenticated: false };

test('a talk tells analytics where it comes from, its recommendation only for a signed-in user', () => {
  const talk = { id: '7', duration: '754', publishedTimestamp: 0, context: 'VYK 2020' };
  const item = buildPlaylistItem(talk, { ...VISITOR, sourceContext: 'home', topics: ['Art'] });
  expect(item).toMatchObject({ duration: 754, youtubeIdentifier: undefined, title: '' });
  // toEqual passes over undefined fields, so slug, post date and recommendation may be there
  // without a value; a timestamp of 0 gives no date.
  expect(item.metadata).toEqual({
    talk_id: '7',
    media_type: 'VIDEO',
    video_topics: ['Art'],
    content_discovery_context: 'home',
    pellmark_context: 'VYK 2020',
  });
  // The id '7' finds the recommendation of 7, as both are compared as strings.
  const user = buildPlaylistItem(talk, { ...VISITOR, isAuthenticated: true });
  expect(user.metadata?.recommendation_id).toBe('token');
  // The accented É falls out of the slug, which leaves pisode-1.
  expect(
    buildPodcastPlayerMetadata({ podcastTitle: 'Life & Work', episodeId: 3, episodeTitle: ' Épisode 1!' }),
  ).toMatchObject({ podcast_name: 'life-and-work', talk_slug: 'life-and-work_pisode-1', episode_id: '3' });
});

test('an event says how the talk is seen at that moment', () => {
  const base = { videoId: 123, playerMode: 'full', appStateActive: true, playbackSpeed: 1 } as const;
  expect(buildVideoEventPayload({ ...base, positionMs: 4_500, durationMs: 60_000 })).toMatchObject({
    talk_id: '123',
    player_presentation: 'LANDSCAPE',
    video_duration: 60,
    action_time: 4.5,
  });
  // The mode is still full, but an app that isn't active outweighs it; a missing duration stays
  // undefined while a missing position counts as 0.
  expect(buildVideoEventPayload({ ...base, appStateActive: false })).toMatchObject({
    player_presentation: 'BACKGROUND',
    video_duration: undefined,
    action_time: 0,
  });
});

test('related talks that can be played follow in their order', async () => {
  const database = await openTalks(testTalk('1'), testTalk('2', { url: '' }), testTalk('4'), testTalk('3'));
  vi.mocked(getLiveStoreDatabase).mockResolvedValue(database);
  // Talk 2 has no url and drops out; 4 stays ahead of 3, so nothing sorts by id.
  expect((await buildWatchNextQueue('1', VISITOR)).map(({ id }) => id)).toEqual(['4', '3']);
  vi.mocked(getLiveStoreDatabase).mockResolvedValue(null);
  expect(await buildWatchNextQueue('1', VISITOR)).toEqual([]);
});
