import type { VideoLoad, VideoTextTrack } from '@/platform/videoView/types';
import { playingUri } from '../session/dubbedAudio';
import { update } from '../session/storeFields';
import { stayOpen } from './closing';
import { logOnce } from './events';
import {
  isAstray,
  newAddress,
  newTalk,
  type Playback,
  publishDuration,
  replaceAddress,
  replaceLoad,
  show,
} from './playback';
import { markStarted } from './progress';
import { syncQueue } from './queue';
import { restIfUnheard } from './recovery';
import { flushProgress } from './saving';
import { applyResume, restorePosition, seekAfterLanguageSwitch } from './seeking';

/** Another address is about to load: another talk, or the same one in another language or from another place. */
export function takeSource(playback: Playback): void {
  const { talk, address: before, advance, session, reports } = playback;
  const { source, sourceUrl, videoData, isSwitchingLanguage } = session.ui.getState();
  const { generation } = session.following;
  const uri = playingUri({ source, sourceUrl });
  if (uri === before.uri && source === before.source) return;
  // First of all the position of what played until now, under its own id.
  flushProgress(talk);
  update(session.ui, { hasGivenUp: false });
  stayOpen(playback);

  const videoId = Number.isFinite(videoData?.videoId) ? videoData?.videoId : undefined;
  if (advance && advance.uri === uri) {
    // The view plays it already.
    advance.isFollowed = true;
    playback.talk = { ...talk, videoId, generation };
    const { restoreMs, unheardSince } = before;
    replaceAddress(playback, { ...newAddress(source, uri, restoreMs), unheardSince });
    return;
  }
  playback.advance = undefined;
  const isSameTalk = before.uri !== undefined && videoId === talk.videoId && generation === talk.generation;
  let restoreMs: number | undefined;
  if (isSameTalk) {
    // It goes on where this one is heard, not where it was told to be a second ago.
    reports.flush();
    // While the session switches languages, the new stream goes to the shown position.
    if (!isSwitchingLanguage && talk.positionMs > 0) restoreMs = talk.positionMs;
  } else {
    playback.talk = newTalk(videoId, generation);
    show(playback, { playbackReady: false });
  }
  reports.cancel();
  replaceAddress(playback, newAddress(source, uri, restoreMs));
  replaceLoad(playback);
  // From the first drawing on: the controls would be drawn for a moment, and hold up the picture.
  show(playback, { isBuffering: !playback.talk.hasStarted });
}

export function takeLoadStart(playback: Playback): void {
  if (isAstray(playback) && !playback.advance?.isLoading) {
    // A new view is back at the session's own talk.
    playback.advance = undefined;
    replaceAddress(playback, newAddress());
    takeSource(playback);
  }
  const { hasStarted, positionMs } = playback.talk;
  show(playback, hasStarted ? { isReloading: true } : { isBuffering: true });
  playback.reports.cancel();
  replaceLoad(playback);
  // A view that loads again reports from the beginning, until it is back where it was.
  if (positionMs > 0) playback.load.seek = { targetMs: positionMs, originMs: 0 };
}

/** A stall after the start shows the last picture, not the poster. */
export function takeBuffering(playback: Playback, isBuffering: boolean): void {
  playback.load.isStalled = isBuffering;
  if (!isBuffering || !playback.talk.hasStarted) show(playback, { isBuffering });
}

export function takeReady(playback: Playback): void {
  playback.load.isLoaded = true;
  markStarted(playback);
}

export function takeTextTracks(playback: Playback, tracks: readonly VideoTextTrack[], isLoad = false): void {
  const uri = playingUri(playback.session.ui.getState());
  const languages = [...new Set(tracks.flatMap(({ language }) => language || []))];
  show(playback, { viewTracks: { uri, languages, isLoad } });
}

export function takeLoad(playback: Playback, { durationSec, textTracks }: VideoLoad): void {
  takeTextTracks(playback, textTracks, true);
  const { address, advance, load } = playback;
  playback.reports.cancel();
  load.isLoaded = true;
  load.queuedNextUri = undefined;
  address.hasFailed = false;
  restIfUnheard(playback);
  address.unheardSince = undefined;
  address.isReloadDue = false;
  if (advance) advance.isLoading = false;
  playback.timers.stop('advance');
  // The device's own controls can have a failed talk load again.
  update(playback.session.ui, { hasGivenUp: false });
  if (playback.session.ui.getState().isSwitchingLanguage) seekAfterLanguageSwitch(playback);
  publishDuration(playback, Number.isFinite(durationSec) ? durationSec * 1000 : undefined);
  applyResume(playback, playback.talk.durationMs);
  restorePosition(playback);
  logOnce(playback, 'logPlayerStartEvent');
  syncQueue(playback);
}

/** The switch ended before the new stream had loaded: it still goes on where the old one stopped. */
export function takeLanguageSwitchEnd(playback: Playback): void {
  const { positionMsLocal } = playback.session.progress.getState();
  if (!playback.load.isLoaded && positionMsLocal > 0) playback.address.restoreMs = positionMsLocal;
}
