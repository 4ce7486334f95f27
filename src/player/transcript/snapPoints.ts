import type { NavDimensions } from '@/ui/navigation/navDimensions';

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

/**
 * On a tablet held sideways the picture takes nearly the whole page. There the transcript lies over it, but not over a
 * talk that plays.
 */
export function chooseSnapPoints(
  { header, tabs, width, height }: Pick<NavDimensions, 'header' | 'tabs' | 'width' | 'height'>,
  isPlaying: boolean,
): readonly number[] {
  const below = getSnapPoints(header, tabs, (width * 9) / 16, height);
  if (Math.max(...below) >= LEAST_READABLE) return below;
  return isPlaying ? [] : getSnapPoints(header, tabs, 0, height);
}
