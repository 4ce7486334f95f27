import { setImmediate } from 'node:timers/promises';
import { processMemory } from '../processMemory';
import { passFault } from '../testConsole';
import type { KeyValue } from './types';

const pairs = processMemory<string>('keyValue');

/** A later turn, as on every device: code that counts on an answer at once must fail here too. */
async function later(operation: keyof KeyValue): Promise<void> {
  await passFault('keyValue', operation);
  await setImmediate();
}

export const keyValue = {
  async get(key) {
    await later('get');
    return pairs.get(key) ?? null;
  },
  async set(key, value) {
    await later('set');
    pairs.set(key, value);
  },
  async setMany(added) {
    await later('setMany');
    for (const [key, value] of Object.entries(added)) pairs.set(key, value);
  },
  async remove(...keys) {
    await later('remove');
    for (const key of keys) pairs.delete(key);
  },
  async keys() {
    await later('keys');
    return [...pairs.keys()];
  },
} satisfies KeyValue;
