/*
 * Checks with plain numbers which drags the podcast player claims, in the bar and on the page, and
 * from what distance the page collapses.
 */
import { expect, it } from 'vitest';
import type { PlayerMode } from '@/player/playerMode';
import { shouldClaimAudioSwipe, shouldLiveCollapseAudioPage } from './audioSwipeRules';

const AT_REST = { isSeeking: false, pageScrollAtTop: true };

// More than 15 px is needed, so 15 is still a press and -16 a drag. On the page 16 down beats 15
// aside but loses to 17.
it.each<[string, PlayerMode, number, number, Partial<typeof AT_REST>, boolean]>([
  ['a press that strays a little', 'mini', 15, 15, {}, false],
  ['the bar, to any side', 'mini', -16, 0, {}, true],
  ['the page, down', 'normal', 15, 16, {}, true],
  ['the page, more aside than down', 'normal', 17, 16, {}, false],
  ['the page, up', 'normal', 0, -60, {}, false],
  ['the thumb of the seek bar', 'normal', 0, 60, { isSeeking: true }, false],
  ['a description that was scrolled', 'normal', 0, 60, { pageScrollAtTop: false }, false],
])('a drag belongs to the player or not: %s', (_name, mode, dx, dy, more, expected) => {
  expect(shouldClaimAudioSwipe({ mode, dx, dy, ...AT_REST, ...more })).toBe(expected);
});

it('the page docks under the finger from three tenths of the screen on', () => {
  // 0.3 of 800 is 240, and the bound itself already counts.
  expect([239, 240].map((dy) => shouldLiveCollapseAudioPage(dy, 800))).toEqual([false, true]);
});
