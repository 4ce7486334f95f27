/*
 * Checks that an equal record, though a new object, calls nobody and leaves the current value in
 * place, and that one function subscribed twice is still called once after one stop.
 */
import { expect, test, vi } from 'vitest';
import { createSource } from './observable';

test('listeners hear real changes only, and stop for themselves alone', () => {
  const source = createSource({ width: 1, insets: { top: 0 } });
  const listener = vi.fn();
  const stop = source.subscribe(listener);
  source.subscribe(listener);
  const before = source.current();

  source.set({ width: 1, insets: { top: 0 } });
  expect(listener).not.toHaveBeenCalled();
  expect(source.current()).toBe(before);

  stop();
  source.set({ width: 1, insets: { top: 24 } });
  expect(listener.mock.calls).toEqual([[{ width: 1, insets: { top: 24 } }]]);
});
