import { indexedDbTable } from '../indexedDb';
import { passFault } from '../testConsole';
import type { SecureStore } from './types';

const table = indexedDbTable<string>('secureStore');

export const secureStore = {
  async get(key) {
    await passFault('secureStore', 'get');
    return (await table.get(key)) ?? null;
  },
  async set(key, value) {
    await passFault('secureStore', 'set');
    await table.setMany({ [key]: value });
  },
  async remove(key) {
    await passFault('secureStore', 'remove');
    await table.remove([key]);
  },
} satisfies SecureStore;
