import { expect, test } from 'vitest';
import { placeSubtitle, type Surroundings } from './subtitlePlace';

const inPage = { topRow: 42, playButton: 60, timeRow: 54 };
const inFullScreen = { topRow: 42, playButton: 80, timeRow: 54 };
const [ONE_LINE, TWO_LINES] = [34, 56];

test.each<[string, number, Partial<Surroundings> & { pictureHeight: number }, number, boolean, boolean?]>([
  ['at the lower edge', ONE_LINE, { pictureHeight: 219 }, 16, false],
  ['above the dubbed voice’s pill', ONE_LINE, { pictureHeight: 219, pill: 48 }, 56, false],
  ['lower where the picture ends', 150, { pictureHeight: 203, pill: 48 }, 45, false],
  ['above the time row', ONE_LINE, { pictureHeight: 203, controls: inPage }, 46, true],
  ['above the time row in full screen', TWO_LINES, { pictureHeight: 390, controls: inFullScreen }, 46, true],
  ['in front of the seek bar, below the play button', TWO_LINES, { pictureHeight: 219, controls: inPage }, 16, true],
  ['behind the seek bar', TWO_LINES, { pictureHeight: 219, controls: inPage, isScrubbing: true }, 16, false],
  ['pale behind the play button that it reaches', 100, { pictureHeight: 203, controls: inPage }, 16, false, true],
])('a subtitle stands %s', (_name, height, surroundings, bottom, isInFront, isPale = false) => {
  const around = { pill: 0, controls: undefined, isScrubbing: false, ...surroundings };
  expect(placeSubtitle(height, around)).toEqual({ bottom, isInFront, isPale });
});
