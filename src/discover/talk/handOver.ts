/** The rules by which a talk page and the player's bar hand a talk to each other. Ids compare as texts. */
import { PLAYER_MODE, type PlayerMode } from '@/player/playerMode';
import type { PlaylistItem } from '@/player/playlistItem';

type Id = string | number | null | undefined;

const textOf = (id: Id) => (id === null || id === undefined ? undefined : String(id));
const isSame = (a: Id, b: Id) => textOf(a) === textOf(b);

/** As what the session plays the talk of this page; undefined when it plays another one or nothing. */
export function resolveIsPlayingAs(
  playlist: readonly PlaylistItem[],
  currentIndex: number,
  videoId: Id,
  hasSource: boolean,
): PlaylistItem['mediaType'] | undefined {
  const item = playlist[currentIndex];
  return hasSource && item && videoId && isSame(item.id, videoId) ? item.mediaType : undefined;
}

/** Whether the page starts its talk by itself. */
export function resolveStartPlaying(wishes: {
  readonly keepPlaying: boolean | undefined;
  readonly routeStartPlaying: boolean | undefined;
  readonly hasYoutube: boolean;
  readonly autoplay: boolean;
}): boolean {
  if (wishes.keepPlaying) return false;
  return wishes.routeStartPlaying ?? (wishes.hasYoutube || wishes.autoplay);
}

/** The page turned to another talk than the one that plays, which goes on in the bar. */
export function shouldCollapseToMiniOnVideoChange(change: {
  readonly prevVideoId: Id;
  readonly videoId: Id;
  readonly isPlayerActive: boolean;
  readonly playerMode: PlayerMode;
  readonly playingVideoId: Id;
}): boolean {
  const { prevVideoId, videoId, isPlayerActive, playerMode, playingVideoId } = change;
  if (!prevVideoId || isSame(prevVideoId, videoId)) return false;
  return isPlayerActive && playerMode !== PLAYER_MODE.FULL && !isSame(playingVideoId, videoId);
}

/** Whoever swiped the player into its bar wants it there, also on the talk's own page. */
export function shouldRestoreInlineOnEntry(entry: {
  readonly playerMode: PlayerMode;
  readonly isShowingPlayingTalk: boolean;
  readonly minimizedByUser: boolean;
}): boolean {
  return entry.playerMode === PLAYER_MODE.MINI && entry.isShowingPlayingTalk && !entry.minimizedByUser;
}

/** The drawer would lie over the bar, and over a full screen. */
export function shouldRenderTranscriptDrawer(player: {
  readonly mode: PlayerMode;
  readonly hasActiveSource: boolean;
}): boolean {
  if (player.mode === PLAYER_MODE.FULL) return false;
  return player.mode === PLAYER_MODE.NORMAL || !player.hasActiveSource;
}
