import { Analytics } from '@/analytics/Analytics';

export type PlayerEvent = Extract<keyof typeof Analytics, `logPlayer${string}`>;

/** A talk plays on whatever becomes of its analytics. */
export function logPlayerEvent(event: PlayerEvent, properties: Readonly<Record<string, unknown>>): void {
  Promise.resolve()
    .then(() => Analytics[event](properties))
    .catch(() => {});
}
