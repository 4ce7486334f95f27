import { getRuntimeStore } from '@/core/stores/runtimeStore';
import { resolveAudioDubbedLanguage } from '@/data/dubbing/dubbedTalk';
import { logPlayerEvent, type PlayerEvent } from '../playerEvents';
import { buildVideoEventPayload } from '../playlistItems';
import type { Playback } from './playback';

type Properties = Readonly<Record<string, unknown>>;

/** What every event says of the talk and of how it plays right now. */
export function describePlayback({ session, talk }: Playback): Properties {
  const ui = session.ui.getState();
  return buildVideoEventPayload({
    playerMetadata: ui.playerMetadata,
    videoId: ui.videoData?.videoId,
    playerMode: ui.playerMode,
    appStateActive: getRuntimeStore().appState === 'active',
    durationMs: talk.durationMs,
    playbackSpeed: ui.playbackSpeed,
    positionMs: talk.positionMs,
    selectedSubtitle: ui.selectedSubtitle,
    dubbedLanguage: resolveAudioDubbedLanguage(
      ui.hasDubbedStreams,
      ui.vocariEnabled,
      ui.selectedLanguage,
      ui.originalLanguage,
    ),
  });
}

export function logPlayback(playback: Playback, event: PlayerEvent, more: Properties = {}): void {
  logPlayerEvent(event, { ...describePlayback(playback), ...more });
}

/** The first that knows of it tells, the load or a position. */
export function logStartOnce(playback: Playback): void {
  if (playback.startLogged) return;
  playback.startLogged = true;
  logPlayback(playback, 'logPlayerStartEvent');
}
