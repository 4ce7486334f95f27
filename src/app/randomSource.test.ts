/*
 * Checks installRandomSource on plain scope objects: functions the engine has are kept, a working
 * source fills the gaps, and a source that throws leads to pseudo-random numbers without a
 * randomUUID. Two sources drive the cases, one with fixed, recognisable answers and one whose fill
 * throws.
 */
import { expect, test, vi } from 'vitest';
import type { Random } from '@/platform/random/types';
import { installRandomSource } from './randomSource';

type Scope = Parameters<typeof installRandomSource>[0];

const device: Random = { fill: (array) => array.fill(7 as never) as typeof array, uuid: () => 'device' };
const missing: Random = {
  fill: () => {
    throw new Error('no native module');
  },
  uuid: () => 'never',
};

test('what the engine has stays', () => {
  const getRandomValues = vi.fn();
  const scope: Scope = { crypto: { getRandomValues } };
  installRandomSource(scope, device);
  expect(scope.crypto).toEqual({ getRandomValues });

  const partial: Scope = { crypto: { randomUUID: () => '0-0-0-0-0' } };
  installRandomSource(partial, device);
  expect(partial.crypto?.randomUUID?.()).toBe('0-0-0-0-0');
  expect(partial.crypto?.getRandomValues?.(new Uint8Array(2))).toEqual(new Uint8Array([7, 7]));
});

test('an engine without a source gets the one of the device', () => {
  const scope: Scope = {};
  installRandomSource(scope, device);
  expect(scope.crypto?.randomUUID?.()).toBe('device');
});

test('without any source the numbers are pseudo-random, within the standard limits', () => {
  const scope: Scope = {};
  installRandomSource(scope, missing);
  const fill = scope.crypto?.getRandomValues as (array: unknown) => unknown;
  const numbers = new Uint16Array(64);
  expect(fill(numbers)).toBe(numbers);
  expect(new Set(numbers).size).toBeGreaterThan(32);
  // A DataView is a view as well and a Float32Array is a typed array, but neither holds integers,
  // so both are refused like the plain array.
  for (const wrong of [new Float32Array(1), new DataView(new ArrayBuffer(1)), [1]]) {
    expect(() => fill(wrong)).toThrow(new TypeError('Expected a TypedArray'));
  }
  // 16,385 elements of 4 bytes make 65,540 bytes, just over the limit of 65,536.
  expect(() => fill(new Uint32Array(16_385))).toThrow('QuotaExceededError');
  expect(scope.crypto?.randomUUID).toBeUndefined();
});
