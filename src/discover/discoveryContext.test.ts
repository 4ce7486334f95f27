/*
 * Checks the text that tells how a talk was found, running filters and words through both steps
 * from filter list to finished string.
 */
import { expect, it } from 'vitest';
import { discoveryContext, discoveryOf } from './discoveryContext';
import type { ActiveFilter } from './filters/activeFilters';

const science: ActiveFilter = { type: 'topics', value: '7', label: 'Science' };
const art: ActiveFilter = { type: 'topics', value: '8', label: 'Art' };
const spanish: ActiveFilter = { type: 'languages', value: '202', label: 'Spanish', originalCode: 'es' };
const short: ActiveFilter = { type: 'duration', value: '180-360', label: '3-6 min' };

// The last row picks a duration first and a topic last, yet the parts come out in their fixed
// order. Its query also shows that a semicolon goes in unescaped.
it.each<[string, readonly ActiveFilter[], string]>([
  ['', [], 'Discover'],
  ['ocean', [science], 'Search: [topics:Science;query:ocean]'],
  ['', [spanish], 'Search: [;language:es]'],
  ['a;b', [short, science, spanish, art], 'Search: [topics:Science,Art;language:es;duration:180-360;query:a;b]'],
])('the way to a talk: "%s", %o', (query, filters, context) => {
  expect(discoveryContext(discoveryOf(filters, query))).toBe(context);
});
