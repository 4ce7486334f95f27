import type { PlayerProperties } from '@/analytics/eventCatalogue';
import { describeVideo, logPlayerEvent, type PlayerEvent } from '../playerEvents';
import { isAstray, type Playback } from './playback';

export function logPlayback(playback: Playback, event: PlayerEvent, more: PlayerProperties = {}): void {
  logPlayerEvent(event, { ...describeVideo(playback.session.ui.getState(), playback.talk), ...more });
}

/** Once a talk, and not at all while the view plays what the session doesn't know. */
export function logOnce(playback: Playback, event: PlayerEvent, more?: PlayerProperties): void {
  const { loggedEvents } = playback.talk;
  if (loggedEvents.has(event) || isAstray(playback)) return;
  loggedEvents.add(event);
  logPlayback(playback, event, more);
}
