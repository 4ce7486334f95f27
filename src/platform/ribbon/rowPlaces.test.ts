import { expect, test } from 'vitest';
import { createRowPlaces } from './rowPlaces';

test('rows follow each other without a gap, whichever of them were drawn and however their heights change', () => {
  const places = createRowPlaces(118);
  const layouts = () => Array.from({ length: 60 }, (_, index) => places.layoutOf(index));
  const expectNoGap = () => {
    for (const { index, offset, length } of layouts().slice(0, -1)) {
      expect(places.layoutOf(index + 1).offset).toBe(offset + length);
    }
  };
  expectNoGap();
  for (const index of [0, 1, 2, 7, 8, 40]) {
    places.note(index, index === 0 ? 64 : 9999, 130 + index);
    expectNoGap();
  }
  places.note(1, 194, 200);
  expectNoGap();
  expect(layouts().slice(0, 3)).toEqual([
    { index: 0, offset: 64, length: 130 },
    { index: 1, offset: 194, length: 200 },
    { index: 2, offset: 394, length: 132 },
  ]);
});
