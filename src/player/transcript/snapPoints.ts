import type { NavDimensions } from '@/ui/navigation/navDimensions';
import { pictureSizeIn } from '../pictureSize';

const LOWEST = 300;
const STEP = 20;
const GAP = 6; // between the picture and the sheet at its highest
const LEAST_READABLE = 160; // the title, and a few lines

/**
 * The heights at which the transcript rests, from its lowest up to the lower edge of the picture; none where the picture
 * leaves no room.
 */
export function getSnapPoints(header: number, tabs: number, picture: number, screen: number): readonly number[] {
  const available = screen - tabs - header - picture - GAP;
  if (available > 0 && available < LOWEST) return [Math.floor(available)];
  const steps = Math.floor((available - LOWEST) / STEP);
  return Array.from({ length: Math.max(0, steps + 1) }, (_, index) => LOWEST + index * STEP);
}

/** None in a window so low that there is nothing to read below the picture. */
export function chooseSnapPoints({
  header,
  tabs,
  ...window
}: Pick<NavDimensions, 'header' | 'tabs' | 'width' | 'height'>): readonly number[] {
  const heights = getSnapPoints(header, tabs, pictureSizeIn(window).height, window.height);
  return Math.max(...heights) >= LEAST_READABLE ? heights : [];
}
