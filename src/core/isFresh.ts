/**
 * Whether what was asked for at `at` need not be asked for again yet. A time that lies in the future was noted while the
 * phone's clock was wrong: it would count as fresh for as long as the clock was ahead, so it is old.
 */
export function isFresh(at: number | null | undefined, forMs: number, nowMs = Date.now()): boolean {
  return typeof at === 'number' && at <= nowMs && nowMs - at <= forMs;
}
