import { getLiveStoreDatabase } from '@/data/database/front';
import type { LiveStoreDatabase } from '@/data/database/schema';
import { findAllRibbons } from '@/data/queries/ribbons';
import { findTopicTagsByIds } from '@/data/queries/topics';
import { findVideoById, getVideoTopics } from '@/data/queries/videos';

/** What the media player tells of the item it has loaded. */
export interface LoadedMedia {
  readonly currentItem?: { readonly id: string | number; readonly mediaType?: string };
  readonly currentSubtitle?: string;
  readonly currentStreamHost?: string;
  /** In seconds, what plays before the item included. */
  readonly currentTime: number;
  readonly currentPreroll: number;
}

export interface PlayerInformation {
  readonly action_time?: number;
  readonly talk_id?: string;
  readonly talk_slug?: string;
  readonly pellmark_context?: string;
  /** In seconds. */
  readonly video_duration?: number;
  readonly video_post_date?: Date;
  readonly video_topics?: readonly string[];
  readonly media_type?: string;
  readonly subtitle_language?: string;
  readonly stream_host?: string;
}

let readLoadedMedia = (): LoadedMedia => ({ currentTime: 0, currentPreroll: 0 });

/** The player is a room above this one: it says how to ask it. */
export function setLoadedMediaSource(read: () => LoadedMedia): void {
  readLoadedMedia = read;
}

async function topicNames(database: LiveStoreDatabase, id: string): Promise<readonly string[]> {
  try {
    return (await findTopicTagsByIds(database, await getVideoTopics(database, id))).map(({ name }) => name);
  } catch {
    return [];
  }
}

async function findTalk(id: string) {
  try {
    const database = await getLiveStoreDatabase();
    if (!database) return undefined;
    const talk = await findVideoById(database, id);
    return talk ? { talk, video_topics: await topicNames(database, id) } : undefined;
  } catch {
    return undefined;
  }
}

/** All that events say of a talk; hardly anything when the talk is unknown. */
export async function getPlayerInformation(id: string, withActionTime = false): Promise<PlayerInformation> {
  const start = withActionTime ? 0 : undefined;
  const found = id ? await findTalk(id) : undefined;
  if (!found) return { action_time: start };
  const { talk, video_topics } = found;
  const information = {
    action_time: start,
    talk_id: talk.id,
    talk_slug: talk.slug,
    pellmark_context: talk.context,
    video_duration: talk.duration,
    video_post_date: new Date(talk.publishedTimestamp),
    video_topics,
  };
  const { currentItem, currentSubtitle, currentStreamHost, currentTime, currentPreroll } = readLoadedMedia();
  if (String(currentItem?.id) !== String(talk.id)) return information;
  const position = Math.min(Math.max(currentTime - currentPreroll, 0), talk.duration);
  return {
    ...information,
    action_time: withActionTime ? position : undefined,
    media_type: currentItem?.mediaType,
    subtitle_language: currentSubtitle,
    stream_host: currentStreamHost,
  };
}

/** The ribbons of the home screen in their order, such as "New:1|Trending:2|". */
export async function getHomepageImpression(): Promise<string> {
  const database = await getLiveStoreDatabase();
  if (!database) return '';
  const ribbons = await findAllRibbons(database);
  return ribbons.map(({ title }, index) => `${title}:${index + 1}|`).join('');
}
