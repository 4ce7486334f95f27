// Does nothing in this app: for mediaPlayerStore.ts alone.
/** Talks and episodes as entries of the media player's playlist. */

import { type DownloadItem, selectIsDownloaded, useDownloadStore } from '@/account/stores/downloads';
import { usePodcastInfoStore, useVideosProgressStore } from '@/account/stores/progress';
import { useUserStore } from '@/account/stores/user';
import type { IDownloadType, IMediaPlayerItemMediaType } from '@/core/enums';
import { getLiveStoreDatabase } from '@/data/database/front';
import { findPodcastEpisodeById, getPodcastForEpisode } from '@/data/queries/podcasts';
import { findVideoById } from '@/data/queries/videos';
import { plimpFull, plimpPodcastCoverDetail, plimpThumbSquare } from '@/data/services/imagePresets';
import { parseSpeakerList, slugify } from '@/data/speakerText';
import { getVideoTopicNames } from '../playlistItems';

/**
 * Built by `getTalkPlaylistItem`, where `id` is a number, or by `getPodcastPlaylistItem`, where it
 * is a string.
 */
export interface MediaPlayerEntry {
  readonly id: string | number;
  readonly mediaType: IMediaPlayerItemMediaType;
  readonly mediaUrl: string;
  readonly title: string;
  readonly slug: string;
  readonly description: string;
  readonly imageUrl: string;
  readonly artwork: string;
  /** In seconds. */
  readonly duration: number;
  /** From 0 to 1. */
  readonly initialProgress: number;
  readonly analytics: Readonly<Record<string, unknown>>;
  /** Talks alone have the rest. */
  readonly youtubeIdentifier?: string;
  readonly mediaSlug?: string;
  readonly downloadType?: IDownloadType;
  readonly speakers?: string;
  readonly recommendation?: { readonly token: string; readonly latest: boolean };
}

export const INTERNAL_SERVER_URL_WAIT_MS = 1_500; // the local file server starts with the app, a little later

/** The local file server's address, as soon as it has one; undefined when it takes too long. */
export function waitForInternalServerUrl(waitMs = INTERNAL_SERVER_URL_WAIT_MS): Promise<string | undefined> {
  // The store holds null while there is no address; callers get undefined instead.
  const current = () => useDownloadStore.getState().internalServerUrl ?? undefined;
  const url = current();
  if (url) return Promise.resolve(url);
  return new Promise((resolve) => {
    // Runs for the address or for the timeout, whichever comes first, and ends both the timer and
    // the subscription. It may name `timer` and `stopListening` before they are declared because
    // neither `setTimeout` nor `subscribe` calls back at once. It reads the store afresh, so a
    // timeout without an address gives undefined.
    const settle = () => {
      clearTimeout(timer);
      stopListening();
      resolve(current());
    };
    const timer = setTimeout(settle, waitMs);
    const stopListening = useDownloadStore.subscribe(({ internalServerUrl }) => {
      if (internalServerUrl) settle();
    });
  });
}

/**
 * Where to resume: 0.4 stays 0.4, but 1, a missing value and anything out of range become 0, so
 * that a finished item starts again from the beginning.
 */
const unfinished = (fraction: number | undefined): number => (fraction && fraction > 0 && fraction < 1 ? fraction : 0);

export async function getTalkPlaylistItem(
  id: number,
  mediaType?: IMediaPlayerItemMediaType,
  sourceContext?: string,
): Promise<MediaPlayerEntry | undefined> {
  const database = await getLiveStoreDatabase();
  const talk = database && (await findVideoById(database, id));
  // A missing database ends here too, and `play` then leaves the id out.
  if (!talk) return undefined;
  // Only a download that `selectIsDownloaded` accepts is used; otherwise the entry keeps the
  // talk's own addresses.
  const download = selectIsDownloaded(id)(useDownloadStore.getState())
    ? useDownloadStore.getState().downloads[String(id)]
    : undefined;
  // For an HLS download this can take up to 1,500 ms, while the file server has no address yet.
  const local = download && (await findLocalAddresses(download));
  // Picture and video fall back separately, so a download without a local picture still plays from
  // the device.
  const imageUrl = local?.imageUrl ?? talk.imageUrl ?? '';
  return {
    id,
    mediaUrl: local?.mediaUrl ?? talk.url,
    youtubeIdentifier: talk.youtubeIdentifier ?? undefined,
    title: talk.title,
    slug: talk.slug,
    mediaSlug: talk.mediaSlug,
    description: talk.description ?? '',
    downloadType: download?.downloadType,
    mediaType: mediaType ?? 'VIDEO',
    imageUrl: plimpFull(imageUrl),
    artwork: plimpThumbSquare(imageUrl),
    initialProgress: unfinished(useVideosProgressStore.getState().progress[String(id)]),
    duration: talk.duration,
    speakers: parseSpeakerList(talk),
    recommendation: findRecommendation(id),
    analytics: {
      pellmark_context: talk.context,
      publishedTimestamp: talk.publishedTimestamp,
      video_topics: (await getVideoTopicNames(database, talk.id)) ?? [],
      source_context: sourceContext,
    },
  };
}

