import type { LiveStoreDatabase } from '../database/schema';

/**
 * Cards that appear together ask together: the ids that are asked for in one moment go to `read` as one list, and each
 * caller gets its own answer. A list that scrolls fast costs the database a few questions instead of a few for each card.
 */
export function gather<T>(
  read: (database: LiveStoreDatabase, ids: readonly string[]) => Promise<ReadonlyMap<string, T>>,
): (database: LiveStoreDatabase, id: string) => Promise<T | undefined> {
  const rounds = new Map<LiveStoreDatabase, { readonly ids: Set<string>; readonly answers: ReturnType<typeof read> }>();
  return async (database, id) => {
    let round = rounds.get(database);
    if (!round) {
      const ids = new Set<string>();
      const answers = Promise.resolve().then(() => {
        rounds.delete(database);
        return read(database, [...ids]);
      });
      round = { ids, answers };
      rounds.set(database, round);
    }
    round.ids.add(id);
    return (await round.answers).get(id);
  };
}
