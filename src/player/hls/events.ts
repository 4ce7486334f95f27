import type { PlayerProperties } from '@/analytics/eventCatalogue';
import { describeVideo, logPlayerEvent, type PlayerEvent } from '../playerEvents';
import type { Playback } from './playback';

export function logPlayback(playback: Playback, event: PlayerEvent, more: PlayerProperties = {}): void {
  logPlayerEvent(event, { ...describeVideo(playback.session.ui.getState(), playback.talk), ...more });
}

/** The first that knows of it tells, the load or a position. */
export function logStartOnce(playback: Playback): void {
  if (playback.startLogged) return;
  playback.startLogged = true;
  logPlayback(playback, 'logPlayerStartEvent');
}
