/*
 * Records the SQL that the card and page queries send, then has SQLite explain each statement and
 * fails on any step that scans a table outside a short list of exceptions. The queries run first
 * and the plans are read afterwards, with the parameters that were really used.
 */
import { expect, test } from 'vitest';
import { openTestDatabase } from '../database/testDatabase';
import { findPodcastEpisodes } from './podcasts';
import { getRibbonVideosForNewest } from './ribbons';
import { getUserListVideos } from './userLists';
import {
  findVideosByIds,
  findVocariVideos,
  getRelatedVideos,
  getVideoSpeakers,
  getVideoTopics,
  getVideoTranslation,
  hasVideosForLanguage,
} from './videos';

test('whatever is asked for a card or a page is found through an index, however large the catalogue', async () => {
  const database = await openTestDatabase();
  const { connection } = database;
  // Values go by position, so they must match the columns of both talk tables in number and order.
  // The rows matter: with an empty ribbon, the query for the newest talks returns before its later
  // statements.
  const talk = `'1', '', '', 0, 0, '', '', '', 5, '', '', '', '', '1', 0, '', 1, 1, NULL, 0, NULL`;
  await connection.exec(`INSERT INTO videos_from_sync VALUES (${talk}); INSERT INTO videos_from_cache VALUES (${talk});
    INSERT INTO ribbon_videos VALUES ('1', 0, '1', 'newest', 1, 1);`);
  const asked: [sql: string, parameters: Parameters<typeof connection.all>[1]][] = [];
  // The plans below are read through this original function. Through the recorder, each would add
  // to `asked` while the loop walks it, and the loop would not end.
  const all = connection.all;
  connection.all = (sql, parameters) => {
    asked.push([sql, parameters]);
    return all(sql, parameters);
  };
  await findVideosByIds(database, ['1', '2']);
  await findVocariVideos(database);
  await getRelatedVideos(database, '1');
  await getVideoSpeakers(database, '1');
  await getVideoTopics(database, '1');
  await getVideoTranslation(database, '1', '2');
  await hasVideosForLanguage(database, '1');
  await findPodcastEpisodes(database, '1');
  await getUserListVideos(database, '1');
  await getRibbonVideosForNewest(database);

  const scans: string[] = [];
  for (const [sql, parameters] of asked) {
    const plan = await all(`EXPLAIN QUERY PLAN ${sql}`, parameters);
    // Ribbons hold a few hundred rows and have no index.
    scans.push(
      ...plan.map((step) => String(step[3])).filter((step) => /^SCAN (?!ribbon_videos|stream|dubbed|\()/.test(step)),
    );
  }
  // Guards against a recorder that caught nothing, for which the list of scans would be empty as
  // well.
  expect(asked.length).toBeGreaterThan(10);
  expect(scans).toEqual([]);
});