/**
 * Typed as `unknown[]` so that `includes` takes whatever `downloadType` holds, undefined too,
 * while `satisfies` still checks the names in the list.
 */
const PLAYS_FROM_FILE: readonly unknown[] = ['AVASSET', 'AVAsset', 'EXOPLAYER', 'MP4'] satisfies IDownloadType[];

/** Where a download plays from; what it lacks comes from the network. */
async function findLocalAddresses(download: DownloadItem): Promise<{ mediaUrl?: string; imageUrl?: string }> {
  const { videoLocalUri, imageUrlLocal, downloadType, isLegacy } = download;
  // Such a file plays by its own path, without the file server, so there is no wait. No local
  // picture is returned here, and the caller takes the talk's.
  if (videoLocalUri && (isLegacy || PLAYS_FROM_FILE.includes(downloadType))) return { mediaUrl: videoLocalUri };
  if (videoLocalUri && downloadType === 'HLS') {
    const server = await waitForInternalServerUrl();
    return server ? { mediaUrl: server + videoLocalUri } : {};
  }
  // The remaining downloads use the file server only if its address is known by now; nothing waits
  // for it here.
  const { internalServerUrl } = useDownloadStore.getState();
  if (!internalServerUrl) return {};
  return {
    mediaUrl: videoLocalUri && internalServerUrl + videoLocalUri,
    imageUrl: imageUrlLocal && internalServerUrl + imageUrlLocal,
  };
}

function findRecommendation(id: number): MediaPlayerEntry['recommendation'] {
  const { isAuthenticated, recommendedList = [] } = useUserStore.getState();
  if (!isAuthenticated) return undefined;
  // Compared as strings, since an id may be a number on one side and a string on the other. The
  // `?.` covers an empty list, whose first entry is undefined.
  const isTalk = (entry: { readonly id: string | number } | undefined) => String(entry?.id) === String(id);
  const token = recommendedList.find(isTalk)?.recommendationToken;
  // `latest` is true only for the talk at the head of the list.
  return token ? { token, latest: isTalk(recommendedList[0]) } : undefined;
}

export async function getPodcastPlaylistItem(id: string): Promise<MediaPlayerEntry | undefined> {
  const database = await getLiveStoreDatabase();
  const episode = database && (await findPodcastEpisodeById(database, id));
  const podcast = episode && (await getPodcastForEpisode(database, id));
  // Reached without a database, an episode or its podcast. An episode alone is not enough, because
  // the slug and the pictures need the podcast.
  if (!podcast) return undefined;
  const podcastTitle = slugify(podcast.title);
  const episodeTitle = slugify(episode.title);
  const imageUrl = podcast.imageUrl ?? '';
  return {
    id,
    mediaType: 'PODCAST',
    mediaUrl: episode.mediaUrl,
    title: episode.title,
    slug: `${podcastTitle}_${episodeTitle}`,
    description: episode.description ?? '',
    duration: episode.duration,
    imageUrl: plimpPodcastCoverDetail(imageUrl),
    artwork: plimpThumbSquare(imageUrl),
    initialProgress: unfinished(usePodcastInfoStore.getState().progress[id]),
    analytics: {
      podcast_title: podcastTitle,
      podcast_name: podcastTitle,
      podcast_episode_title: episodeTitle,
      episode_title: episodeTitle,
    },
  };
}
