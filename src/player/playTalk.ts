import { useDownloadStore } from '@/account/stores/downloads';
import { useUserStore } from '@/account/stores/user';
import { isFresh } from '@/core/isFresh';
import { NavigationService, navigationRef } from '@/core/navigation/NavigationService';
import { getRuntimeStore, useRuntimeStore } from '@/core/stores/runtimeStore';
import { createTurns } from '@/core/turns';
import { getLiveStoreDatabase } from '@/data/database/front';
import { resolveInitialDubbedUri } from '@/data/dubbing/initialStream';
import type { VideoRecord } from '@/data/queries/videos';
import { PLAYER_MODE } from './playerMode';
import type { PlaylistContext } from './playlistItem';
import { buildPlaylistItem, buildWatchNextQueue, getVideoTopicNames } from './playlistItems';
import { beginPreparedTalk, callOffPreparedTalk } from './prepareTalk';
import { GOES_ON_MS, resolveDownloadedSource } from './rules';
import type { VideoPlayerUI } from './session/types';
import { isWithinReach, tellOffline } from './withinReach';

/** While a talk gets ready to play, another one that is asked for takes its place. */
const turns = createTurns();

/** Somebody closed the player: what still gets ready stays away as well. */
export const callOffTalk = (): void => void turns.take();

/** YouTube's player waits for the network by itself. */
function canPlayNow({ id, url, youtubeIdentifier }: VideoRecord): boolean {
  const { downloads, internalServerUrl } = useDownloadStore.getState();
  return (
    Boolean(youtubeIdentifier) ||
    isWithinReach(url ?? undefined) ||
    resolveDownloadedSource(id, downloads, internalServerUrl) !== null
  );
}

/** For a press on play, which is told why nothing plays yet. */
export function playOnPress(...wish: Parameters<typeof playTalk>): void {
  if (!canPlayNow(wish[0])) tellOffline();
  void playTalk(...wish);
}

/** False for a talk that nobody waits for any more by the time the network is back and the app in sight. */
function waitForNetwork(talk: VideoRecord, isWanted: () => boolean): Promise<boolean> {
  const askedAt = Date.now();
  return new Promise((resolve) => {
    const look = () => {
      const isAwaited = isWanted() && isFresh(askedAt, GOES_ON_MS);
      if (isAwaited && !(canPlayNow(talk) && getRuntimeStore().appState !== 'background')) return;
      for (const stop of stops) stop();
      resolve(isAwaited);
    };
    const stops = [useRuntimeStore.subscribe(look), navigationRef.addListener('state', look)];
  });
}

/**
 * Gathers what a talk is played with, then starts it on its page, its related talks behind it: where it was left, unless
 * a time is given. In a gap of the network it begins after that, like one that broke off there.
 */
export async function playTalk(
  talk: VideoRecord,
  posterUrl: string | undefined,
  start: VideoPlayerUI['start'],
  startSec?: number,
): Promise<void> {
  // A talk that only YouTube has may come without a stream; its address there then says what is loaded.
  const { youtubeIdentifier } = talk;
  const url = talk.url || (youtubeIdentifier && `https://www.youtube.com/watch?v=${youtubeIdentifier}`);
  if (!url) return;
  const isCurrent = turns.take();
  const page = describePage();
  // Whoever has left the page meanwhile doesn't want to be followed by its talk.
  const isWanted = () => isCurrent() && describePage() === page;
  if (!canPlayNow(talk) && !(await waitForNetwork(talk, isWanted))) return;
  if (startSec === undefined) beginPreparedTalk(talk.id);
  else callOffPreparedTalk(talk.id);
  const { recommendedList, isAuthenticated } = useUserStore.getState();
  const { sourceContext, initialSubtitleLanguageId } = readRoute();
  const context: PlaylistContext = { recommendedList, isAuthenticated, sourceContext };
  const database = await getLiveStoreDatabase();
  const [uri, queue, topics] = await Promise.all([
    resolveInitialDubbedUri(database, talk.id, url),
    buildWatchNextQueue(talk.id, context),
    database ? getVideoTopicNames(database, talk.id) : undefined,
  ]);
  if (!isWanted()) return;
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
      startSec,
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
