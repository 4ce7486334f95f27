/*
 * Checks the queries for stored values, podcasts, languages, topics, ribbons and user lists
 * against a real test database, opened anew for each test. Rows go in as raw SQL through `run`,
 * whose values follow the column order of the tables, so a changed schema means changing these
 * scripts too. Most fixtures are built so that a wrong order, filter or duplicate shows up in the
 * list of ids.
 */
import { beforeEach, expect, test } from 'vitest';
import type { LiveStoreDatabase } from '../database/schema';
import { getIntStorageValue, getStorageValue, setStorageValue } from '../database/storage';
import { openTestDatabase } from '../database/testDatabase';
import {
  findLanguageByCode,
  findLanguagesByCodesUsedInVideos,
  findLanguagesUsedInVideos,
  languageToSubtitle,
} from './languages';
import {
  findLatestPodcastEpisodeByTitle,
  findPodcastByTitle,
  findPodcastEpisodesByIds,
  getPodcastForEpisode,
} from './podcasts';
import { getRibbonVideosForNewest, mergeNewestByPublished } from './ribbons';
import { findTopicTagsByIds, findTopicTagsWithoutPopular } from './topics';
import { getUserListVideos, replaceUserList, updateUserRecommendations } from './userLists';

let database: LiveStoreDatabase;
const run = (script: string) => database.connection.exec(script);
const idsOf = (rows: readonly { id: string }[]) => rows.map(({ id }) => id);

beforeEach(async () => {
  database = await openTestDatabase();
});

test('key-value rows: empty is a value, numbers are read from the start of the text', async () => {
  // Without a row the text is null but the number is 0, unlike the text 'abc' below, which gives
  // NaN.
  expect([await getStorageValue(database, 'k'), await getIntStorageValue(database, 'k')]).toEqual([null, 0]);
  const cases: [string, number][] = [
    ['', 0],
    [' 42', 42],
    ['-3', -3],
    ['1700000000123', 1_700_000_000_123],
    ['abc', Number.NaN],
  ];
  for (const [text, number] of cases) {
    await setStorageValue(database, 'k', text);
    expect([await getStorageValue(database, 'k'), await getIntStorageValue(database, 'k')]).toEqual([text, number]);
  }
});

test('shows and episodes are found by the titles that links carry', async () => {
  await run(`INSERT INTO podcasts VALUES ('1', 0, 'The  Caf\u00e9 Hour', '', '', NULL, 1, 1, 1),
      ('2', 1, 'Twice', '', '', NULL, 1, 1, 1), ('3', 2, 'Twice', '', '', NULL, 1, 1, 1);
    INSERT INTO podcast_episodes VALUES ('a', '1', 0, 'Hello', '', '', '', 60, 100, 1, 1),
      ('b', '1', 1, 'Hello', '', '', '', 60, 200, 1, 1);`);
  // The stored title has two spaces and a one-character é; the one looked up has an e with a
  // combining accent, a no-break space and blanks around it. They match only if both spacing and
  // accents are evened out.
  expect(await findPodcastByTitle(database, ' The Cafe\u0301\u00a0Hour\n')).toMatchObject({
    id: '1',
    imageUrl16x9: null,
  });
  // Two shows share this title, so neither is picked.
  expect(await findPodcastByTitle(database, 'Twice')).toBeNull();
  expect(await findPodcastByTitle(database, ' ')).toBeNull();
  // Both episodes are called 'Hello'; b wins with 200 over 100.
  expect(await findLatestPodcastEpisodeByTitle(database, '1', 'Hello')).toMatchObject({ id: 'b' });
  // The result follows the ids asked for: 'b' comes twice, and 'none' is left out.
  expect(idsOf(await findPodcastEpisodesByIds(database, ['b', 'none', 'a', 'b']))).toEqual(['b', 'a', 'b']);
  expect(await getPodcastForEpisode(database, 'a')).toMatchObject({ id: '1' });
  expect(await getPodcastForEpisode(database, 'none')).toBeNull();
});

