import { indexedDbTable } from '../indexedDb';
import { keepForNextStart, takeFromLastStart } from '../nextStart';
import { addSwitch, passFault } from '../testConsole';
import type { KeyValue } from './types';

const table = indexedDbTable<string>('keyValue');
const prepared = takeFromLastStart<string>('keyValue')
  .then((pairs) => table.setMany(Object.fromEntries(pairs)))
  .catch((error) => console.error('Prepared values were not put in place', error));

async function ready(operation: keyof KeyValue): Promise<void> {
  await prepared;
  await passFault('keyValue', operation);
}

export const keyValue = {
  async get(key) {
    await ready('get');
    return (await table.get(key)) ?? null;
  },
  async set(key, value) {
    await ready('set');
    await table.setMany({ [key]: value });
  },
  async setMany(pairs) {
    await ready('setMany');
    await table.setMany(pairs);
  },
  async remove(...keys) {
    await ready('remove');
    await table.remove(keys);
  },
  async keys() {
    await ready('keys');
    return table.keys();
  },
} satisfies KeyValue;

addSwitch('keyValue', async () => Object.fromEntries(await table.entries()));
addSwitch('setKeyValue', (pairs: Readonly<Record<string, string>>) => keepForNextStart('keyValue', pairs));
