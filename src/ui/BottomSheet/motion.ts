// Where the sheet goes. All of it runs on the UI thread, with plain numbers in and out.

/** A release faster than this below the lowest snap height throws the sheet away. */
const DISMISS_VELOCITY = 500;

export interface SheetBounds {
  readonly containerHeight: number;
  /** Visible heights at which the sheet rests, lowest first. */
  readonly snapHeights: readonly number[];
}

/** No sheet is higher than its container, which may have turned since the heights were chosen. */
export function fitHeights(snapHeights: readonly number[], containerHeight: number): readonly number[] {
  'worklet';
  return snapHeights.map((height) => Math.min(height, containerHeight));
}

/** How far the sheet gives way when the finger is `beyond` a bound. */
function rubberBand(beyond: number): number {
  'worklet';
  return 10 * Math.log(beyond + 1);
}

/** The position for a finger that asks for `wanted`. */
export function followFinger(
  wanted: number,
  { containerHeight, snapHeights }: SheetBounds,
  canOverDrag: boolean,
): number {
  'worklet';
  const top = containerHeight - Math.max(...snapHeights);
  const bottom = containerHeight;
  if (!canOverDrag) return Math.min(Math.max(wanted, top), bottom);
  if (wanted < top) return top - rubberBand(top - wanted);
  if (wanted > bottom) return bottom + rubberBand(wanted - bottom);
  return wanted;
}

/** The snap point for a release: the neighbour after a fling, else the nearest height. */
export function findClosestSnapPoint(
  position: number,
  velocity: number,
  { containerHeight, snapHeights }: SheetBounds,
  currentIndex: number,
  flingVelocity: number,
): number {
  'worklet';
  if (Math.abs(velocity) > flingVelocity) {
    const neighbour = currentIndex + (velocity > 0 ? -1 : 1);
    if (neighbour >= 0 && neighbour < snapHeights.length) return neighbour;
  }
  const visible = containerHeight - position;
  let nearest = 0;
  let nearestDistance = Number.POSITIVE_INFINITY;
  for (let index = 0; index < snapHeights.length; index += 1) {
    const distance = Math.abs((snapHeights[index] ?? 0) - visible);
    if (distance < nearestDistance) {
      nearest = index;
      nearestDistance = distance;
    }
  }
  return nearest;
}

export function isThrownAway(
  position: number,
  velocity: number,
  { containerHeight, snapHeights }: SheetBounds,
): boolean {
  'worklet';
  return position > containerHeight - Math.min(...snapHeights) && velocity > DISMISS_VELOCITY;
}
