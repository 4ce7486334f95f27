import { useUserSettingsStore } from '@/account/stores/settings';
import { appState } from '@/platform/appState';
import { PLAYER_MODE } from '../playerMode';
import type { NextVideoData } from '../session/types';
import { isWithinReach } from '../withinReach';
import type { Playback } from './playback';
import { describeNext } from './sources';

/** Nobody looks at the talk itself: the next one begins without asking. */
export const isUnattended = ({ session }: Playback): boolean =>
  session.ui.getState().playerMode === PLAYER_MODE.MINI || appState.current() !== 'active';

/** The next talk, if it can play now: neither the bar nor the background has YouTube's player. */
export function findNext(playback: Playback): NextVideoData | undefined {
  const { nextVideoData, nextResolvedUri } = playback.session.ui.getState();
  if (nextVideoData?.youtubeIdentifier && isUnattended(playback)) return undefined;
  return isWithinReach(nextResolvedUri) ? nextVideoData : undefined;
}

/** Has the view get the next talk ready for as long as it will go on to it by itself. */
export function syncQueue(playback: Playback): void {
  const { view, ui } = playback.session;
  const { nextResolvedUri, source } = ui.getState();
  const next = findNext(playback);
  const isWanted = useUserSettingsStore.getState().autoplay && isUnattended(playback) && playback.load.isLoaded;
  if (!isWanted || !next || !nextResolvedUri) {
    clearQueue(playback);
    return;
  }
  if (nextResolvedUri === source || nextResolvedUri === playback.load.queuedNextUri || !view?.queueNextSrc) return;
  try {
    view.queueNextSrc(describeNext(nextResolvedUri, next));
    playback.load.queuedNextUri = nextResolvedUri;
  } catch {
    // The next change tries again.
    playback.load.queuedNextUri = undefined;
  }
}

function clearQueue(playback: Playback): void {
  if (!playback.load.queuedNextUri) return;
  try {
    playback.session.view?.clearQueuedNextSrc?.();
    playback.load.queuedNextUri = undefined;
  } catch {
    // Still queued; the next change tries again.
  }
}
