/** The way to the database for code outside the screens: `getLiveStoreDatabase`. */
import { DEFAULT_DATABASE_NAME, getDatabase as openDatabase } from './open';
import type { LiveStoreDatabase } from './schema';

type Opening = ReturnType<typeof openDatabase>;

const openings = new Map<string, Opening>();
let liveStore: LiveStoreDatabase | undefined;

/** The opener's answer, kept by name until it turns out to be a failure. */
export function getDatabase(name = DEFAULT_DATABASE_NAME): Opening {
  const known = openings.get(name);
  if (known) return known;
  const opening = openDatabase(name);
  openings.set(name, opening);
  const forget = () => {
    if (openings.get(name) === opening) openings.delete(name);
  };
  opening.then((result) => result instanceof Error && forget(), forget);
  return opening;
}

/** Null where there is no database: for code that then has nothing to show. */
export async function getLiveStoreDatabase(): Promise<LiveStoreDatabase | null> {
  if (liveStore) return liveStore;
  const result = await getDatabase();
  if (result instanceof Error) return null;
  liveStore = result;
  return result;
}
