/*
 * Exercises the overlay's ownership, the ways in which a wait for navigation ends, and the order
 * of home data writes when one fails. The owner counter and the pending wait are module state that
 * lasts from test to test, so owners are compared with each other and not with fixed numbers. Fake
 * timers let the entry limit pass at once.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  claimLoginGathering,
  completeLoginNavigation,
  ownsLoginGathering,
  waitForLoginNavigation,
} from './loginOverlay';
import { serializeLoginHomeData } from './serializeLoginHomeData';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe('the overlay has one owner', () => {
  it('ends the wait of the owner before', async () => {
    const first = claimLoginGathering();
    const navigate = vi.fn();
    const waiting = waitForLoginNavigation(first, navigate, false);
    const second = claimLoginGathering();
    expect(second).toBe(first + 1);
    expect([first, second].map(ownsLoginGathering)).toEqual([false, true]);
    expect(await waiting).toBe(false);
    // A former owner is turned away before its callback runs, so the count below stays at the
    // single call made while it still owned the overlay.
    expect(await waitForLoginNavigation(first, navigate, false)).toBe(false);
    expect(navigate).toHaveBeenCalledTimes(1);
  });
});

describe('the way into the app', () => {
  it('ends only with a route that was not there before', async () => {
    const done = vi.fn();
    const waiting = waitForLoginNavigation(claimLoginGathering(), () => {}, false, undefined, ['old']).then(done);
    completeLoginNavigation('old');
    await Promise.resolve();
    expect(done).not.toHaveBeenCalled();
    completeLoginNavigation('new');
    await waiting;
    expect(done).toHaveBeenCalledWith(true);
  });

  it.each([
    [true, 'resolves'],
    [false, 'rejects'],
  ])('without a transition and the destination mounted: %s, it %s', async (isMounted, _outcome) => {
    const waiting = waitForLoginNavigation(
      claimLoginGathering(),
      () => {},
      false,
      () => isMounted,
    );
    // The expectation is attached before the clock moves, because the rejection comes while the
    // timers advance and would otherwise go unhandled.
    const settled = isMounted
      ? expect(waiting).resolves.toBe(true)
      : expect(waiting).rejects.toThrow('App entry transition did not complete');
    await vi.advanceTimersByTimeAsync(5_000);
    await settled;
  });

  it('reports a failure of the navigation itself', async () => {
    // Thrown inside the promise's executor, where it is caught and clears the timer, so the
    // rejection needs no clock advance.
    const failing = () => {
      throw new Error('no container');
    };
    await expect(waitForLoginNavigation(claimLoginGathering(), failing, false)).rejects.toThrow('no container');
  });
});

it('a failing write of home data does not stop the next one', async () => {
  const order: string[] = [];
  const first = serializeLoginHomeData(async () => {
    order.push('first');
    throw new Error('full');
  });
  const second = serializeLoginHomeData(async () => void order.push('second'));
  await expect(first).rejects.toThrow('full');
  await second;
  expect(order).toEqual(['first', 'second']);
});
