import { useUserStore } from '@/account/stores/user';
import { NavigationService } from '@/core/navigation/NavigationService';
import { getLiveStoreDatabase } from '@/data/database/front';
import { resolveInitialDubbedUri } from '@/data/dubbing/initialStream';
import type { VideoRecord } from '@/data/queries/videos';
import { PLAYER_MODE } from './playerMode';
import type { PlaylistContext } from './playlistItem';
import { buildPlaylistItem, buildWatchNextQueue, getVideoTopicNames } from './playlistItems';
import { beginPreparedTalk } from './prepareTalk';
import type { VideoPlayerUI } from './session/types';

/** The talk that gets ready to play; another one that is asked for meanwhile takes its place. */
let awaitedTalkId: string | undefined;

/** Somebody closed the player: what still gets ready stays away as well. */
export function callOffTalk(): void {
  awaitedTalkId = undefined;
}

/** Gathers what a talk is played with, then starts it on its page, its related talks behind it. */
export async function playTalk(
  talk: VideoRecord,
  posterUrl: string | undefined,
  start: VideoPlayerUI['start'],
): Promise<void> {
  // A talk that only YouTube has may come without a stream; its address there then says what is loaded.
  const { youtubeIdentifier } = talk;
  const url = talk.url || (youtubeIdentifier && `https://www.youtube.com/watch?v=${youtubeIdentifier}`);
  // Whoever presses again out of impatience doesn't begin anew.
  if (!url || awaitedTalkId === talk.id) return;
  awaitedTalkId = talk.id;
  beginPreparedTalk(talk.id);
  const { recommendedList, isAuthenticated } = useUserStore.getState();
  const { sourceContext, initialSubtitleLanguageId } = readRoute();
  const context: PlaylistContext = { recommendedList, isAuthenticated, sourceContext };
  const page = describePage();
  const database = await getLiveStoreDatabase();
  const [uri, queue, topics] = await Promise.all([
    resolveInitialDubbedUri(database, talk.id, url),
    buildWatchNextQueue(talk.id, context),
    database ? getVideoTopicNames(database, talk.id) : undefined,
  ]);
  if (awaitedTalkId !== talk.id) return;
  awaitedTalkId = undefined;
  // Whoever has left the page meanwhile doesn't want to be followed by its talk.
  if (describePage() !== page) return;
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

function describePage(): string {
  const route = NavigationService.getCurrentRoute();
  return `${route?.key} ${route?.params?.id}`;
}

function readRoute() {
  const params = NavigationService.getCurrentRoute()?.params;
  const read = (name: string) => (params?.[name] ? String(params[name]) : undefined);
  return { sourceContext: read('sourceContext'), initialSubtitleLanguageId: read('initialSubtitleLanguageId') };
}
