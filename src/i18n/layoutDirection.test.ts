/*
 * Plays several starts of the app on a pretended device and counts the restarts that
 * `syncLayoutDirection` asks for. Both platform modules are replaced by ones that read and write
 * the shared `device`, which `beforeEach` resets.
 */
import { beforeEach, expect, test, vi } from 'vitest';

/** A device that keeps its layout direction over restarts, and whose storage may refuse. */
const device = vi.hoisted(() => ({
  isRtl: false,
  next: false,
  restarts: 0,
  stored: new Map<string, string>(),
  refusesStorage: false,
  refusesForce: false,
}));
vi.mock('@/platform/layoutDirection', () => ({
  layoutDirection: {
    isRtl: () => device.isRtl,
    force: async (direction: string) => {
      if (device.refusesForce) throw new Error('refused');
      // Only noted here; the layout itself turns at the next `restart`, as `isRtl` shows.
      device.next = direction === 'rtl';
    },
    restart: () => {
      device.restarts++;
      device.isRtl = device.next;
    },
  },
}));
vi.mock('@/platform/keyValue', () => ({
  keyValue: {
    get: async (key: string) => device.stored.get(key) ?? null,
    set: async (key: string, value: string) => {
      if (device.refusesStorage) throw new Error('full');
      device.stored.set(key, value);
    },
  },
}));

import { syncLayoutDirection } from './layoutDirection';

async function start(setting: string): Promise<void> {
  syncLayoutDirection(setting);
  // Moves the pretended clock on and lets pending promises settle, so the work is done before the
  // next start.
  await vi.advanceTimersByTimeAsync(600);
}

beforeEach(() => {
  vi.useFakeTimers();
  Object.assign(device, { isRtl: false, next: false, restarts: 0, refusesStorage: false, refusesForce: false });
  device.stored.clear();
});

test('turning the layout round takes one restart, there and back', async () => {
  // One restart at the first "ar" and one at the first "en"; the repeated starts must add none.
  for (const setting of ['ar', 'ar', 'ar', 'en', 'en']) await start(setting);
  expect(device).toMatchObject({ restarts: 2, isRtl: false });
});

test.each(['refusesStorage', 'refusesForce'] as const)(
  'a device that %s does not restart for ever',
  async (refusal) => {
    device[refusal] = true;
    for (let i = 0; i < 4; i++) await start('he');
    // Without storage the direction can still be forced, so one restart turns the layout and later
    // starts find it right. Where forcing fails, a restart would change nothing.
    expect(device.restarts).toBe(refusal === 'refusesStorage' ? 1 : 0);
  },
);

test('a stale note of the direction costs no restart when the layout is right already', async () => {
  device.stored.set('@vyk/appliedLayoutDirection', 'ltr');
  device.isRtl = true;
  // The note can't be corrected either, so the second start meets the same stale "ltr".
  device.refusesStorage = true;
  await start('he');
  await start('he');
  expect(device.restarts).toBe(0);
});
