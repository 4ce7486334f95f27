/*
 * Plays a series of presses through the toggling of filters and compares the labels that remain,
 * in their order.
 */
import { expect, it } from 'vitest';
import { type ActiveFilter, type FilterRow, type FilterType, toggleFilter } from './activeFilters';

const FRENCH: FilterRow = { value: '203', label: 'French', code: 'fr' };
const SPANISH: FilterRow = { value: '202', label: 'Spanish', code: 'es' };
/**
 * Shares its value with French on purpose: a comparison by value alone would take one for the
 * other.
 */
const TIDES: FilterRow = { value: '203', label: 'Tides' };

// In the second case the new language stands last, after the topic that was pressed later than the
// language it replaces.
it.each<[string, [FilterType, FilterRow][], string[]]>([
  [
    'a topic with the id of a language stands beside it',
    [
      ['topics', TIDES],
      ['languages', FRENCH],
    ],
    ['Tides', 'French'],
  ],
  [
    'one language takes the place of another',
    [
      ['languages', FRENCH],
      ['topics', TIDES],
      ['languages', SPANISH],
    ],
    ['Tides', 'Spanish'],
  ],
  [
    'a second press takes a filter away, and it alone',
    [
      ['topics', TIDES],
      ['languages', FRENCH],
      ['languages', FRENCH],
    ],
    ['Tides'],
  ],
])('%s', (_, presses, labels) => {
  let active: readonly ActiveFilter[] = [];
  // Each press works on the outcome of the one before, starting from no filters.
  for (const [type, row] of presses) active = toggleFilter(active, type, row).filters;
  expect(active.map(({ label }) => label)).toEqual(labels);
});
