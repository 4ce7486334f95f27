import { setImmediate } from 'node:timers/promises';
import { processMemory } from '../processMemory';
import { passFault } from '../testConsole';
import type { SecureStore } from './types';

const secrets = processMemory<string>('secureStore');

async function later(operation: keyof SecureStore): Promise<void> {
  await passFault('secureStore', operation);
  await setImmediate();
}

export const secureStore = {
  async get(key) {
    await later('get');
    return secrets.get(key) ?? null;
  },
  async set(key, value) {
    await later('set');
    secrets.set(key, value);
  },
  async remove(key) {
    await later('remove');
    secrets.delete(key);
  },
} satisfies SecureStore;
