import { expect, test } from 'vitest';
import { createPositionClock } from './positionClock';
import { findActiveCue, parseWebVTT } from './webvtt';

const read = (block: string) =>
  parseWebVTT(`WEBVTT\n\n${block}`).map(({ startMs, endMs, text }) => [startMs, endMs, text]);

test.each([
  ['minutes alone', '00:01.000 --> 00:02.500\na', [[1_000, 2_500, 'a']]],
  ['hours, a name and settings', 'intro\n01:00:01.000\t-->  01:00:02.000 line:0\na', [[3_601_000, 3_602_000, 'a']]],
  ['an hour on one side only', '00:01.000 --> 00:00:02.000\na\n\n00:00:01.000 --> 00:02.000\na', []],
  ['times in another form', '0:00:01.000 --> 0:00:02.000\na\n\n00:01,000 --> 00:02,000\na', []],
  ['no length', '00:01.000 --> 00:01.000\na', []],
  [
    'markup around words, and nothing but markup',
    '00:01.000 --> 00:02.000\n<b>a</b>\n\n00:01.000 --> 00:02.000\n<i> </i>',
    [[1_000, 2_000, 'a']],
  ],
  [
    'references, each read once',
    '00:01.000 --> 00:02.000\n&amp;lt; &lt;&nbsp;&#128075;&#9999999; &copy;',
    [[1_000, 2_000, '&lt; < 👋&#9999999; &copy;']],
  ],
  ['a note that holds cues', 'NOTE\n00:01.000 --> 00:02.000\na\n00:03.000 --> 00:04.000\nb', []],
  [
    'blanks on the line between two cues',
    '00:01.000 --> 00:02.000\na\n \t\n00:03.000 --> 00:04.000\nb',
    [
      [1_000, 2_000, 'a'],
      [3_000, 4_000, 'b'],
    ],
  ],
  [
    'no empty lines, numbered, one of the times in another form',
    '1\n00:01.000 --> 00:02.000\na\n1984\nb\n2\n00:03,000 --> 00:04,000\nc\n3\n00:05.000 --> 00:06.000\n3 --> 2\n7',
    [
      [1_000, 2_000, 'a\n1984\nb'],
      [5_000, 6_000, '3 --> 2\n7'],
    ],
  ],
  [
    'line ends of every kind',
    '00:01.000 --> 00:02.000\r\na\r\nb\r\r00:03.000 --> 00:04.000\rc',
    [
      [1_000, 2_000, 'a\nb'],
      [3_000, 4_000, 'c'],
    ],
  ],
  [
    'order',
    '00:03.000 --> 00:04.000\nb\n\n00:01.000 --> 00:02.000\na',
    [
      [1_000, 2_000, 'a'],
      [3_000, 4_000, 'b'],
    ],
  ],
])('a file with %s', (_name, block, cues) => {
  expect(read(block)).toEqual(cues);
});

test('no file holds up the app', () => {
  const times = '00:01.000 --> 00:02.000';
  const bodies = ['<', '<a', '&#1', '\n ', ' ', '1:', '-->'];
  const slowest = bodies.map((part) => {
    const begunAt = performance.now();
    read(`${times}\n${part.repeat(60_000)}x`);
    return performance.now() - begunAt;
  });
  // In linear time each takes a few hundredths of a second; in square time, several whole ones.
  expect(Math.max(...slowest)).toBeLessThan(1_000);
});

test('the cue that began last shows, from its start until just before its end', () => {
  const cues = parseWebVTT(
    ['00:01.000 --> 00:10.000\nlong', '00:02.000 --> 00:03.000\nfirst', '00:02.000 --> 00:03.000\nsecond'].join('\n\n'),
  );
  const shown = [999, 1_000, 2_000, 2_999, 3_000].map((timeMs) => findActiveCue(cues, timeMs)?.text);
  expect(shown).toEqual([undefined, 'long', 'second', 'second', undefined]);
});

test('between two reports the position goes on at the speed of the talk, for a second at most', () => {
  const positionAt = createPositionClock(10_000, 0, 100);
  const at = (nowMs: number, rate = 1, isPaused = false, reportedMs = 10_000) =>
    positionAt({ reportedMs, nowMs, rate, isPaused });
  expect([at(500), at(500, 2), at(3_000), at(3_000, 2)]).toEqual([10_500, 11_000, 11_000, 12_000]);
  expect([at(3_100, 1, true), at(3_200)]).toEqual([10_000, 10_100]);
  // A report that was made up to a look ago, and a seek.
  expect([at(3_400, 1, false, 10_250), at(3_500, 1, false, 10_250)]).toEqual([10_300, 10_400]);
  expect([at(3_600, 1, false, 20_000), at(3_700, 2, false, 20_000)]).toEqual([20_000, 20_200]);
});
