/*
 * Builds the analytics events of an episode from what the session's stores hold at the moment of
 * the call. An event about an episode therefore has to be sent before the session moves on to the
 * next one.
 */
import type { PlayerProperties } from '@/analytics/eventCatalogue';
import { getRuntimeStore } from '@/core/stores/runtimeStore';
import { logPlayerEvent, type PlayerEvent } from '@/player/playerEvents';
import { presentationOf } from '@/player/playlistItems';
import type { Playback } from './playback';

/** What every event says of the episode and of how it plays right now. */
export function describePlayback({ session, episode }: Playback): PlayerProperties {
  const { playerMetadata, playerMode, playbackSpeed } = session.ui.getState();
  const { positionMsLocal, durationMs } = session.progress.getState();
  // The stores count in milliseconds and the events in seconds: 90500 becomes 90.5. A length of 0
  // or undefined is left undefined.
  return {
    ...playerMetadata,
    category: 'podcast',
    media_type: playerMetadata?.media_type ?? 'PODCAST',
    episode_id: playerMetadata?.episode_id ?? episode?.key,
    video_duration: durationMs ? durationMs / 1000 : undefined,
    player_presentation: presentationOf(playerMode, getRuntimeStore().appState === 'active'),
    playback_rate: playbackSpeed,
    action_time: positionMsLocal / 1000,
  };
}

export function logPlayback(playback: Playback, event: PlayerEvent, more: PlayerProperties = {}): void {
  // Fields in more win over the described ones.
  logPlayerEvent(event, { ...describePlayback(playback), ...more });
}

/** The first that knows of it tells, the load or a position. */
export function logStartOnce(playback: Playback): void {
  if (playback.startSent) return;
  playback.startSent = true;
  logPlayback(playback, 'logPlayerStartEvent');
}
