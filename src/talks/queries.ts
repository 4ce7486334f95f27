/** How screens and cards read a talk and what hangs off it: from the device, as it changes, never from the network. */
import type { QueryKey } from '@tanstack/react-query';
import { eq, inArray } from 'drizzle-orm';
import { type DownloadItem, useDownloadStore } from '@/account/stores/downloads';
import { talkKey, useVideosProgressStore } from '@/account/stores/progress';
import { type LiveStoreDatabase, speakersFromCache, speakersFromSync, videoLanguages } from '@/data/database/schema';
import { queryClient } from '@/data/queries/client';
import { gather } from '@/data/queries/gather';
import { findTopicTagsByIds, type TopicTagRecord } from '@/data/queries/topics';
import {
  type DatabaseQueryOptions,
  type DatabaseQueryResult,
  databaseQueryOptions,
  useDatabaseQuery,
  videoTranslationQueryKey,
} from '@/data/queries/useDatabaseQuery';
import {
  findVideosByIds,
  getRelatedVideos,
  getVideoSpeakers,
  getVideoTopicsByVideoIds,
  type SpeakerRecord,
  type VideoRecord,
} from '@/data/queries/videos';
import { readVideoTranslation } from '@/data/wiring/videoTranslations';
import { readKeptTalk } from '@/downloads/keptTalk';
import { readViewCount, viewCountQueryKey } from './viewCount';

type TalkId = string | number | null | undefined;

const RELATED_TALKS = 30;

/** The beginning of every key about that talk: whoever invalidates it without `exact` reads all of them anew. */
export const videoQueryKey = (videoId: TalkId) => ['video', textOf(videoId)] as const;

const textOf = (id: TalkId) => (id === null || id === undefined ? undefined : String(id));

function useTalkQuery<T>(
  videoId: TalkId,
  satellite: string | undefined,
  read: (database: LiveStoreDatabase, id: string) => Promise<T>,
): DatabaseQueryResult<T> {
  const id = textOf(videoId) ?? '';
  const key = satellite ? [...videoQueryKey(videoId), satellite] : videoQueryKey(videoId);
  return useDatabaseQuery(key, (database) => read(database, id), { enabled: id !== '' });
}

/** Null when the catalogue has no such talk. */
export function useVideo(videoId: TalkId): DatabaseQueryResult<VideoRecord | null> {
  return useTalkQuery(videoId, undefined, readVideo);
}

const videoOf = gather(
  async (database, ids) => new Map((await findVideosByIds(database, ids)).map((video) => [video.id, video])),
);
const readVideo = async (database: LiveStoreDatabase, id: string) =>
  (await videoOf(database, id)) ?? (await readKeptTalk(id));

/** Begins the key of each list that holds its talks as records. */
export const TALK_LIST = 'talkList';

/** The talks of these ids that the device has, in their order. */
export function useTalkList(
  ids: readonly string[],
  options: DatabaseQueryOptions<VideoRecord[]> = {},
): DatabaseQueryResult<VideoRecord[]> {
  return useDatabaseQuery([TALK_LIST, ids], (database) => readVideos(database, ids), options);
}

/** For a list that is still being read: its talks as far as earlier lists or cards have read them, from the first drawing on. */
export function talksAtHand(ids: readonly string[], before: readonly VideoRecord[] = []): VideoRecord[] {
  const known = new Map(before.map((video) => [video.id, video]));
  return ids.flatMap((id) => known.get(id) ?? queryClient.getQueryData<VideoRecord | null>(videoQueryKey(id)) ?? []);
}

async function readVideos(database: LiveStoreDatabase, ids: readonly string[]): Promise<VideoRecord[]> {
  const videos = new Map((await findVideosByIds(database, ids)).map((video) => [video.id, video]));
  const all = await Promise.all(ids.map((id) => videos.get(id) ?? readKeptTalk(id)));
  return all.filter((video) => video !== null);
}

/**
 * Reads what the cards of these talks show, all of them together: a card that is about to come into sight is then whole
 * from its first moment, and drawn once. Never rejects.
 */
