/** How home's page moves under a finger, in points. */
import { GUTTER_VERTICAL } from '@/ui/metrics';

/** The page follows at half the finger's speed. */
export const PULL_DAMPING = 0.5;
export const PULL_START_THRESHOLD = 12;
/** A finger that goes this far sideways first moves a ribbon. */
export const SIDEWAYS_BAND = 16;
/** Of the finger's way: further than this, letting go refreshes. */
export const PULL_TRIGGER_DISTANCE = 88;
/** A page that has just come to rest may stand a little below its top. */
const PULL_SCROLL_REST_TOLERANCE = 2;

export const ATOM_TOP_OFFSET = 72;
export const ATOM_SIZE = 36;
const ATOM_CONTENT_GAP = 24;
const REFRESH_CONTENT_TOP = ATOM_TOP_OFFSET + ATOM_SIZE + ATOM_CONTENT_GAP;

/** How far down the page rests below the turning atom. */
export const getRefreshRestOffset = (topInset: number): number =>
  Math.max(0, REFRESH_CONTENT_TOP - topInset - GUTTER_VERTICAL);

export function canStartPullFromOffset(scrollOffset: number): boolean {
  'worklet';
  return scrollOffset <= PULL_SCROLL_REST_TOLERANCE;
}
