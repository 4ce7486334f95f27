import { indexedDbTable } from '../indexedDb';
import '../leave';
import { keepForNextStart, takeFromLastStart } from '../nextStart';
import { addSwitch, passFault } from '../testConsole';
import type { KeyValue } from './types';

const table = indexedDbTable<string>('keyValue');
const prepared = takeFromLastStart<string>('keyValue')
  .then((values) => table.setMany(Object.fromEntries(values)))
  .catch((error) => console.error('Prepared values were not put in place', error));

/** All pairs, read in one go while the app loads: a start asks for dozens, and each would wait for the one before. */
let pairs: Promise<Map<string, string>> | undefined = read();
pairs.catch(() => {}); // whoever asks is told

async function read(): Promise<Map<string, string>> {
  await prepared;
  return new Map(await table.entries());
}

async function ready(operation: keyof KeyValue): Promise<Map<string, string>> {
  await passFault('keyValue', operation);
  pairs ??= read();
  try {
    return await pairs;
  } catch (error) {
    pairs = undefined; // the next call tries again
    throw error;
  }
}

/** Who reads from now on finds the change. One that the browser refuses goes again with all that was read. */
async function change(
  operation: keyof KeyValue,
  apply: (known: Map<string, string>) => void,
  write: () => Promise<void>,
): Promise<void> {
  apply(await ready(operation));
  try {
    await write();
  } catch (error) {
    pairs = undefined;
    throw error;
  }
}

const putAll = (added: Readonly<Record<string, string>>) => (known: Map<string, string>) => {
  for (const [key, value] of Object.entries(added)) known.set(key, value);
};

export const keyValue = {
  get: async (key) => (await ready('get')).get(key) ?? null,
  set: (key, value) => change('set', putAll({ [key]: value }), () => table.setMany({ [key]: value })),
  setMany: (added) => change('setMany', putAll(added), () => table.setMany(added)),
  remove: (...keys) =>
    change(
      'remove',
      (known) => {
        for (const key of keys) known.delete(key);
      },
      () => table.remove(keys),
    ),
  keys: async () => [...(await ready('keys')).keys()],
} satisfies KeyValue;

addSwitch('keyValue', async () => Object.fromEntries(await table.entries()));
addSwitch('setKeyValue', (pairs: Readonly<Record<string, string>>) => keepForNextStart('keyValue', pairs));