export async function readCardsAhead(
  database: LiveStoreDatabase,
  talks: readonly (VideoRecord | string)[],
  locale: string,
): Promise<void> {
  const read = <T>(key: QueryKey, queryFn: () => Promise<T>) =>
    queryClient.prefetchQuery(databaseQueryOptions(database, key, queryFn));
  await Promise.all(
    talks.flatMap((talk) => {
      const id = typeof talk === 'string' ? talk : talk.id;
      return [
        typeof talk === 'string' && read(videoQueryKey(id), () => readVideo(database, id)),
        read([...videoQueryKey(id), 'topics'], () => readTopics(database, id)),
        read(videoTranslationQueryKey(id, locale), () => readVideoTranslation(database, id, locale)),
        read(viewCountQueryKey(id), () => readViewCount(database, id)),
      ];
    }),
  );
}

export function useVideoTopics(videoId: TalkId): DatabaseQueryResult<TopicTagRecord[]> {
  return useTalkQuery(videoId, 'topics', readTopics);
}

const readTopics = async (database: LiveStoreDatabase, id: string) => (await topicsOf(database, id)) ?? [];

const topicsOf = gather(async (database, videoIds) => {
  const tagIds = await getVideoTopicsByVideoIds(database, videoIds);
  const tags = await findTopicTagsByIds(database, [...new Set([...tagIds.values()].flat())]);
  return new Map([...tagIds].map(([videoId, ids]) => [videoId, tags.filter(({ id }) => ids.includes(id))]));
});

/** Whether the catalogue lists subtitles of a talk in any language. */
export function useHasSubtitles(videoId: TalkId): boolean | undefined {
  return useTalkQuery(videoId, 'hasSubtitles', async (database, id) => {
    const rows = await database
      .select({ id: videoLanguages.id })
      .from(videoLanguages)
      .where(eq(videoLanguages.videoId, id))
      .limit(1);
    return rows.length > 0;
  }).data;
}

/** What to watch next, the closest first. */
export function useRelatedVideosFromVideo(videoId: TalkId): DatabaseQueryResult<VideoRecord[]> {
  return useTalkQuery(videoId, 'related', async (database, id) =>
    findVideosByIds(database, await getRelatedVideos(database, id, RELATED_TALKS)),
  );
}

export function useSpeakersFromVideo(videoId: TalkId): DatabaseQueryResult<SpeakerRecord[]> {
  return useTalkQuery(videoId, 'speakers', async (database, id) =>
    findSpeakersByIds(database, await getVideoSpeakers(database, id)),
  );
}

/** In the order of the ids; a speaker that is not stored is left out. */
export async function findSpeakersByIds(
  database: LiveStoreDatabase,
  speakerIds: readonly string[],
): Promise<SpeakerRecord[]> {
  const speakers = new Map<string, SpeakerRecord>();
  for (const table of [speakersFromSync, speakersFromCache]) {
    const missing = [...new Set(speakerIds)].filter((id) => !speakers.has(id));
    if (missing.length === 0) break;
    const found = await database.select().from(table).where(inArray(table.id, missing));
    for (const speaker of found) speakers.set(speaker.id, speaker);
  }
  return speakerIds.flatMap((id) => speakers.get(id) ?? []);
}

export async function findSpeakerById(database: LiveStoreDatabase, speakerId: string): Promise<SpeakerRecord | null> {
  const [speaker] = await findSpeakersByIds(database, [speakerId]);
  return speaker ?? null;
}

/** The talk's download, as it goes on. */
export function useDownloadProgressInformation(videoId: TalkId): DownloadItem | undefined {
  return useDownloadStore(({ downloads }) => (videoId ? downloads[String(videoId)] : undefined));
}

/** The watched part of a talk, above 0 and up to 1; absent when it was not begun. */
export function useVideoProgressInfo(videoId: string): number | undefined {
  return useVideosProgressStore(({ progress }) => progress[talkKey(videoId)] || undefined);
}
