/*
 * Checks the height bookkeeping on plain records, without drawing anything.
 */
import { expect, it } from 'vitest';
import { createScrollRecord, takeContentHeight, takeViewHeight } from './followBottom';

/**
 * A view of 500 over content of 1500 can scroll to 1000, so an offset of 960 is 40 from the end,
 * within the 60 asked for.
 */
function scrolled(offsetY: number, contentHeight = 1_500) {
  const record = createScrollRecord();
  takeViewHeight(record, 500, 60);
  takeContentHeight(record, contentHeight);
  record.offsetY = offsetY;
  return record;
}

it('stays at the end while the visible area shrinks, until it grows again', () => {
  const record = scrolled(960);
  expect(takeViewHeight(record, 400, 60)).toBe(true);
  record.offsetY = 300; // far from the end meanwhile, yet still following
  expect(takeViewHeight(record, 300, 60)).toBe(true);
  expect(takeViewHeight(record, 500, 60)).toBe(false);
  expect(takeViewHeight(record, 400, 60)).toBe(false);
});

// In the first case the end is only 40 away, but an offset of 0 counts as never scrolled. The
// second is 200 away, and the third sits at the end with following turned off.
it('leaves the content alone farther up, at its top, and without being asked', () => {
  expect(takeViewHeight(scrolled(0, 540), 400, 60)).toBe(false);
  expect(takeViewHeight(scrolled(800), 400, 60)).toBe(false);
  expect(takeViewHeight(scrolled(1_000), 400, 0)).toBe(false);
});
