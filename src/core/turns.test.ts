/*
 * Checks that a newer turn makes the earlier ones of the same counter stale and leaves other
 * counters alone.
 */
import { expect, test } from 'vitest';
import { createTurns } from './turns';

test('only the latest turn counts, each kind of work by itself', () => {
  const turns = createTurns();
  const others = createTurns();
  const isFirstCurrent = turns.take();
  const isOtherCurrent = others.take();
  expect(isFirstCurrent()).toBe(true);
  const isSecondCurrent = turns.take();
  expect([isFirstCurrent(), isSecondCurrent(), isOtherCurrent()]).toEqual([false, true, true]);
  turns.take(); // called off
  expect(isSecondCurrent()).toBe(false);
});
