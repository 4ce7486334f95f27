import { sqlite } from '@/platform/sqlite';
import { bindDatabase } from './bind';
import { schemaScript } from './ddl';
import type { LiveStoreDatabase } from './schema';

let opened = 0;

/** For tests: an empty content database of its own on the real engine, in memory. */
export async function openTestDatabase(): Promise<LiveStoreDatabase> {
  opened++;
  const connection = await sqlite.open(`test-${opened}.db`);
  await connection.exec(schemaScript());
  return bindDatabase(connection);
}
