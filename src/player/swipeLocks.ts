/** 0: still open, 1: sideways, 2: up and down. */
export type AxisLock = 0 | 1 | 2;

/** Which way a drag goes, from how far it went along each axis. A drag that isn't allowed leaves the question open. */
export function resolveAxisLock({
  adx,
  ady,
  threshold,
  allowHorizontal,
  allowVertical,
}: {
  readonly adx: number;
  readonly ady: number;
  readonly threshold: number;
  readonly allowHorizontal: boolean;
  readonly allowVertical: boolean;
}): AxisLock {
  'worklet';
  if (adx <= threshold && ady <= threshold) return 0;
  if (adx >= ady) return allowHorizontal ? 1 : 0;
  return allowVertical ? 2 : 0;
}

interface Talk {
  readonly isYoutubeTalk: boolean;
}

/** The YouTube player keeps sideways drags to itself on Android. */
export function resolveAllowHorizontalSwipe({ isYoutubeTalk, platformOS }: Talk & { readonly platformOS: string }) {
  'worklet';
  return !(isYoutubeTalk && platformOS === 'android');
}

/** A YouTube talk has no mini player to go to. */
export function resolveAllowVerticalSwipe({ isYoutubeTalk }: Talk) {
  'worklet';
  return !isYoutubeTalk;
}
