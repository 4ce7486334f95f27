/*
 * Checks the header's free band against worked numbers.
 */
import { expect, test } from 'vitest';
import { getHomeHeaderBand } from './headerBand';

// The band ends at 390 - 72 = 318, and 318 - 99.04 = 218.96. Right to left, the left inset
// shortens the far end.
test.each([
  [390, { left: 0, right: 0 }, false, 99.04, 218.96],
  [390, { left: 44, right: 0 }, false, 143.04, 174.96],
  [390, { left: 44, right: 0 }, true, 99.04, 174.96],
  [160, { left: 0, right: 0 }, false, 99.04, -11.04],
])('the band of a window %i wide with insets %o, right to left: %s', (width, insets, isRtl, start, bandWidth) => {
  const band = getHomeHeaderBand(width, insets, isRtl);
  expect(band.start).toBeCloseTo(start);
  expect(band.width).toBeCloseTo(bandWidth);
});
