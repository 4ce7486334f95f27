// Does nothing in this app: see BaseModel.ts. A talk that is missing is fetched by `data/queries/fetchAndPersistVideo.ts`.
/** A talk that a model class did not find is fetched and kept, now or when it is missed again later. */
import { eq } from 'drizzle-orm';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { getLiveStoreDatabase } from '../database/front';
import { relatedVideosFromCache, speakersFromCache, storage, videosFromCache } from '../database/schema';
import type { VideoRecord } from '../queries/videos';
import { devicesApi } from '../services/devicesApi';

/**
 * Ten minutes, counted from the end of a failed fetch.
 */
const RETRY_MS = 600_000;
const MOST_FAILURES = 10;

interface MissingTalk {
  /** "<table>/<column>/<value>" */
  readonly recordKey: string;
  readonly value: string;
  requesting: boolean;
  /**
   * In epoch milliseconds; 0 makes a new entry due at once.
   */
  retryAt: number;
  retryCount: number;
}

/** In the order in which they are fetched. */
export const recordsToAdd: MissingTalk[] = [];

interface Miss {
  readonly tableName?: string;
  readonly fieldName?: string;
  readonly value?: string;
}

/**
 * Returns before any fetch is done and hands bad input to the error tracker instead of throwing.
 * Misses in `storage`, and of the language 'off', pass silently.
 */
export function recordNotFoundBy({ tableName = '', fieldName = '', value = '' }: Miss): void {
  console.log('recordNotFoundBy', tableName, fieldName, value);
  try {
    if (!tableName || !fieldName || !value) throw new Error('recordNotFoundBy is missing parameters');
    // The surrounding `try` can't catch a promise that rejects later, hence the `catch` of its
    // own.
    if (tableName === 'videos') void registerNotFoundVideo(tableName, fieldName, value).catch(() => {});
    else if (tableName !== 'storage' && !(tableName === 'languages' && value === 'off'))
      throw new Error(`${tableName} is not implemented`);
  } catch (error) {
    ErrorTracker.logError(error as Error, { context: { tableName, fieldName, value } });
  }
}

/**
 * Looks for the very same object and does nothing when it is no longer in the list.
 */
function remove(talk: MissingTalk): void {
  const place = recordsToAdd.indexOf(talk);
  if (place >= 0) recordsToAdd.splice(place, 1);
}

/**
 * Takes one miss through the queue: skip it if it is being fetched, give up if it failed too
 * often, otherwise queue it and fetch it if its turn has come. Afterwards it calls itself for the
 * head of the list, so waiting talks follow without a new miss.
 */
async function registerNotFoundVideo(tableName: string, fieldName: string, value: string): Promise<void> {
  const recordKey = `${tableName}/${fieldName}/${value}`;
  const known = recordsToAdd.find((each) => each.recordKey === recordKey);
  if (known?.requesting) return;
  // Checked before the waiting time, so a talk alone in the list is given up right after its tenth
  // failure, when the call at the end comes back to it. Removing it also drops its count: a later
  // miss starts from zero.
  if (known && known.retryCount >= MOST_FAILURES) {
    remove(known);
    const error = new Error('Failed to fetch video 10 times');
    ErrorTracker.logError(error, { context: { error, tableName, fieldName, value } });
    return;
  }
  if (!known) recordsToAdd.push({ recordKey, value, requesting: false, retryAt: 0, retryCount: 0 });

  // A talk being fetched still counts as due, so one behind it finds another key here and returns,
  // staying queued.
  const talk = recordsToAdd.find(({ retryAt }) => retryAt <= Date.now());
  if (talk?.recordKey !== recordKey) return;
  // No await comes before this mark, so a second miss of the same talk in the same tick already
  // sees it.
  talk.requesting = true;
  const row = await fetchVideoAndCreateCache(talk.value).catch(() => undefined);
  remove(talk);
  // A failed talk goes to the end of the list, so that others get their turn first.
  if (!row) {
    Object.assign(talk, { requesting: false, retryAt: Date.now() + RETRY_MS, retryCount: talk.retryCount + 1 });
    recordsToAdd.push(talk);
  }
  const [next] = recordsToAdd;
  // Takes the key apart again: 'videos/id/7' gives the table, the column and '7'.
  const [table = '', column = '', id = ''] = next?.recordKey.split('/') ?? [];
  if (next) void registerNotFoundVideo(table, column, id).catch(() => {});
}

