/**
 * Damage in the middle of the catalogue's file shows only when somebody reads there. The app goes on with the rest of it;
 * the next start begins with a new file, since all that it holds can be fetched again.
 */
import { keyValue } from '@/platform/keyValue';
import { SqliteError } from '@/platform/sqlite/error';
import type { SqliteConnection } from '@/platform/sqlite/types';

const MARKER = 'LIVESTORE_DAMAGED';

export const isDamage = (error: unknown): boolean => error instanceof SqliteError && error.reason === 'corrupt';

const report = (error: unknown) => console.warn('[LiveStoreDB] Could not keep the marker of a damaged file:', error);

/** The connection, noting the first damage that it meets. */
export function watchForDamage(connection: SqliteConnection): SqliteConnection {
  let isNoted = false;
  const note = (error: unknown): never => {
    if (isDamage(error) && !isNoted) {
      isNoted = true;
      keyValue.set(MARKER, 'true').catch(report);
    }
    throw error;
  };
  return {
    ...connection,
    all: (...query) => connection.all(...query).catch(note),
    run: (...statement) => connection.run(...statement).catch(note),
    exec: (script) => connection.exec(script).catch(note),
    transaction: (statements) => connection.transaction(statements).catch(note),
    bulk: (...rows) => connection.bulk(...rows).catch(note),
  };
}

export async function wasFoundDamaged(): Promise<boolean> {
  return (await keyValue.get(MARKER).catch(() => null)) !== null;
}

export const forgetDamage = (): Promise<void> => keyValue.remove(MARKER).catch(report);
