/*
 * Runs the episode class against a test database. The mocked `getLiveStoreDatabase` reads
 * `database` at each call, so it answers null until the test opens one; that is why the check
 * without a database comes first.
 */
import { expect, test, vi } from 'vitest';
import type { LiveStoreDatabase } from '../database/schema';
import { openTestDatabase } from '../database/testDatabase';
import { PodcastEpisode } from './PodcastEpisode';

let database: LiveStoreDatabase | null = null;
vi.mock('../database/front', () => ({ getLiveStoreDatabase: async () => database }));

test('episodes come in the order asked for, keep their values and know their show', async () => {
  expect(await PodcastEpisode.fetchInOrder(['b'])).toEqual([]);
  database = await openTestDatabase();
  await database.connection.exec(`INSERT INTO podcasts VALUES ('1', 0, 'The Hour', '', '', NULL, 1, 1, 1);
    INSERT INTO podcast_episodes VALUES ('a', '1', 0, 'First', '', '', '', 60, 100, 1, 1),
      ('b', '2', 1, 'Second', '', '', '', 60, 200, 1, 1);`);

  // The row-less 'none' leaves no gap, so b and a come out side by side.
  const [second, first, ...others] = await PodcastEpisode.fetchInOrder(['b', 'none', 'a']);
  expect(others).toEqual([]);
  expect({ ...first }).toMatchObject({ id: 'a', title: 'First', duration: 60 });
  expect(await first?.getPodcast()).toMatchObject({ title: 'The Hour' });
  // Episode b names show '2', which has no row.
  expect(await second?.getPodcast()).toBeUndefined();
});
