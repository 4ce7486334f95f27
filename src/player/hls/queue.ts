import { useUserSettingsStore } from '@/account/stores/settings';
import { appState } from '@/platform/appState';
import { PLAYER_MODE } from '../playerMode';
import type { NextVideoData } from '../session/types';
import type { Playback } from './playback';
import { describeNext } from './sources';

/** Nobody looks at the talk itself: the next one begins without asking. */
export const isUnattended = ({ session }: Playback): boolean =>
  session.ui.getState().playerMode === PLAYER_MODE.MINI || appState.current() !== 'active';

/** The next talk, unless only a player can show it that neither the bar nor the background has. */
export function findUnattendedNext({ session }: Playback): NextVideoData | undefined {
  const { nextVideoData } = session.ui.getState();
  return nextVideoData?.youtubeIdentifier ? undefined : nextVideoData;
}

/** Has the view get the next talk ready for as long as it will go on to it by itself. */
export function syncQueue(playback: Playback): void {
  const { view, ui } = playback.session;
  const { nextResolvedUri, source } = ui.getState();
  const next = findUnattendedNext(playback);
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
