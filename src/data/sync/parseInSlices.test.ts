import { expect, test } from 'vitest';
import { parseInSlices } from './parseInSlices';
import { TextList } from './textList';

const rows = (count: number) =>
  Array.from({ length: count }, (_, index) => ({
    id: String(index),
    title: `"Quotes", a backslash \\ and }]{[, é😀 ${'x'.repeat(index % 7)}\\`,
    streams: { fr: ['a', { b: null }] },
    duration: index / 7,
  }));

const withPlainLists = (value: unknown) =>
  JSON.parse(JSON.stringify(value, (_, each) => (each instanceof TextList ? [...each] : each)));

/** As a network brings it, cut anywhere. */
const inParts = (text: string) => text.match(/[\s\S]{1,70001}/g) ?? [];

test.each([0, 2])('a large text is read as by the engine, indented by %i', async (indent) => {
  const payload = {
    changes: {
      videos: { created: rows(6000), updated: [], deleted: ['1', '2'] },
      'a "name"': { created: [[], {}, 1, null, 'x'], other: 5 },
      empty: {},
    },
    timestamp: 1_766_000_000_000,
  };
  const text = JSON.stringify(payload, null, indent);
  expect(text.length).toBeGreaterThan(500_000);
  expect(withPlainLists(await parseInSlices(inParts(text)))).toEqual(payload);
});

test.each([
  ['cut', (text: string) => text.slice(0, -30)],
  ['cut in a text', (text: string) => text.slice(0, text.indexOf('Quotes', 300_000))],
  ['followed by more', (text: string) => `${text}}`],
  ['without a comma', (text: string) => text.replace('},{', '}{')],
  ['with a comma too many', (text: string) => text.replace(']}}', ',]}}')],
  ['with a wrong word', (text: string) => text.replace('null', 'nil')],
  ['no JSON', (text: string) => `<html>${text}`],
])('a text %s is refused', async (_, spoil) => {
  const text = JSON.stringify({ changes: { videos: { created: rows(6000) } }, timestamp: 1 });
  await expect(parseInSlices(inParts(spoil(text)))).rejects.toThrow(SyntaxError);
});
