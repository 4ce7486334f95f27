import { FETCHED, fetchedTalkKey, noteAbsentTalk } from '../database/fetchedTalks';
import { possibleText } from '../database/possibleText';
import {
  type LiveStoreDatabase,
  speakersFromSync,
  storage,
  topicTags,
  videoSpeakersFromSync,
  videosFromSync,
  videoTopicTagsFromSync,
} from '../database/schema';
import { client } from '../services/graphql';
import { type VideoDeeplinkData, VideoDeeplinkDataDocument } from '../services/operations';
import { toPublishedMs, type VideoRecord } from './videos';

type FetchedVideo = NonNullable<VideoDeeplinkData['video']>;
type WantedVideo = { readonly videoId?: string | number; readonly slug?: string; readonly language?: string };

interface Answer {
  readonly video: FetchedVideo | null;
  /** Something that the talk has may be missing in the answer. */
  readonly isPart: boolean;
}

/**
 * Fetches a talk that the catalogue lacks and stores it, so that every query finds it from then on. Null when the
 * service knows no such talk; rejects when the service or the database failed.
 */
export async function fetchAndPersistVideoFromApi(
  database: LiveStoreDatabase,
  identifier: string | number,
  field: 'id' | 'slug' = 'id',
): Promise<VideoRecord | null> {
  const key = field === 'slug' ? { slug: String(identifier) } : { videoId: identifier };
  // Some talks exist in their own language only.
  const inEnglish = await fetchVideo({ ...key, language: 'en' });
  const { video, isPart } = inEnglish.video ? inEnglish : await fetchVideo(key);
  if (video) return persist(database, video, String(video.id ?? identifier), isPart);
  if (field === 'id') await noteAbsentTalk(database, String(identifier));
  return null;
}

async function fetchVideo(variables: WantedVideo): Promise<Answer> {
  const { data, errors = [] } = await client.query({ query: VideoDeeplinkDataDocument, variables });
  const video = data?.video;
  const isPart = errors.length > 0;
  // A talk without a name, or one that never plays, is of no use to anybody. Whoever wants it asks again.
  if (isPart && !(video?.title && video.hlsUrl)) {
    throw new Error(`VideoDeeplinkData returned errors: ${errors.map(({ message }) => message).join('; ')}`);
  }
  if (video === undefined) throw new Error('VideoDeeplinkData returned no answer');
  return { video, isPart };
}

/** All rows or none, so that a talk never stands there without its speakers. */
async function persist(
  database: LiveStoreDatabase,
  video: FetchedVideo,
  videoId: string,
  isPart: boolean,
): Promise<VideoRecord> {
  const now = Date.now();
  const times = { createdAt: now, updatedAt: now };
  const talk = { ...toTalkRow(video, videoId), ...times };
  // What a part leaves out may be stored already.
  const told = Object.fromEntries(Object.entries(talk).filter(([, value]) => value || !isPart));
  const note = isPart ? FETCHED.partly : FETCHED.whole;
  const [stored] = await database.batch([
    // Nothing here about dubbed audio: what is stored of it stays.
    database
      .insert(videosFromSync)
      .values(talk)
      .onConflictDoUpdate({ target: videosFromSync.id, set: told })
      .returning(),
    ...(video.speakers?.nodes ?? [])
      .filter((speaker) => speaker !== null && speaker !== undefined)
      .flatMap((speaker, index) => {
        if (!speaker.id) return [];
        const speakerId = String(speaker.id);
        const person = {
          id: speakerId,
          name: possibleText('name', `${speaker.firstname ?? ''} ${speaker.lastname ?? ''}`.trim()),
          bio: possibleText('bio', speaker.whoTheyAre ?? ''),
          description: possibleText('description', speaker.description ?? ''),
          imageUrl: speaker.photoUrl ?? '',
          ...times,
        };
        const link = { id: `${videoId}_${speakerId}`, index, videoId, speakerId, ...times };
        return [
          database
            .insert(speakersFromSync)
            .values(person)
            .onConflictDoUpdate({ target: speakersFromSync.id, set: person }),
          database
            .insert(videoSpeakersFromSync)
            .values(link)
            .onConflictDoUpdate({ target: videoSpeakersFromSync.id, set: link }),
        ];
      }),
    ...topicStatements(database, video, videoId, times),
    database
      .insert(storage)
      .values({ id: fetchedTalkKey(videoId), value: note, ...times })
      .onConflictDoUpdate({ target: storage.id, set: { value: note, updatedAt: now } }),
  ]);
  const [row] = stored;
  if (!row) throw new Error(`Talk ${videoId} was not stored`);
  return row;
}

function toTalkRow(video: FetchedVideo, videoId: string) {
  const publishedTimestamp = toPublishedMs(video.publishedAt);
  return {
    id: videoId,
    videoId,
    context: possibleText('context', video.videoContext ?? ''),
    description: possibleText('description', video.description ?? ''),
    duration: Number(video.duration) || 0,
    filmedTimestamp: publishedTimestamp,
    publishedTimestamp,
    imageUrl: video.primaryImageSet?.[0]?.url ?? '',
    mediaSlug: video.slug ?? '',
    slug: video.slug ?? '',
    mediaType: 'video',
    speakerName: possibleText('speakerName', video.presenterDisplayName ?? ''),
    title: possibleText('title', video.title ?? ''),
    url: video.hlsUrl ?? '',
    startTime: 0,
    youtubeIdentifier: '',
  };
}

function topicStatements(
  database: LiveStoreDatabase,
  { learningProductTopic: topic }: FetchedVideo,
  videoId: string,
  times: { readonly createdAt: number; readonly updatedAt: number },
) {
  if (!topic?.id) return [];
  const topicTagId = String(topic.id);
  const name = possibleText('name', topic.name ?? '');
  const link = { id: `${videoId}_${topicTagId}`, index: 1, videoId, topicTagId, ...times };
  return [
    // A tag that is there keeps its place in the list of topics.
    database
      .insert(topicTags)
      .values({ id: topicTagId, index: 0, name, ...times })
      .onConflictDoUpdate({ target: topicTags.id, set: { name, updatedAt: times.updatedAt } }),
    database
      .insert(videoTopicTagsFromSync)
      .values(link)
      .onConflictDoUpdate({ target: videoTopicTagsFromSync.id, set: link }),
  ];
}
