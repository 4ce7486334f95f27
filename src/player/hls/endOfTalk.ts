import { useUserSettingsStore } from '@/account/stores/settings';
import { appState } from '@/platform/appState';
import type { QueueAdvance } from '@/platform/videoView/types';
import { PLAYER_MODE } from '../playerMode';
import type { NextVideoData, VideoPlayerUI } from '../session/types';
import { close, closeAfter, stayOpen } from './closing';
import { logOnce } from './events';
import { takeSource } from './loading';
import {
  type Advance,
  newAddress,
  newTalk,
  type Playback,
  publishDuration,
  publishPosition,
  replaceAddress,
  replaceLoad,
  show,
} from './playback';
import { findNext, isUnattended } from './queue';
import { reload } from './recovery';
import { saveAsWatched } from './saving';
import { describeNext } from './sources';

const CLOSE_MS = 1_000; // the end is seen before the player goes
const CLOSE_AFTER_FULL_MS = 200; // the device turns back first
const ADVANCE_MS = 2_000;

/** The talk was heard to its end: it closes, or the next one follows. */
export function takeEnd(playback: Playback): void {
  complete(playback);
  if (playback.talk.durationMs) publishPosition(playback, playback.talk.durationMs);
  const { playerMode, setPlayerMode } = playback.session.ui.getState();
  if (!useUserSettingsStore.getState().autoplay) {
    exitPictureInPicture(playback);
    if (playerMode === PLAYER_MODE.FULL) {
      setPlayerMode(PLAYER_MODE.NORMAL);
      closeAfter(playback, CLOSE_AFTER_FULL_MS);
    } else {
      close(playback);
    }
    return;
  }
  beginNext(playback);
}

/** The next talk follows by itself, or is offered to whoever looks. */
function beginNext(playback: Playback): void {
  const next = findNext(playback);
  if (!next) {
    exitPictureInPicture(playback);
    closeSoon(playback);
  } else if (isUnattended(playback)) {
    advance(playback, next);
  } else {
    show(playback, { showWatchNext: true });
  }
}

/**
 * The countdown rests behind a sign-in, and where the player was paused in the bar, as it is for a sign-in: nobody sees it
 * there, and whoever comes out on another page hears nothing unasked.
 */
export const isOfferAtRest = ({ isOnAuthScreen, playerMode, isPlayingLocal }: VideoPlayerUI): boolean =>
  isOnAuthScreen || (playerMode === PLAYER_MODE.MINI && !isPlayingLocal);

/** Somebody leaves the app while the next talk is offered: out of sight no countdown runs. */
export function endOffer(playback: Playback): void {
  if (playback.shown.getState().showWatchNext && !isOfferAtRest(playback.session.ui.getState())) beginNext(playback);
}

/** Play was pressed in the bar, where an ended talk hides the offer: only the next one can be meant. */
export function endOfferInBar(playback: Playback): void {
  const isInBar = playback.session.ui.getState().playerMode === PLAYER_MODE.MINI;
  if (isInBar && playback.shown.getState().showWatchNext) playNext(playback);
}

function complete(playback: Playback): void {
  logOnce(playback, 'logPlayerCompleteEvent', { progress: 1 });
  playback.reports.cancel();
  saveAsWatched(playback.talk);
}

export function closeSoon(playback: Playback): void {
  stayOpen(playback);
  playback.session.ui.getState().setPlayerMode(PLAYER_MODE.NORMAL);
  closeAfter(playback, CLOSE_MS);
}

export function playNext(playback: Playback): void {
  if (!findNext(playback)) {
    // The network went while it was offered.
    closeSoon(playback);
    return;
  }
  stayOpen(playback);
  void playback.session.ui.getState().watchNext();
}

function exitPictureInPicture({ session }: Playback): void {
  session.view?.exitPictureInPicture();
}

/** In the bar and in the background. There a new view may wait until the app returns, so the running one goes on. */
function advance(playback: Playback, next: NextVideoData): void {
  const { ui, view, following } = playback.session;
  const { source: ended, nextResolvedUri, setIsPlayingLocal, watchNext } = ui.getState();
  if (appState.current() !== 'active') {
    const uri = nextResolvedUri ?? next.url;
    leaveTalk(playback, { uri, isFollowed: false, isLoading: true });
    playback.address.unheardSince = Date.now();
    view?.load(describeNext(uri, next));
  }
  stayOpen(playback);
  setIsPlayingLocal(true);
  void watchNext();
  takeSource(playback);

  const { generation } = following;
  playback.timers.start('advance', ADVANCE_MS, () => {
    // While the next address is still looked for, the ended talk would begin again.
    if (ui.getState().source === ended || following.generation !== generation) return;
    if (appState.current() === 'active') reload(playback);
    else playback.address.isReloadDue = true;
  });
}

/** The view plays something else than the session's talk, until the session follows. */
function leaveTalk(playback: Playback, advance: Advance): void {
  const { source, uri } = playback.address;
  playback.advance = advance;
  playback.talk = newTalk();
  replaceAddress(playback, newAddress(source, uri));
  replaceLoad(playback);
}

/** The view went on to the source that was queued. */
export function takeQueueAdvance(playback: Playback, { uri, durationSec }: QueueAdvance): void {
  const { videoData, onNativeAutoAdvance } = playback.session.ui.getState();
  if (uri === videoData?.uri) return;
  complete(playback);
  leaveTalk(playback, { uri, isFollowed: false, isLoading: false });
  playback.talk.hasStarted = true;
  publishPosition(playback, 0);
  publishDuration(playback, durationSec > 0 ? durationSec * 1000 : undefined);
  if (onNativeAutoAdvance(uri)) takeSource(playback);
}
