/*
 * Pins down the pure helpers behind the cards: how a drag is judged, how far a card fades, and how
 * labels, titles, topics and row keys are made. Most cases sit right at a limit, so moving a
 * threshold by one step shows up here.
 */
import { afterEach, expect, test } from 'vitest';
import type { VideoRecord } from '@/data/queries/videos';
import { inOwnDirection } from '@/i18n/inOwnDirection';
import { setAppLocale } from '@/i18n/locale';
import { APP_WIDTH } from '@/ui/metrics';
import { cardLabel, itemKey, shortenTitle, withTopicFirst } from './card';
import { fadeRange, judgeDrag } from './swipe';

// The locale is shared by the tests, and one of them switches to Arabic; English labels are
// expected elsewhere.
afterEach(() => setAppLocale('en'));

test('a drag removes beyond 70 % of the width or when it is fast, opens beyond 10 %, else springs back', () => {
  // The limits themselves do not count as passed: -0.7 still opens, -0.1 closes and a speed of -4
  // does not remove. Positive travel closes however fast it is.
  const cases: [part: number, speed: number, outcome: string][] = [
    [-0.71, 0, 'remove'],
    [-0.7, 0, 'open'],
    [-0.03, -4.1, 'remove'],
    [-0.5, -4, 'open'],
    [-0.1, 0, 'close'],
    [0.2, 5, 'close'],
  ];
  for (const [part, speed, outcome] of cases) expect(judgeDrag({ travel: part * APP_WIDTH, speed })).toBe(outcome);
});

test('every card has a way to fade, whatever its title', () => {
  const range = (length: number) => fadeRange({ hasTopics: true, title: 'x'.repeat(length) });
  // 24 and 25, like 124 and 125, lie on either side of a step of 10; past that the range stays at
  // 200.
  expect([24, 25, 124, 125, 400, 0].map(range)).toEqual([130, 140, 190, 200, 200, 122]);
  expect(fadeRange({ hasTopics: true, title: 'x', smallThumb: true })).toBe(97);
});

test('a screen reader hears the talk, how much of it was watched, and what of it is on the device', () => {
  // The entity in the title must come out decoded, and 812 seconds are 13 * 60 + 32, read as
  // 13:32.
  const talk = { title: 'Salt &amp; tide', video: { speakerName: 'Ines Marrow' } as VideoRecord, duration: 812 };
  const name = 'Salt & tide, Ines Marrow';
  expect(cardLabel(talk)).toBe(`${name}, 13:32`);
  // Half of 812 is 406 seconds, or 6:46. The percentage is cut and not rounded: 42.9 gives 42.
  expect(cardLabel({ ...talk, progress: 0.5, downloadProgress: 0.429 })).toBe(
    `${name}, 6:46 / 13:32, Downloading: 42%`,
  );
  expect(cardLabel({ ...talk, downloadProgress: 1, downloadSize: '12.3 MB' })).toBe(`${name}, 13:32, 12.3 MB`);
  expect(cardLabel({ title: 'An episode' })).toBe('An episode');
});

test('the wanted topic comes first, the others keep their order', () => {
  const topics = ['Art', 'SCIENCE', 'Space'].map((name) => ({ name }));
  const names = (wanted?: string) => withTopicFirst(topics, wanted).map(({ name }) => name);
  // Matching ignores case, but the name keeps its own spelling.
  expect(names('science')).toEqual(['SCIENCE', 'Art', 'Space']);
  expect([withTopicFirst(topics, 'art'), withTopicFirst(topics, 'food'), withTopicFirst(topics, undefined)]).toEqual([
    topics,
    topics,
    topics,
  ]);
});

test('titles in a row, and texts of another script than the interface', () => {
  expect([shortenTitle('x'.repeat(40)), shortenTitle('x'.repeat(41))]).toEqual([
    'x'.repeat(40),
    `${'x'.repeat(40)}...`,
  ]);
  // The emoji takes two UTF-16 units, the 40th and 41st. A plain cut at 40 would leave half of it,
  // so it goes as a whole.
  expect(shortenTitle(`${'x'.repeat(39)}🌊 and the tide`)).toBe(`${'x'.repeat(39)}...`);
  expect(inOwnDirection('12.3 MB')).toBe('12.3 MB');
  setAppLocale('ar');
  // Latin text gets isolating marks in an Arabic interface; Arabic text and bare digits stay as
  // they are.
  expect([inOwnDirection('12.3 MB'), inOwnDirection('بحر'), inOwnDirection('12')]).toEqual([
    '\u206812.3 MB\u2069',
    'بحر',
    '12',
  ]);
});

test('a row is bound to its item and its place', () => {
  // The index is part of the key, so an item that stands in a list twice still gets two keys.
  expect([itemKey({ id: 7 }, 0), itemKey({ videoId: 'v' }, 1), itemKey('12', 2), itemKey(null, 3)]).toEqual([
    '_7_0_',
    '_v_1_',
    '_12_2_',
    '_?_3_',
  ]);
});
