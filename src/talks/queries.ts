/** How screens and cards read a talk and what hangs off it: from the device, as it changes, never from the network. */
import { inArray } from 'drizzle-orm';
import { type DownloadItem, useDownloadStore } from '@/account/stores/downloads';
import { talkKey, useVideosProgressStore } from '@/account/stores/progress';
import { type LiveStoreDatabase, speakersFromCache, speakersFromSync } from '@/data/database/schema';
import { queryClient } from '@/data/queries/client';
import { gather } from '@/data/queries/gather';
import { findTopicTagsByIds, type TopicTagRecord } from '@/data/queries/topics';
import { type DatabaseQueryResult, databaseQueryOptions, useDatabaseQuery } from '@/data/queries/useDatabaseQuery';
import {
  findVideosByIds,
  getRelatedVideos,
  getVideoSpeakers,
  getVideoTopicsByVideoIds,
  type SpeakerRecord,
  type VideoRecord,
} from '@/data/queries/videos';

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
const readVideo = async (database: LiveStoreDatabase, id: string) => (await videoOf(database, id)) ?? null;

/** Reads talks that are about to be shown, so that their cards are whole from the first moment. Never rejects. */
export async function readVideosAhead(database: LiveStoreDatabase, ids: readonly string[]): Promise<void> {
  const read = (id: string) =>
    queryClient.prefetchQuery(databaseQueryOptions(database, videoQueryKey(id), () => readVideo(database, id)));
  await Promise.all(ids.map(read));
}

export function useVideoTopics(videoId: TalkId): DatabaseQueryResult<TopicTagRecord[]> {
  return useTalkQuery(videoId, 'topics', async (database, id) => (await topicsOf(database, id)) ?? []);
}

const topicsOf = gather(async (database, videoIds) => {
  const tagIds = await getVideoTopicsByVideoIds(database, videoIds);
  const tags = await findTopicTagsByIds(database, [...new Set([...tagIds.values()].flat())]);
  return new Map([...tagIds].map(([videoId, ids]) => [videoId, tags.filter(({ id }) => ids.includes(id))]));
});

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
