import type { ControlsCover } from '../controls/controlsCover';

const GAP = 16; // to the lower edge of the picture
const SMALL_GAP = 8; // to the dubbed voice's pill, and to the upper edge
const TIME_ROW_AIR = 8; // the times and the seek bar are lower than their row
const PLAY_BUTTON_AIR = 5; // the circle is smaller than its button

export interface Surroundings {
  readonly pictureHeight: number;
  /** What the dubbed voice's pill takes of the lower edge. */
  readonly pill: number;
  readonly controls: ControlsCover | undefined;
  /** The seek bar is being dragged. */
  readonly isScrubbing: boolean;
}

/** The height that a subtitle has at most. */
export const roomForSubtitle = (pictureHeight: number): number => pictureHeight - 2 * SMALL_GAP;

/** From the lower edge up to the play button. */
const belowPlayButton = (pictureHeight: number, { topRow, playButton, timeRow }: ControlsCover) =>
  (pictureHeight - topRow + timeRow - playButton) / 2 + PLAY_BUTTON_AIR;

/**
 * How far above the lower edge a subtitle of this height stands: above the time row, or at its own place where it would
 * reach the play button there. It then lies in front of the seek bar, except for whoever drags that. One so high that it
 * reaches the play button all the same lies behind all controls, and is pale: each of them can be seen and pressed.
 */
export function placeSubtitle(height: number, { pictureHeight, pill, controls, isScrubbing }: Surroundings) {
  const lowest = Math.max(GAP, pill + SMALL_GAP);
  const bottom = Math.max(SMALL_GAP, Math.min(lowest, pictureHeight - SMALL_GAP - height));
  if (!controls) return { bottom, isInFront: false, isPale: false };
  const room = belowPlayButton(pictureHeight, controls);
  const aboveTimes = controls.timeRow - TIME_ROW_AIR;
  if (aboveTimes + height <= room) return { bottom: aboveTimes, isInFront: true, isPale: false };
  const isPale = bottom + height > room;
  return { bottom, isInFront: !isPale && !isScrubbing, isPale };
}
