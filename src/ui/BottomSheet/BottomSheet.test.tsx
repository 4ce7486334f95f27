/*
 * Checks the arithmetic and the recognition of lists behind the bottom sheet as plain functions,
 * without drawing a sheet. Positions count from the container's top, so with a container of 800
 * the heights 200, 400 and 600 rest at 600, 400 and 200.
 */
import { FlatList, View } from 'react-native';
import { describe, expect, it } from 'vitest';
import { isScrollableList } from './isScrollableList';
import { findClosestSnapPoint, followFinger, isThrownAway } from './motion';
import { parseSnapPoint } from './parseSnapPoint';

/**
 * Draws nothing: its function name, which contains "FlatList", is all that the check by name looks
 * at.
 */
const AnimatedFlatList = () => null;
const bounds = { containerHeight: 800, snapHeights: [200, 400, 600] };

describe('a release', () => {
  // Columns: position, velocity (negative is up), current index, expected index. In the last row
  // 300 is visible, 100 away from both 200 and 400, and the first one found stays.
  it.each([
    ['a fling up goes one step from where the sheet rested, however far it was dragged', 610, -900, 0, 1],
    ['a fling down goes one step back', 590, 900, 2, 1],
    ['a fling without a neighbour goes to the nearest height', 390, -900, 2, 1],
    ['at the threshold it is no fling', 410, -500, 0, 1],
    ['halfway between two heights the lower one wins', 500, 0, 2, 0],
  ])('%s', (_name, position, velocity, current, expected) => {
    expect(findClosestSnapPoint(position, velocity, bounds, current, 500)).toBe(expected);
  });

  it('throws the sheet away only from below its lowest height and fast enough', () => {
    // The lowest height rests at 600; both the position and the speed of 500 must be exceeded, not
    // just reached.
    expect(isThrownAway(601, 501, bounds)).toBe(true);
    expect(isThrownAway(601, 500, bounds)).toBe(false);
    expect(isThrownAway(600, 900, bounds)).toBe(false);
  });
});

it('gives way beyond its bounds, or stops hard at them', () => {
  expect(followFinger(300, bounds, true)).toBe(300);
  // The finger is 100 above the top bound of 200, and 10 × ln(101) is about 46.15.
  expect(followFinger(100, bounds, true)).toBeCloseTo(200 - 46.15, 1);
  // Ten below the bottom bound: 10 × ln(11) is about 23.98.
  expect(followFinger(810, bounds, true)).toBeCloseTo(800 + 23.98, 1);
  expect([100, 810].map((wanted) => followFinger(wanted, bounds, false))).toEqual([200, 800]);
});

it('reads heights and percentages of the window', () => {
  // A string is a percentage with or without its sign, a number is a height; 422 is half of a
  // window 844 high.
  expect(['50%', '50', 120].map((point) => parseSnapPoint(point))).toEqual([422, 422, 120]);
});

it('knows lists by their type, and wrapped ones by name', () => {
  expect(isScrollableList(<FlatList data={[]} renderItem={null} />)).toBe(true);
  expect(isScrollableList(<AnimatedFlatList />)).toBe(true);
  // A bare string is no element, even when it spells a list's name.
  expect([<View key="view" />, 'FlatList', null].map(isScrollableList)).toEqual([false, false, false]);
});
