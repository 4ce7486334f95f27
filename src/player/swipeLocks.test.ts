import { expect, test } from 'vitest';
import { resolveAllowHorizontalSwipe, resolveAllowVerticalSwipe, resolveAxisLock } from './swipeLocks';

const lock = (adx: number, ady: number, allowHorizontal = true, allowVertical = true) =>
  resolveAxisLock({ adx, ady, threshold: 4, allowHorizontal, allowVertical });

test('a drag keeps to the axis it began on, if that is allowed', () => {
  expect([lock(4, 4), lock(5, 0), lock(0, 5), lock(16, 16)]).toEqual([0, 1, 2, 1]);
  // Not the other axis instead: the drag may still turn.
  expect([lock(16, 16, false), lock(5, 16, true, false)]).toEqual([0, 0]);
});

test('a YouTube talk is not swiped away', () => {
  const youtube = { isYoutubeTalk: true };
  expect(resolveAllowVerticalSwipe(youtube)).toBe(false);
  expect(resolveAllowHorizontalSwipe({ ...youtube, platformOS: 'android' })).toBe(false);
  expect(resolveAllowHorizontalSwipe({ ...youtube, platformOS: 'ios' })).toBe(true);
  expect(resolveAllowHorizontalSwipe({ isYoutubeTalk: false, platformOS: 'android' })).toBe(true);
});
