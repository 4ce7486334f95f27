import { sqlite } from '@/platform/sqlite';
import type { Work } from '../frame/bothSides';
import { median, time } from '../frame/figures';

const ROWS = 200_000;
// The first ones also pay for the engine's warming up.
const BULKS = 7;

/** As many rows as link the talks of a full catalogue to their speakers, topics and languages. */
export const work: Work = async () => {
  const links = Array.from({ length: ROWS }, (_, index) => [`${index}_en`, index % 7000, `tag ${index % 300}`]);
  const database = await sqlite.open('links.db');
  const times: number[] = [];
  for (let round = 0; round < BULKS; round++) {
    await database.exec('DROP TABLE IF EXISTS links; CREATE TABLE links (id TEXT PRIMARY KEY, talk INTEGER, tag TEXT)');
    times.push(await time(() => database.bulk('INSERT INTO links VALUES (?, ?, ?)', links)));
  }
  const small = Array.from({ length: 50 }, (_, index) => index);
  const write = (index: number) => database.run('UPDATE links SET tag = ? WHERE id = ?', ['new', `${index}_en`]);
  const each: number[] = [];
  for (const index of small) each.push(await time(() => write(index)));
  await database.close();
  return { '200,000 rows at once': median(times), 'one row': median(each) };
};

if (typeof window !== 'undefined') window.work = work;
