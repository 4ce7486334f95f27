import { expect, it } from 'vitest';
import { openTestDatabase, talk } from '@/data/database/testDatabase';
import { readCatalogueMark } from '@/data/queries/videos';
import { archiveQueryOf, keepTalks } from './useArchive';

it('asks for all filters at once, each by its own kind', () => {
  const filter = (type: 'topics' | 'languages' | 'duration', value: string) => ({ type, value, label: value });
  const filters = [filter('duration', '1081'), filter('topics', '7'), filter('languages', '7'), filter('topics', '8')];
  expect(archiveQueryOf(filters, 'oldest')).toEqual({
    topicTags: ['7', '8'],
    languageId: '7',
    durationFilters: ['1081'],
    sortOrder: 'oldest',
  });
});

it('hands on the very same talks while they are unchanged', () => {
  const known = [talk('1'), talk('2')];
  expect(keepTalks(known, [talk('1'), talk('2')])).toBe(known);
  const changed = keepTalks(known, [talk('1'), talk('2', { updatedAt: 3, title: 'New' })]);
  expect([changed[0] === known[0], changed[1]?.title]).toEqual([true, 'New']);
  expect(keepTalks(known, [talk('2')])).toEqual([talk('2')]);
});

it('notices the talks that a search stored, also those that were known', async () => {
  const database = await openTestDatabase();
  const { videosFromCache } = database.tables;
  const marks = [await readCatalogueMark(database)];
  await database.insert(videosFromCache).values(talk('1'));
  marks.push(await readCatalogueMark(database));
  await database.update(videosFromCache).set({ updatedAt: 9 });
  marks.push(await readCatalogueMark(database));
  expect(new Set(marks).size).toBe(3);
});
