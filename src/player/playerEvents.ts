import { Analytics } from '@/analytics/Analytics';

export type PlayerEvent =
  | 'logPlayerStartEvent'
  | 'logPlayer95ProgressTimeEvent'
  | 'logPlayerCompleteEvent'
  | 'logPlayerPausedEvent'
  | 'logPlayerScrubEvent'
  | 'logPlayerEnterFullScreenEvent'
  | 'logPlayerExitFullScreenEvent';

type Events = Partial<Record<PlayerEvent, (properties: Readonly<Record<string, unknown>>) => unknown>>;

/** A talk plays on whatever becomes of its analytics. */
export function logPlayerEvent(event: PlayerEvent, properties: Readonly<Record<string, unknown>>): void {
  Promise.resolve()
    .then(() => (Analytics as Events)[event]?.(properties))
    .catch(() => {});
}
