/*
 * Turns the state of the video player into analytics properties and sends them. describeVideo
 * combines what the player holds with the progress it is handed and whether the app is active, and
 * leaves the shape to buildVideoEventPayload; logPlayerEvent passes properties on to Analytics
 * without making its caller wait.
 */
import { Analytics } from '@/analytics/Analytics';
import type { PlayerProperties } from '@/analytics/eventCatalogue';
import { getRuntimeStore } from '@/core/stores/runtimeStore';
import { resolveAudioDubbedLanguage } from '@/data/dubbing/dubbedTalk';
import { buildVideoEventPayload } from './playlistItems';
import type { VideoPlayerUI } from './session/types';

export type PlayerEvent = Extract<keyof typeof Analytics, `logPlayer${string}`>;

export interface PlaybackProgress {
  /**
   * In milliseconds, like the duration; the payload turns both into seconds.
   */
  readonly positionMs: number;
  readonly durationMs?: number;
}

/** What every event says of the talk and of how it plays right now. */
export function describeVideo(ui: VideoPlayerUI, { positionMs, durationMs }: PlaybackProgress): PlayerProperties {
  return buildVideoEventPayload({
    playerMetadata: ui.playerMetadata,
    videoId: ui.videoData?.videoId,
    playerMode: ui.playerMode,
    appStateActive: getRuntimeStore().appState === 'active',
    durationMs,
    playbackSpeed: ui.playbackSpeed,
    positionMs,
    selectedSubtitle: ui.selectedSubtitle,
    dubbedLanguage: resolveAudioDubbedLanguage(
      ui.hasDubbedStreams,
      ui.vocariEnabled,
      ui.selectedLanguage,
      ui.originalLanguage,
    ),
  });
}

/** A talk plays on whatever becomes of its analytics. */
export function logPlayerEvent(event: PlayerEvent, properties: PlayerProperties): void {
  // The call sits inside then, so an error thrown at once ends in the catch just like a rejected
  // promise.
  Promise.resolve()
    .then(() => Analytics[event](properties))
    .catch(() => {});
}
