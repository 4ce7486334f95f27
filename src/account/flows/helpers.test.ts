/*
 * Covers the flow helpers on their own: generation counters kept by key, the race between named
 * works, and the reduction of service items to ids. Real timers run here, so the waits meant to
 * end are a millisecond long.
 */
import { expect, it, vi } from 'vitest';
import { TIMED_OUT, wait, withTimeout } from '@/core/withTimeout';
import { isSuperseded, nextGeneration, raceLoginWork, reduceToIds } from './helpers';

it('makes an older call of the same flow stale', () => {
  const first = nextGeneration('doSignIn');
  // Counters are kept by key, so raising this one leaves the first number current.
  nextGeneration('doSignUp');
  expect(isSuperseded('doSignIn', first)).toBe(false);
  nextGeneration('doSignIn');
  expect(isSuperseded('doSignIn', first)).toBe(true);
});

it('names the first work to end and cancels the waits', async () => {
  const limit = wait(60_000);
  const cancel = vi.spyOn(limit, 'cancel');
  expect(await raceLoginWork({ home: async () => 'ready', limit: () => limit })).toEqual({ home: 'ready' });
  expect(cancel).toHaveBeenCalled();
  expect(await raceLoginWork({ home: () => new Promise(() => {}), limit: () => wait(1) })).toEqual({ limit: true });
  await expect(raceLoginWork({ home: () => Promise.reject(new Error('no')), limit: () => wait(50) })).rejects.toThrow(
    'no',
  );
  expect(await withTimeout(new Promise(() => {}), 1)).toBe(TIMED_OUT);
});

it('takes the talks out of a list, each once', () => {
  // '12' and 12 become one number, kept at its first place; '0', 'x' (NaN) and a missing id are
  // falsy and drop out.
  const items = [
    { id: '12', type: 't' },
    { id: 12, type: 't' },
    { id: '0', type: 't' },
    { id: '7', type: 'p' },
    { id: 'x', type: 't' },
    { type: 't' },
    { id: 3, type: 't' },
  ];
  expect(reduceToIds(items)).toEqual([12, 3]);
});
