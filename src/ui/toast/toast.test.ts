/*
 * Drives the toast store through its public functions with fake timers and reads back queue,
 * status and timers. No component is drawn, so nothing removes a hidden toast at the end of its
 * animation: it stays queued as "out".
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { toast } from './toast';
import { useToastStore } from './useToastStore';

const state = () => useToastStore.getState();
const statuses = () => state().queue.map((id) => [id, state().details[id]?.status]);

beforeEach(() => vi.useFakeTimers());
// The store outlives each test, so it is emptied here, and while the fake clock that made its
// timers is still in place.
afterEach(() => {
  toast.clear();
  vi.useRealTimers();
});

it('hides a toast after 3 s, after its own time, or not at all', () => {
  toast.show({ id: 'usual', message: 'a' });
  toast.show({ id: 'long', message: 'b', timeout: 15_000 });
  toast.show({ id: 'staying', message: 'c', timeout: 0 });
  // One millisecond short of the default time; the next step reaches 3,000.
  vi.advanceTimersByTime(2_999);
  expect(statuses()).toEqual([
    ['usual', 'in'],
    ['long', 'in'],
    ['staying', 'in'],
  ]);
  vi.advanceTimersByTime(1);
  expect(statuses()[0]).toEqual(['usual', 'out']);
  vi.advanceTimersByTime(60_000);
  expect(statuses()).toEqual([
    ['usual', 'out'],
    ['long', 'out'],
    ['staying', 'in'],
  ]);
});

it('puts a toast in the place of an earlier one with its id, with a time of its own', () => {
  toast.show({ id: 'save_1', message: 'saved' });
  toast.show({ id: 'other', message: 'other', timeout: 0 });
  // Taken before the replacement, to show that the second toast is a new one to the renderer.
  const { serial } = state().details.save_1 ?? {};
  vi.advanceTimersByTime(2_000);
  toast.show({ id: 'save_1', message: 'removed' });
  expect(state().queue).toEqual(['other', 'save_1']);
  expect(state().details.save_1?.serial).not.toBe(serial);
  // Now 4,000 ms after the first toast but only 2,000 after the second: a timer left over from the
  // first would have hidden it.
  vi.advanceTimersByTime(2_000);
  expect(state().details.save_1).toMatchObject({ message: 'removed', status: 'in' });
});

it('hides one or all, and removes by prefix without a trace', () => {
  for (const id of ['download_1', 'download_2', 'other']) toast.show({ id, message: id });
  // An unknown id is ignored and does not add an entry.
  toast.hide('unknown');
  toast.hide('other');
  expect(statuses()).toEqual([
    ['download_1', 'in'],
    ['download_2', 'in'],
    ['other', 'out'],
  ]);
  toast.removeByPrefix('download_');
  expect(state().queue).toEqual(['other']);
  // Hiding drops the timer of "other", removing those of the downloads.
  expect(Object.keys(state().timeouts)).toEqual([]);
});
