/*
 * Checks the cues made from the real clip and texts: no language lacks a line, and cues stay in
 * order without overlapping when the clip repeats to fill a longer talk.
 */
import { expect, test } from 'vitest';
import { LANGUAGES } from '../catalogue/languages';
import { clip, cues, SUBTITLE_LANGUAGES, webvtt } from './clip';

test('subtitles exist in every language of the catalogue and last as long as the talk', () => {
  expect([...SUBTITLE_LANGUAGES].sort()).toEqual(LANGUAGES.map(([, code]) => code).sort());
  for (const language of SUBTITLE_LANGUAGES) {
    const texts = cues(language, clip.durationSec).map((cue) => cue.text);
    expect(texts.filter(Boolean), language).toHaveLength(clip.cues.length);
  }
  const long = cues('de', 200);
  expect(long.at(-1)?.startMs).toBeLessThan(200_000);
  expect(
    long.every((cue, index) => cue.endMs > cue.startMs && cue.endMs <= (long[index + 1]?.startMs ?? Infinity)),
  ).toBe(true);
  // 4000 seconds reach past the hour, so the hours in the timestamp are tested as well.
  expect(webvtt('fr', 4000)).toContain('\n01:00:01.200 --> 01:00:05.214\nRespirez');
});
