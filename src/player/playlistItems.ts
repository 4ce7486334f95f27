/*
 * Builds the playlist entries of talks and the analytics fields that go with them.
 * buildWatchNextQueue reads the related talks and their topic names from the database and hands
 * the playable ones to buildPlaylistItem, which adds metadata from buildVideoPlayerMetadata.
 * buildVideoEventPayload lays the state of the player at that moment over such metadata. Without a
 * database there are no related talks, and topics that can't be read are left out.
 */
import type { PlayerProperties } from '@/analytics/eventCatalogue';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { getLiveStoreDatabase } from '@/data/database/front';
import type { LiveStoreDatabase } from '@/data/database/schema';
import { findTopicTagsByIds } from '@/data/queries/topics';
import { findVideosByIds, getRelatedVideos, getVideoTopicsByVideoIds } from '@/data/queries/videos';
import { slugify } from '@/data/speakerText';
import { HOSTS } from '@/platform/hosts';
import { PLAYER_MODE, type PlayerMode } from './playerMode';
import type { PlayerMetadata, PlaylistContext, PlaylistItem, Recommendation } from './playlistItem';

/** A talk as the catalogue has it, or any record with these fields. */
export interface PlayableTalk {
  readonly id: string | number;
  readonly url?: string | null;
  readonly youtubeIdentifier?: string | null;
  /** As older records spell it. */
  readonly youtube_identifier?: string | null;
  readonly title?: string | null;
  readonly slug?: string | null;
  readonly description?: string | null;
  readonly imageUrl?: string | null;
  readonly duration?: number | string | null;
  readonly speakerName?: string | null;
  readonly publishedTimestamp?: number | null;
  readonly context?: string | null;
}

export interface TalkOrigin extends PlaylistContext {
  readonly topics?: readonly string[];
}

/**
 * Null and empty fields come out alike, as undefined or '' depending on what the entry needs. The
 * duration may be text: '754' becomes 754, while null or text that is no number becomes 0.
 */
export function buildPlaylistItem(talk: PlayableTalk, origin: TalkOrigin): PlaylistItem {
  const imageUrl = talk.imageUrl || '';
  return {
    id: talk.id,
    mediaUrl: talk.url || undefined,
    youtubeIdentifier: talk.youtubeIdentifier || talk.youtube_identifier || undefined,
    title: talk.title || '',
    slug: talk.slug || '',
    description: talk.description || '',
    mediaType: 'video',
    imageUrl,
    artwork: imageUrl,
    duration: Number(talk.duration) || 0,
    speakers: talk.speakerName || undefined,
    initialProgress: 0,
    metadata: buildVideoPlayerMetadata({ item: talk, videoTopics: origin.topics, ...origin }),
  };
}

interface VideoMetadataInput extends PlaylistContext {
  readonly item: Pick<PlayableTalk, 'slug' | 'publishedTimestamp' | 'context'> & {
    readonly id?: string | number | null;
  };
  readonly videoTopics?: readonly string[];
}

export function buildVideoPlayerMetadata(input: VideoMetadataInput): PlayerMetadata {
  const { item, recommendedList, isAuthenticated } = input;
  // Compared with null and undefined instead of tested for truth, so an id of 0 becomes '0'.
  const talkId = item.id === null || item.id === undefined ? undefined : String(item.id);
  // Milliseconds, as Date takes them; 0, a negative number or null gives no post date.
  const publishedMs = item.publishedTimestamp;
  return {
    talk_id: talkId,
    talk_slug: item.slug || undefined,
    media_type: 'VIDEO',
    video_topics: input.videoTopics,
    video_post_date: typeof publishedMs === 'number' && publishedMs > 0 ? new Date(publishedMs) : undefined,
    content_discovery_context: input.sourceContext,
    pellmark_context: item.context || undefined,
    recommendation_id: isAuthenticated ? findRecommendationToken(recommendedList, talkId) : undefined,
  };
}

/**
 * Ids may be numbers on one side and text on the other, so both are compared as text. An undefined
 * talkId matches nothing, and an empty token counts as none.
 */
function findRecommendationToken(list: readonly Recommendation[], talkId: string | undefined): string | undefined {
  return list.find(({ id }) => String(id) === talkId)?.recommendationToken || undefined;
}

/**
 * The episode's own id also serves as talk_id, and the slugs of podcast and episode are joined
 * into talk_slug.
 */
