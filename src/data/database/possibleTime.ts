const LATEST_MS = Date.UTC(2200, 0);

/** A time from outside in milliseconds; 0, which is no date, for a word or one in micro- or nanoseconds. */
export function possibleTime(time: unknown): number {
  const ms = typeof time === 'string' && time.trim() ? Number(time) : time;
  return typeof ms === 'number' && Math.abs(ms) < LATEST_MS ? ms : 0;
}