test('languages and topics: only what talks use, without what is offered elsewhere', async () => {
  await run(`INSERT INTO languages VALUES ('10', 0, 'fr', 'French', 'Français', 1, 1), ('11', 1, 'xx', 'Exish', 'Ex', 1, 1),
      ('12', 2, 'de', 'German', 'Deutsch', 1, 1);
    INSERT INTO video_languages VALUES ('1_10', 0, '1', '10', 1, 1), ('1_11', 0, '1', '11', 1, 1);
    INSERT INTO topics VALUES ('3', 0, 'Tides', 1, 1);
    INSERT INTO topic_tags VALUES ('3', 1, 'Tides', 1, 1), ('12', 0, 'Queues', 1, 1);`);
  // The code is stored as 'xx', so the lookup has to ignore case.
  const exish = await findLanguageByCode(database, 'XX');
  if (!exish) throw new Error('not found');
  expect(exish).toMatchObject({ id: '11', label: 'Exish', value: '11', listKey: 'xx' });
  expect(await findLanguageByCode(database, 'yy')).toBeNull();
  // French has the lower index and still comes second, so the index doesn't set the order. German
  // is missing because no talk uses it.
  expect(idsOf(await findLanguagesUsedInVideos(database))).toEqual(['11', '10']);
  // The second argument lists ids to leave out; here it names both languages in use.
  expect(await findLanguagesUsedInVideos(database, ['10', '11'])).toEqual([]);
  expect(idsOf(await findLanguagesByCodesUsedInVideos(database, ['FR', 'de']))).toEqual(['10']);

  const subtitle = languageToSubtitle(exish);
  expect(subtitle).toMatchObject({ value: 'xx', label: 'Exish', type: 'language' });
  // The label is worked out when read, so switching the subtitle off changes it afterwards.
  subtitle.isEnabled = false;
  expect(subtitle.label).toBe('Exish (Unavailable)');

  // Tag 3 is left out because `topics` has a row with the same id.
  expect(await findTopicTagsWithoutPopular(database)).toMatchObject([{ id: '12', label: 'Queues', value: '12' }]);
  // A repeated id gives one row, and the order is neither that of the ids nor that of the index.
  expect(idsOf(await findTopicTagsByIds(database, ['12', '3', '3']))).toEqual(['3', '12']);
});

test('fresher talks that the app learned of join the newest ones', async () => {
  // Fills in little more than the id and the time of publishing. The same list of values fits both
  // video tables.
  const add = (table: string, id: number, published: number) =>
    run(
      `INSERT INTO ${table} VALUES ('${id}', '', '', 0, 0, '', '', '', ${published}, '', '', '', '', '${id}', 0, '', 1, 1, NULL, 0, NULL)`,
    );
  // Talk 4 is known from the cache, but while the ribbon itself is empty it must not fill it
  // alone.
  await add('videos_from_cache', 4, 95);
  expect(await getRibbonVideosForNewest(database)).toEqual([]);
  for (const [id, published] of [
    [1, 100],
    [2, 90],
    [3, 80],
  ] as const) {
    await add('videos_from_sync', id, published);
    await run(`INSERT INTO ribbon_videos VALUES ('${id}', ${id}, '${id}', 'newest', 1, 1)`);
  }
  await add('videos_from_cache', 5, 70);
  await add('videos_from_cache', 2, 99);
  // The ribbon had 1, 2 and 3 and keeps its length of three: talk 4 (95) goes between 100 and 90
  // and pushes out 3 (80), while 5 (70) is too old. Talk 2 counts with its synced 90; with the
  // cached 99 it would come before 4.
  expect(idsOf(await getRibbonVideosForNewest(database))).toEqual(['1', '4', '2']);
  const base = [
    { id: 'x', publishedTimestamp: 1 },
    { id: 'y', publishedTimestamp: 2 },
  ];
  // An id that is already there adds nothing, and the list keeps its order although y is newer
  // than x.
  expect(mergeNewestByPublished(base, [{ id: 'x', publishedTimestamp: 9 }])).toEqual(base);
});

test('a user list is replaced whole or not at all', async () => {
  // A repeated id keeps its first place only.
  await updateUserRecommendations(database, ['5', '3', '5']);
  expect(await getUserListVideos(database, 'user_recommendation_videos')).toEqual(['5', '3']);
  // The cast lets a null through, which makes the replacement fail. Title and ids must then be the
  // old ones, not a mix of both lists.
  const impossible = ['7', null] as string[];
  await expect(replaceUserList(database, 'user_recommendation_videos', 'New', 'videos', impossible)).rejects.toThrow();
  const lists = () => database.select().from(database.tables.userLists);
  expect(await lists()).toMatchObject([{ title: 'User Recommendations', type: 'videos' }]);
  expect(await getUserListVideos(database, 'user_recommendation_videos')).toEqual(['5', '3']);
  // An empty list removes the videos but keeps the row of the list itself.
  await updateUserRecommendations(database, []);
  expect([await getUserListVideos(database, 'user_recommendation_videos'), (await lists()).length]).toEqual([[], 1]);
});
