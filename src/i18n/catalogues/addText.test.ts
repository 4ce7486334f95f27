/*
 * Tries the catalogue functions on the JSON files beside it and on a small made-up catalogue, and
 * writes nothing back.
 */
import { readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { expect, test } from 'vitest';
import { format, withText } from './addText';

test('a new text changes one line of each catalogue and shows in English until it is translated', () => {
  for (const name of readdirSync(import.meta.dirname).filter((file) => file.endsWith('.json'))) {
    const before = readFileSync(path.join(import.meta.dirname, name), 'utf8');
    // Formatting must give back each file unchanged, or one new text would also alter lines that
    // have nothing to do with it.
    expect(format(JSON.parse(before)), name).toBe(before);
    const lines = format(withText(JSON.parse(before), 'settings.brandNew', '')).split('\n');
    // A line that was the last of its group gains a comma when another follows, so commas at line
    // ends don't count.
    const others = new Set(before.split('\n').map((line) => line.replace(/,$/, '')));
    expect(lines.filter((line) => !others.has(line.replace(/,$/, '')))).toEqual(['    "brandNew": ""']);
  }
});

test('a text replaces no other text and no group', () => {
  const catalogue = { settings: { title: 'Settings' } };
  expect(withText(catalogue, 'a.b.c', 'New')).toEqual({ ...catalogue, a: { b: { c: 'New' } } });
  for (const key of ['settings', 'settings.title', 'settings.title.more']) {
    expect(() => withText(catalogue, key, 'New')).toThrow();
  }
});
