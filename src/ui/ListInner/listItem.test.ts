/*
 * Pins down when an entry counts as checked and how a label is cut around a searched text.
 */
import { describe, expect, it } from 'vitest';
import { isItemChecked, splitHighlight } from './listItem';

describe('a checked entry', () => {
  // In the row with the empty value, 0 is passed over and there is no id or key, so the entry's
  // value becomes '' and does not equal '0'.
  it.each([
    ['not without being checkable', { id: 1, isChecked: true }, { activeItems: [1] }, false],
    ['by itself', { id: false, value: false, label: 'No', isChecked: true }, { isCheck: true, value: true }, true],
    ['by its key', { listKey: 'a', id: 'b' }, { isCheck: true, activeItems: ['a'] }, true],
    ['by its value', { listKey: 'a', id: 'b' }, { isCheck: true, activeItems: ['b'] }, true],
    ['active items are not converted', { listKey: '1' }, { isCheck: true, activeItems: [1] }, false],
    ['a chosen value is compared as text', { value: '0' }, { isCheck: true, value: 0 }, true],
    ['an empty value matches nothing given', { value: 0, label: 'None' }, { isCheck: true, value: 0 }, false],
    ['a value does not match the key', { listKey: 'a', id: 'b' }, { isCheck: true, value: 'a' }, false],
    ['a default value does', { listKey: 'a', id: 'b' }, { isCheck: true, defaultValue: 'a' }, true],
  ])('%s', (_name, item, choice, expected) => expect(isItemChecked(item, choice)).toBe(expected));
});

it('finds the searched text in a label, whatever its case and characters', () => {
  expect(splitHighlight('How rivers remember rivers', 'RIVERS')).toEqual(['How ', 'rivers', ' remember rivers']);
  // Put into a pattern unescaped, this text would make the RegExp constructor throw.
  expect(splitHighlight('What now? (part 2)', '? (')).toEqual(['What now', '? (', 'part 2)']);
  expect(splitHighlight('Rivers', 'lake')).toBeUndefined();
  // Entities are decoded before the search, so the parts hold the plain sign. A match at the very
  // end leaves an empty last part.
  expect(splitHighlight('Bread &amp; bridges', 'bridges')).toEqual(['Bread & ', 'bridges', '']);
});
