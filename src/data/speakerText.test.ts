/*
 * Pins how talk speakers are joined into one line and how titles become slugs, odd input included.
 */
import { expect, test } from 'vitest';
import { parseSpeakerList, slugify } from './speakerText';

test('speakers in one line', () => {
  const of = (...names: string[]) =>
    parseSpeakerList({ speakerList: names.map((name) => ({ name })), speakerName: 'S' });
  expect([of('A'), of('A', 'B'), of('A', 'B', 'C'), of()]).toEqual(['A', 'A and B', 'A, B and C', 'S']);
  expect([parseSpeakerList(undefined), parseSpeakerList({})]).toEqual(['', '']);
});

// In the last row the no-break space counts as whitespace and becomes a hyphen, while the accented
// letter is dropped.
test.each([
  ['Hello & World!', 'hello-and-world'],
  ['  --A  B--  ', 'a-b'],
  ['Café\u00a0No_1', 'caf-no_1'],
])('the slug of %j', (title, slug) => expect(slugify(title)).toBe(slug));
