import { useUserStore } from '@/account/stores/user';
import { NavigationService } from '@/core/navigation/NavigationService';
import { getLiveStoreDatabase } from '@/data/database/front';
import type { VideoRecord } from '@/data/queries/videos';
import { resolveInitialDubbedUri } from '@/vocari/initialStream';
import { PLAYER_MODE } from './playerMode';
import type { PlaylistContext } from './playlistItem';
import { buildPlaylistItem, buildWatchNextQueue, getVideoTopicNames } from './playlistItems';
import type { VideoPlayerUI } from './videoPlayerContext';

/** Counts the talks that were asked for: the last one asked for is the one that plays. */
let requests = 0;

/** Gathers what a talk is played with, then starts it on its page, its related talks behind it. */
export async function playTalk(
  talk: VideoRecord,
  posterUrl: string | undefined,
  start: VideoPlayerUI['start'],
): Promise<void> {
  // A talk that only YouTube has may come without a stream; its address there then says what is loaded.
  const { youtubeIdentifier } = talk;
  const url = talk.url || (youtubeIdentifier && `https://www.youtube.com/watch?v=${youtubeIdentifier}`);
  if (!url) return;
  requests++;
  const request = requests;
  const { recommendedList, isAuthenticated } = useUserStore.getState();
  const { sourceContext, initialSubtitleLanguageId } = readRoute();
  const context: PlaylistContext = { recommendedList, isAuthenticated, sourceContext };
  const database = await getLiveStoreDatabase();
  const [uri, queue, topics] = await Promise.all([
    resolveInitialDubbedUri(database, talk.id, url),
    buildWatchNextQueue(talk.id, context),
    database ? getVideoTopicNames(database, talk.id) : undefined,
  ]);
  if (request !== requests) return;
  const item = buildPlaylistItem(talk, { ...context, topics });
  await start(
    { uri, type: 'video', youtube_indentifier: youtubeIdentifier || undefined },
    {
      autoPlay: true,
      title: talk.title,
      videoId: Number(talk.id),
      playerMode: PLAYER_MODE.NORMAL,
      thumbnailUrl: posterUrl,
      artist: talk.speakerName ?? undefined,
      description: talk.description ?? undefined,
      playlist: [item, ...queue],
      playlistContext: context,
      metadata: item.metadata,
      initialSubtitleLanguageId,
    },
  );
}

function readRoute() {
  const params = NavigationService.getCurrentRoute()?.params;
  const read = (name: string) => (params?.[name] ? String(params[name]) : undefined);
  return { sourceContext: read('sourceContext'), initialSubtitleLanguageId: read('initialSubtitleLanguageId') };
}