export function buildPodcastPlayerMetadata(episode: {
  readonly podcastTitle?: string | null;
  readonly episodeId: string | number;
  readonly episodeTitle?: string | null;
  readonly sourceContext?: string;
}): PlayerMetadata {
  const podcastName = slugify(episode.podcastTitle);
  const episodeTitle = slugify(episode.episodeTitle);
  return {
    media_type: 'PODCAST',
    episode_id: String(episode.episodeId),
    episode_title: episodeTitle,
    podcast_name: podcastName,
    talk_id: String(episode.episodeId),
    talk_slug: `${podcastName}_${episodeTitle}`,
    content_discovery_context: episode.sourceContext,
  };
}

export interface VideoEventInput {
  readonly playerMetadata?: PlayerMetadata;
  readonly videoId?: number;
  readonly playerMode: PlayerMode;
  readonly appStateActive: boolean;
  readonly durationMs?: number;
  readonly playbackSpeed: number;
  readonly positionMs?: number;
  readonly selectedSubtitle?: string;
  readonly dubbedLanguage?: string;
}

/** What every event of a talk's player says. */
export function buildVideoEventPayload(input: VideoEventInput): PlayerProperties {
  const { playerMetadata, videoId, durationMs, positionMs } = input;
  // The metadata is spread first, so the fields below win over it. talk_id and media_type keep the
  // metadata's value if it has one; otherwise videoId and 'VIDEO' fill in. Milliseconds become
  // seconds, 4500 giving 4.5; a duration of 0 counts as unknown, a position of 0 stays 0.
  return {
    ...playerMetadata,
    talk_id: playerMetadata?.talk_id || (videoId === undefined ? undefined : String(videoId)),
    media_type: playerMetadata?.media_type || 'VIDEO',
    player_presentation: presentationOf(input.playerMode, input.appStateActive),
    video_duration: durationMs ? durationMs / 1000 : undefined,
    playback_rate: input.playbackSpeed,
    action_time: positionMs ? positionMs / 1000 : 0,
    subtitle_language: input.selectedSubtitle || undefined,
    dubbed_language: input.dubbedLanguage || undefined,
    stream_host: STREAM_HOST,
  };
}

const PRESENTATIONS = {
  [PLAYER_MODE.FULL]: 'LANDSCAPE',
  [PLAYER_MODE.MINI]: 'INLINE',
  [PLAYER_MODE.NORMAL]: 'PORTRAIT',
} as const;

/**
 * Anything but an active app is BACKGROUND, whatever the mode.
 */
export const presentationOf = (mode: PlayerMode, isAppActive: boolean) =>
  isAppActive ? PRESENTATIONS[mode] : 'BACKGROUND';

/**
 * The bare host. It is read when a payload is built, after the module has loaded, so it may stand
 * below that function.
 */
const STREAM_HOST = HOSTS.media.replace('https://', '');

/** The talks that follow a talk: its related ones, as far as they can be played. Never rejects. */
export async function buildWatchNextQueue(videoId: string, context: PlaylistContext): Promise<PlaylistItem[]> {
  const database = await getLiveStoreDatabase();
  if (!database) return [];
  try {
    const related = await findVideosByIds(database, await getRelatedVideos(database, videoId));
    // A url is required here: a talk with just a youtubeIdentifier doesn't get into the queue.
    const playable = related.filter(({ id, url }) => id && url);
    const topics = await readTopicNames(
      database,
      playable.map(({ id }) => id),
    );
    return playable.map((talk) => buildPlaylistItem(talk, { ...context, topics: topics.get(talk.id) }));
  } catch (error) {
    // Related talks are an extra: the failure is logged, and the queue is merely empty.
    ErrorTracker.logError('buildWatchNextQueue', error, { videoId });
    return [];
  }
}

/** Undefined for a talk without topics, and when they can't be read. Never rejects. */
export async function getVideoTopicNames(
  database: LiveStoreDatabase,
  videoId: string,
): Promise<readonly string[] | undefined> {
  return (await readTopicNames(database, [videoId])).get(videoId);
}

/** For all talks at once: a play button waits for this. */
async function readTopicNames(
  database: LiveStoreDatabase,
  videoIds: readonly string[],
): Promise<ReadonlyMap<string, readonly string[]>> {
  try {
    const idsByTalk = await getVideoTopicsByVideoIds(database, videoIds);
    // Talks can share topics, so the ids go through a Set and none is asked for twice.
    const tags = await findTopicTagsByIds(database, [...new Set([...idsByTalk.values()].flat())]);
    // Names follow the order of the tags, not of the talk's ids; a tag without a name is dropped.
    const namesOf = (ids: readonly string[]) => tags.flatMap(({ id, name }) => (name && ids.includes(id) ? name : []));
    return new Map([...idsByTalk].map(([videoId, ids]) => [videoId, namesOf(ids)]));
  } catch {
    // An empty map costs the talks their topics but not their place in the queue.
    return new Map();
  }
}
