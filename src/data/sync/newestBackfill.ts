/** Talks of one series never come with the catalogue's change sets; the app asks for them itself. */
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { getRuntimeStore } from '@/core/stores/runtimeStore';
import { type LiveStoreDatabase, ModelTableName } from '../database/schema';
import { findLanguagesByCodes } from '../queries/languages';
import { findVideosByIds, toPublishedMs } from '../queries/videos';
import { type NewestVideo, NewestVideosDocument } from '../services/operations';
import { queryPartly } from '../services/queryOnce';
import { applySyncChanges } from './apply';
import type { ChangeRow, SyncPayload } from './changeSet';

const BACKFILL_VIDEO_TYPES: readonly string[] = ['Quenda Original'];
const PAGE_SIZE = 50;
const MAX_PAGES = 2;

const present = <T>(list: readonly (T | null | undefined)[] | null | undefined): T[] =>
  (list ?? []).filter((entry) => entry !== null && entry !== undefined);

/** The last try brought no answer. */
let isMissed = false;

/**
 * Stores the newest talks of the series; with `ifMissed` only where the last try failed. True when one of them is new to
 * the app; never rejects.
 */
export async function backfillNewestVideos(
  database: LiveStoreDatabase,
  { ifMissed = false }: { readonly ifMissed?: boolean } = {},
): Promise<boolean> {
  if (ifMissed && !isMissed) return false;
  isMissed = true;
  if (getRuntimeStore().isConnected !== true) return false;
  try {
    const videos = await fetchNewestVideos(PAGE_SIZE, MAX_PAGES);
    isMissed = false;
    const codes = new Set(videos.flatMap(subtitleCodes));
    const languages = await findLanguagesByCodes(database, [...codes]);
    const payload = toBackfillSyncPayload(videos, new Map(languages.map(({ code, id }) => [code, id])));
    const ids = Array.from(payload.changes[ModelTableName.VideoFromCache]?.created ?? [], ({ id }) => String(id));
    const known = new Set((await findVideosByIds(database, ids)).map(({ id }) => id));
    await applySyncChanges(database, payload);
    return ids.some((id) => !known.has(id));
  } catch (error) {
    ErrorTracker.logError('newestVideosBackfill', error);
    return false;
  }
}

/** Up to `maxPages` pages of the newest talks, each talk once. Of a page with errors only the talks that have a name. */
export async function fetchNewestVideos(pageSize: number, maxPages: number): Promise<readonly NewestVideo[]> {
  const videos = new Map<string, NewestVideo>();
  let after: string | null | undefined;
  for (let page = 0; page < maxPages; page++) {
    const { data, hasErrors } = await queryPartly(NewestVideosDocument, { first: pageSize, after, language: 'en' });
    for (const video of present(data?.videos?.nodes)) {
      if (!videos.has(video.id) && (video.title || !hasErrors)) videos.set(video.id, video);
    }
    const pageInfo = data?.videos?.pageInfo;
    if (!pageInfo?.hasNextPage) break;
    after = pageInfo.endCursor;
  }
  return [...videos.values()];
}

const subtitleCodes = ({ publishedSubtitleLanguages }: NewestVideo): string[] =>
  present(publishedSubtitleLanguages?.nodes).flatMap(({ internalLanguageCode: code }) => code?.toLowerCase() || []);

/** The talks of the series as a change set. `languageIds` has the catalogue's languages by lower-case code. */
export function toBackfillSyncPayload(
  videos: readonly NewestVideo[],
  languageIds: ReadonlyMap<string, string>,
): SyncPayload {
  const kept = videos.filter(({ type, hlsUrl }) => BACKFILL_VIDEO_TYPES.includes(type?.name ?? '') && hlsUrl);
  const speakersOf = (video: NewestVideo) =>
    present(video.speakers?.nodes).flatMap((speaker, index) => (speaker.id ? [{ ...speaker, index }] : []));
  const created = (rows: ChangeRow[]) => ({ created: rows, updated: [], deleted: [] });
  return {
    changes: {
      [ModelTableName.VideoFromCache]: created(kept.map(videoRow)),
      [ModelTableName.SpeakerFromCache]: created(
        kept.flatMap(speakersOf).map(({ id, firstname, lastname, whoTheyAre, description, photoUrl }) => ({
          id: String(id),
          name: `${firstname ?? ''} ${lastname ?? ''}`.trim(),
          bio: whoTheyAre ?? '',
          description: description ?? '',
          image_url: photoUrl ?? '',
        })),
      ),
      [ModelTableName.VideoSpeakerFromCache]: created(
        kept.flatMap((video) =>
          speakersOf(video).map(({ id, index }) => ({
            id: `${video.id}_${id}`,
            index,
            video_id: String(video.id),
            speaker_id: String(id),
          })),
        ),
      ),
      [ModelTableName.VideoTopicTagFromCache]: created(
        kept.flatMap((video) =>
          present(video.topics?.nodes).map(({ id }, index) => ({
            id: `${video.id}_${id}`,
            index,
            video_id: String(video.id),
            topic_tag_id: String(id),
          })),
        ),
      ),
      [ModelTableName.VideoLanguage]: created(
        kept.flatMap((video) =>
          subtitleCodes(video)
            .flatMap((code) => languageIds.get(code) ?? [])
            .map((languageId, index) => ({
              id: `${video.id}_${languageId}`,
              index,
              video_id: String(video.id),
              language_id: languageId,
            })),
        ),
      ),
    },
    timestamp: Date.now(),
  };
}

function videoRow(video: NewestVideo): ChangeRow {
  const { slug, title, description, duration, videoContext, presenterDisplayName, hlsUrl, primaryImageSet } = video;
  const [, project] = /project_masters\/(\d+)\//.exec(hlsUrl ?? '') ?? [];
  const images = present(primaryImageSet);
  const image = images.find(({ aspectRatioName }) => aspectRatioName === '16x9') ?? images[0];
  const published = toPublishedMs(video.publishedAt);
  return {
    id: String(video.id),
    video_id: String(video.id),
    slug: slug ?? '',
    title: title ?? '',
    description: description ?? '',
    duration: Number(duration) || 0,
    context: videoContext ?? '',
    speaker_name: presenterDisplayName ?? '',
    url: hlsUrl,
    media_type: 'hls',
    media_slug: project ? `ostrel-pm${project}` : (slug ?? ''),
    image_url: image?.url ?? '',
    published_timestamp: published,
    filmed_timestamp: video.recordedOn ? toPublishedMs(video.recordedOn) : published,
  };
}