type Fields = Readonly<Record<string, unknown>>;

/**
 * Anything falsy becomes empty text, the number 0 included.
 */
const textOf = (value: unknown): string => (value ? String(value) : '');
/**
 * '60' becomes 60; null, undefined and text that is no number become 0.
 */
const numberOf = (value: unknown): number => Number(value) || 0;
const listOf = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : []);

/** The talk as the devices service knows it, with its speakers, what to watch next and its files for download. */
export async function fetchVideoAndCreateCache(talkId: string | number): Promise<VideoRecord | undefined> {
  const database = await getLiveStoreDatabase();
  if (!database) return undefined;
  const { ok, data } = await devicesApi.getVideoById<Fields>(talkId);
  if (!ok || !data) return undefined;

  const id = String(data.id);
  const now = Date.now();
  // Used whole for new rows only. On a conflict just `updatedAt` is set, so the first `createdAt`
  // survives.
  const times = { createdAt: now, updatedAt: now };
  const value = JSON.stringify({ downloads: data.downloads, updatedAt: now });
  await database
    .insert(storage)
    .values({ id: `downloadDetails_${id}`, value, ...times })
    .onConflictDoUpdate({ target: storage.id, set: { value, updatedAt: now } });
  for (const speaker of listOf(data.speakerList) as readonly Fields[]) {
    const texts = {
      name: textOf(speaker.name),
      bio: textOf(speaker.bio),
      description: textOf(speaker.description),
      imageUrl: textOf(speaker.imageUrl),
    };
    await database
      .insert(speakersFromCache)
      .values({ id: String(speaker.id), ...texts, ...times })
      .onConflictDoUpdate({ target: speakersFromCache.id, set: { ...texts, updatedAt: now } });
  }
  // The id joins both talks, '7_8' for talk 7 and related talk 8, so fetching again updates the
  // link and its place rather than adding a second one.
  for (const [index, related] of listOf(data.relatedVideos).entries()) {
    const link = { index, videoId: id, relatedVideoId: String(related) };
    await database
      .insert(relatedVideosFromCache)
      .values({ id: `${id}_${related}`, ...link, ...times })
      .onConflictDoUpdate({ target: relatedVideosFromCache.id, set: { ...link, updatedAt: now } });
  }
  // Holds only what the service tells. `startTime` is left to the insert below, so a refetch
  // doesn't reset the stored one.
  const talk = {
    context: textOf(data.context),
    description: textOf(data.description),
    duration: numberOf(data.duration),
    filmedTimestamp: numberOf(data.filmedTimestamp),
    imageUrl: textOf(data.imageUrl),
    mediaSlug: textOf(data.mediaSlug),
    mediaType: textOf(data.mediaType),
    publishedTimestamp: numberOf(data.publishedTimestamp),
    slug: textOf(data.slug),
    speakerName: textOf(data.speakerName),
    title: textOf(data.title),
    url: textOf(data.url),
    videoId: id,
    youtubeIdentifier: textOf(data.youtubeIdentifier),
  };
  // Written last: if an earlier write fails, no talk row is stored.
  await database
    .insert(videosFromCache)
    .values({ id, ...talk, startTime: 0, ...times })
    .onConflictDoUpdate({ target: videosFromCache.id, set: { ...talk, updatedAt: now } });
  // Read back because an updated row also has columns that weren't written here.
  const [row] = await database.select().from(videosFromCache).where(eq(videosFromCache.id, id)).limit(1);
  return row;
}
