/*
 * Checks createDelivery alone, with a faked request and a faked clock: which batches it lets
 * through, and how often it asks a service in trouble. Time moves when a test advances it, which
 * also moves the rests, as they are measured with Date.now.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { HttpAnswer, HttpFailure } from '../http/types';
import { createDelivery } from './delivery';

const answer = (status: number, text: string): HttpAnswer => ({
  ok: true,
  status,
  text,
  headers: {},
  setCookie: '',
  url: '',
});
const batch = {
  endpoint: '/track/',
  data: [{ event: 'a' }],
  serverURL: 'https://events',
  useIPAddressForGeoLocation: true,
};

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('has one batch of each kind under way', async () => {
  const request = vi.fn(() => new Promise<HttpAnswer>((resolve) => setTimeout(() => resolve(answer(200, '1')), 500)));
  const deliver = createDelivery({ request });
  const first = deliver(batch);
  await expect(deliver(batch)).rejects.toThrow('not now');
  // Another endpoint is free, which makes the second request.
  void deliver({ ...batch, endpoint: '/engage/' });
  expect(request).toHaveBeenCalledTimes(2);
  await vi.advanceTimersByTimeAsync(500);
  await expect(first).resolves.toBe(1);
  await expect(deliver(batch)).rejects.toThrow('not now');
  // The endpoint stays busy until a timer set after the answer has run; this millisecond lets it
  // run.
  await vi.advanceTimersByTimeAsync(1);
  void deliver(batch);
  expect(request).toHaveBeenCalledTimes(3);
});

// The broken service answers a valid "1", so its status must decide; the log-in page has status
// 200, so its text must.
it.each<[string, HttpAnswer | HttpFailure]>([
  ['is away', { ok: false, reason: 'unreachable', message: 'away' }],
  ['is broken', answer(500, '1')],
  ['is a hotel’s log-in page', answer(200, '<html>')],
])('keeps the batch and rests ever longer while the service %s', async (_, trouble) => {
  const request = vi.fn(async () => trouble);
  const deliver = createDelivery({ request });
  // The SDK comes round every ten seconds.
  for (let round = 0; round < 360; round++) {
    await expect(deliver(batch)).rejects.toMatchObject({ code: undefined });
    await vi.advanceTimersByTimeAsync(10_000);
  }
  // In this hour the rests double from 5 seconds to 300, which comes to 17 requests; the other
  // rounds are refused with "not now".
  expect(request.mock.calls.length).toBeGreaterThan(8);
  expect(request.mock.calls.length).toBeLessThan(25);
});
