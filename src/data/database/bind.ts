import { drizzle } from 'drizzle-orm/sqlite-proxy';
import type { SqliteConnection, SqlValue } from '@/platform/sqlite/types';
import { type LiveStoreDatabase, schema } from './schema';

/** The typed handle over an open connection. */
export function bindDatabase(connection: SqliteConnection): LiveStoreDatabase {
  const handle = drizzle(
    async (sql, parameters: SqlValue[], method) => {
      if (method === 'run') {
        await connection.run(sql, parameters);
        return { rows: [] };
      }
      return { rows: answerOf(method, await connection.all(sql, parameters)) };
    },
    async (queries) => {
      const answers = await connection.transaction(queries.map(({ sql, params }) => ({ sql, parameters: params })));
      return queries.map(({ method }, place) => ({ rows: answerOf(method, answers[place] ?? []) }));
    },
    { schema },
  );
  return Object.assign(handle, { connection, tables: schema });
}

/** The query builder takes the one row of a `get` bare, and no row as nothing at all. */
function answerOf(method: string, rows: SqlValue[][]): SqlValue[][] {
  return method === 'get' ? (rows[0] as unknown as SqlValue[][]) : rows;
}
