import { openTestDatabase } from '@/data/database/testDatabase';
import { applySyncChanges } from '@/data/sync/apply';
import type { SyncPayload } from '@/data/sync/changeSet';
import { parseInSlices } from '@/data/sync/parseInSlices';
import type { Work } from '../frame/bothSides';
import { time } from '../frame/figures';

/** Takes in a whole catalogue as on the first start without one; `file` is the content network's. */
export const work: Work = async (file) => {
  const text = new TextDecoder().decode(file);
  let payload: SyncPayload | undefined;
  const parsing = await time(async () => {
    payload = (await parseInSlices([text])) as SyncPayload;
  });
  if (!payload) throw new Error('no change set');
  const changes = payload;
  const rows = Object.values(changes.changes).reduce((sum, table) => sum + (table?.created?.length ?? 0), 0);
  const database = await openTestDatabase();
  const writing = await time(() => applySyncChanges(database, changes));
  await database.connection.close();
  return { 'reading the full catalogue': parsing, 'storing 1,000 of its rows': (writing / rows) * 1000 };
};

if (typeof window !== 'undefined') window.work = work;
