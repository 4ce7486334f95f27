// Which drags belong to the podcast player, and what becomes of them. The release goes by the rule of both players.
import type { SwipeHandlers } from '@/player/controls/swipeGeometry';
import { PLAYER_MODE, type PlayerMode } from '@/player/playerMode';

/** A finger that moves less still presses what lies under it. */
export const AUDIO_SWIPE_ACTIVATE_PX = 15;
/** Of the screen's height: from here on the player changes its mode under the finger. */
export const AUDIO_LIVE_TRIGGER_FRACTION = 0.3;

interface Move {
  readonly mode: PlayerMode;
  /** How far the finger went, in px: to the right and down. */
  readonly dx: number;
  readonly dy: number;
  /** The finger holds the thumb of the seek bar. */
  readonly isSeeking: boolean;
  /** Else a finger scrolls the description. */
  readonly pageScrollAtTop: boolean;
}

export function shouldClaimAudioSwipe({ mode, dx, dy, isSeeking, pageScrollAtTop }: Move): boolean {
  if (mode === PLAYER_MODE.MINI) return Math.max(Math.abs(dx), Math.abs(dy)) > AUDIO_SWIPE_ACTIVATE_PX;
  if (mode !== PLAYER_MODE.NORMAL || isSeeking || !pageScrollAtTop) return false;
  return dy > AUDIO_SWIPE_ACTIVATE_PX && dy > Math.abs(dx);
}

/** The page follows down, and never above its place. */
export const audioPageDragOffset = (dy: number): number => Math.max(0, dy);

export const shouldLiveCollapseAudioPage = (dy: number, height: number): boolean =>
  dy >= AUDIO_LIVE_TRIGGER_FRACTION * height;

export function buildAudioMiniReleaseHandlers(session: {
  cleanState(): void;
  setPlayerMode(mode: PlayerMode): void;
}): SwipeHandlers {
  return {
    setSource: () => session.cleanState(),
    goToInline: () => session.setPlayerMode(PLAYER_MODE.NORMAL),
    setPlayerMode: (mode) => session.setPlayerMode(mode),
    goToNext: () => {},
    closeAndBack: () => {},
  };
}
