// What a test or a person at the console hands over for the next start of the app: whole databases and stored pairs.
// It waits beside the real files, since the running app would write over it.
import { channel } from './channel';
import { indexedDbTable } from './indexedDb';

type Kind = 'sqlite' | 'keyValue';

const flag = (kind: Kind) => `platform.nextStart.${kind}`;
const table = <T>(kind: Kind) => indexedDbTable<T>(flag(kind));

export async function keepForNextStart<T>(kind: Kind, values: Readonly<Record<string, T>>): Promise<void> {
  await table<T>(kind).setMany(values);
  localStorage.setItem(flag(kind), 'waiting');
}

/** What the session before left. To be called while the app loads, before anything of this session can be kept. */
export async function takeFromLastStart<T>(kind: Kind): Promise<[string, T][]> {
  // The flag spares every other start the opening of a database.
  if (channel === 'production' || typeof localStorage === 'undefined' || !localStorage.getItem(flag(kind))) return [];
  localStorage.removeItem(flag(kind));
  const entries = await table<T>(kind).entries();
  await table<T>(kind).remove(entries.map(([key]) => key));
  return entries;
}
