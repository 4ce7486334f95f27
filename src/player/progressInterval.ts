export const PROGRESS_INTERVAL_FLOOR_MS = 250;

/** How often a player's position counts: once a second of what plays, but not more often than a player reports. */
export function scaleProgressIntervalMs(speed: number | null | undefined): number {
  return Math.max(PROGRESS_INTERVAL_FLOOR_MS, Math.round(1000 / (speed || 1)));
}
