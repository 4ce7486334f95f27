/*
 * Runs the placement of a card through its three outcomes and their limits.
 */
import { expect, test } from 'vitest';
import { placeWhole } from './placeWhole';

// 500 + 140 = 640 just fits below; one more goes above, to 450 - 141 = 309. Over it, 640 - 600 =
// 40, but 640 - 900 is held at 24.
test.each([
  ['below', { below: 500, above: 450 }, 140, { top: 500, side: 'below' }],
  ['above without room below', { below: 500, above: 450 }, 141, { top: 309, side: 'above' }],
  ['over what it explains without room for either', { below: 300, above: 250 }, 600, { top: 40, side: 'over' }],
  ['from the top where it is higher than the screen', { below: 300, above: 250 }, 900, { top: 24, side: 'over' }],
] as const)('a card stands %s', (_, places, height, place) => {
  expect(placeWhole(places, height, { top: 24, bottom: 640 })).toEqual(place);
});
