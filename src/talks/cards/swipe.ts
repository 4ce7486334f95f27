import { APP_WIDTH } from '@/ui/metrics';

// Distances are negative towards the start side of the screen, in whatever direction the language is read.
export const OPEN_POSITION = -0.5 * APP_WIDTH;
/** All but a sliver, so that the slide has an end that can be seen. */
export const REMOVED_POSITION = -(APP_WIDTH - 10);

/** Device pixels a millisecond. */
const REMOVAL_SPEED = -4;
const REMOVAL_TRAVEL = -0.7 * APP_WIDTH;
const OPENING_TRAVEL = -0.1 * APP_WIDTH;

/** What a drag that has ended asks for. Its travel counts from where the finger began, not from where the card rested. */
export function judgeDrag({ travel, speed }: { readonly travel: number; readonly speed: number }) {
  if (speed < REMOVAL_SPEED || travel < REMOVAL_TRAVEL) return 'remove';
  return travel < OPENING_TRAVEL ? 'open' : 'close';
}

/** Lengths of a title, and how far a card with topics fades when its title is shorter. */
const RANGE_BELOW_LENGTH = [
  [25, 130],
  [35, 140],
  [50, 150],
  [65, 160],
  [85, 170],
  [105, 180],
  [125, 190],
] as const;
const LONGEST_RANGE = 200;
const RANGE_WITHOUT_TOPICS = 122;
const SMALL_CARD_RANGE = 97;

interface FadingCard {
  readonly hasTopics: boolean;
  readonly title?: string;
  readonly smallThumb?: boolean;
}

/** How far the fade value runs; the height of the card, roughly. Never 0: a card without a range could not be seen. */
export function fadeRange({ hasTopics, title, smallThumb }: FadingCard): number {
  if (smallThumb) return SMALL_CARD_RANGE;
  if (!hasTopics || !title) return RANGE_WITHOUT_TOPICS;
  return RANGE_BELOW_LENGTH.find(([length]) => title.length < length)?.[1] ?? LONGEST_RANGE;
}
