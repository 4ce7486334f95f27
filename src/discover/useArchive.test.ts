/*
 * Checks that one mixed list of filters is split into the query's fields by type.
 */
import { expect, it } from 'vitest';
import { archiveQueryOf } from './useArchive';

it('asks for all filters at once, each by its own kind', () => {
  const filter = (type: 'topics' | 'languages' | 'duration', value: string) => ({ type, value, label: value });
  // The value 7 is both a topic and a language here, so only the type separates them.
  const filters = [filter('duration', '1081'), filter('topics', '7'), filter('languages', '7'), filter('topics', '8')];
  expect(archiveQueryOf(filters, 'oldest')).toEqual({
    topicTags: ['7', '8'],
    languageId: '7',
    durationFilters: ['1081'],
    sortOrder: 'oldest',
  });
});
