const LOWEST = 300;
const STEP = 20;
const GAP = 6; // between the picture and the sheet at its highest

/**
 * The heights at which the transcript rests, from its lowest up to the lower edge of the picture; none where the picture
 * leaves no room. `header` and `tabs` are the heights of the bars, the others the sides of the screen.
 */
export function getSnapPoints(header: number, tabs: number, width: number, height: number): readonly number[] {
  const available = height - tabs - header - width * (9 / 16) - GAP;
  if (available > 0 && available < LOWEST) return [Math.floor(available)];
  const steps = Math.floor((available - LOWEST) / STEP);
  return Array.from({ length: Math.max(0, steps + 1) }, (_, index) => LOWEST + index * STEP);
}
