import { expect, test } from 'vitest';
import { createRowPlaces } from './rowPlaces';

test('rows follow each other without a gap, whichever of them were drawn and however their heights change', () => {
  const places = createRowPlaces(118, String);
  let rows = Array.from({ length: 60 }, (_, index) => index);
  const layouts = () => rows.map((_, index) => places.layoutOf(rows, index));
  const expectNoGap = () => {
    for (const { index, offset, length } of layouts().slice(0, -1)) {
      expect(places.layoutOf(rows, index + 1).offset).toBe(offset + length);
    }
  };
  expectNoGap();
  for (const index of [0, 1, 2, 7, 8, 40]) {
    places.note(String(index), index, index === 0 ? 64 : 9999, 130 + index);
    expectNoGap();
  }
  places.note('1', 1, 194, 200);
  expectNoGap();
  expect(layouts().slice(0, 3)).toEqual([
    { index: 0, offset: 64, length: 130 },
    { index: 1, offset: 194, length: 200 },
    { index: 2, offset: 394, length: 132 },
  ]);

  const before = places.layoutOf(rows, 40).offset;
  rows = [-2, -1, ...rows];
  expect(places.layoutOf(rows, 3)).toMatchObject({ length: 200 });
  expect(places.layoutOf(rows, 42).offset).toBeCloseTo(before + places.layoutOf(rows, 2).offset - 64);
  expectNoGap();
});
