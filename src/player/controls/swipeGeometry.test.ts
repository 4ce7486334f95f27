/*
 * Checks the swipe rules with plain numbers, without rendering anything: where the picture stands,
 * how it follows a finger, and what a release means inline, as mini player and in full screen.
 * Most cases share one phone of 400 by 800, whose distances give a threshold of 90 both ways.
 */
import { expect, test, vi } from 'vitest';
import {
  clampInlineDragX,
  closeFullscreenToBack,
  commitThreshold,
  computeMorphFrames,
  glide,
  morphProgressForDrag,
  morphTransformAt,
  resolveFullscreenRelease,
  resolveSwipeGestureEnabled,
  resolveSwipeRelease,
  type SwipeReleaseInput,
  verticalPath,
} from './swipeGeometry';

const PHONE = { windowWidth: 400, windowHeight: 800, headerHeight: 50, tabsHeight: 80, isRTL: false };
/**
 * From centre to centre: the mini frame's is at 652.5 + 33.75 = 686.25, the inline frame's at 50 +
 * 112.5 = 162.5.
 */
const PATH = 523.75;

test('the picture shrinks from its place under the header onto the start of the bar', () => {
  const frames = computeMorphFrames(PHONE);
  expect(frames.inline).toEqual({ x: 0, y: 50, width: 400, height: 225 });
  // The upper edge is 800 - 80 - 67.5 = 652.5, so the box ends where the tabs begin.
  expect(frames.mini).toEqual({ x: 0, y: 652.5, width: 120, height: 67.5 });
  expect(verticalPath(frames)).toBe(PATH);
  // The centres lie at 60 and 200 across, hence -140. The scale is 120 / 400, but 1 + (0.3 - 1) is
  // not exactly 0.3 in floating point.
  const atEnd = { translateX: -140, translateY: PATH, scale: expect.closeTo(0.3) };
  expect(morphTransformAt(0.5, frames)).toEqual({ translateX: -70, translateY: 261.875, scale: 0.65 });
  expect(morphTransformAt(1.5, frames)).toEqual(atEnd);
  expect(morphTransformAt(-1, frames).scale).toBe(1);

  const mirrored = computeMorphFrames({ ...PHONE, isRTL: true });
  expect(mirrored.mini.x).toBe(280);
  expect(morphTransformAt(1, mirrored)).toEqual({ ...atEnd, translateX: 140 });
  // 100 - 80 - 67.5 would be -47.5, above the screen, so it is held at 0.
  expect(computeMorphFrames({ ...PHONE, windowHeight: 100 }).mini.y).toBe(0);
});

test('the picture follows the finger between its two places only', () => {
  // Half of the way, whatever its sign: 400 would give 200 and is cut to 90, while 100 and -100
  // both give 50.
  expect([400, 100, -100, 0].map(commitThreshold)).toEqual([90, 50, 50, 0]);
  expect(morphProgressForDrag('normal', PATH / 2, PATH)).toBe(0.5);
  expect(morphProgressForDrag('mini', -PATH / 2, PATH)).toBe(0.5);
  expect(morphProgressForDrag('normal', -50, PATH)).toBe(0);
  // Without a way to go there is nothing to divide by, and each mode keeps its resting place.
  expect([morphProgressForDrag('normal', 9, 0), morphProgressForDrag('mini', 9, 0)]).toEqual([0, 1]);
  expect([clampInlineDragX(-30, false), clampInlineDragX(-30, true), clampInlineDragX(30, false)]).toEqual([
    0, -30, 30,
  ]);
  expect(resolveSwipeGestureEnabled(true, true)).toEqual({ inline: false, fullscreen: false });
  expect(resolveSwipeGestureEnabled(true, false)).toEqual({ inline: false, fullscreen: true });
  expect(resolveSwipeGestureEnabled(false, false)).toEqual({ inline: true, fullscreen: false });
});

/**
 * `hasNext` stays undefined unless a case sets it, and that counts as having a next one: only
 * false turns 'next' into 'revert'.
 */
const release = (input: Partial<SwipeReleaseInput>) =>
  resolveSwipeRelease({ mode: 'normal', axis: 'x', dx: 0, dy: 0, width: 400, path: PATH, ...input });

// The threshold itself already counts, so -89 reverts and -90 doesn't. A path of 120 lowers it to
// 60, and a width of 0 to 0, where even a finger that hasn't moved commits.
test.each([
  [{ dx: -89 }, 'revert'],
  [{ dx: -90 }, 'next'],
  [{ dx: -90, hasNext: false }, 'revert'],
  [{ dx: 90 }, 'closeBack'],
  [{ dx: 0, width: 0 }, 'closeBack'],
  [{ mode: 'mini', dx: 90 }, 'close'],
  [{ mode: 'mini', dx: -90 }, 'close'],
  [{ axis: 'y', dy: 90 }, 'toMini'],
  [{ axis: 'y', dy: -200 }, 'revert'],
  [{ axis: 'y', dy: 59, path: 120 }, 'revert'],
  [{ axis: 'y', dy: 60, path: 120 }, 'toMini'],
  [{ mode: 'mini', axis: 'y', dy: -90 }, 'toInline'],
  [{ mode: 'mini', axis: 'y', dy: 200 }, 'revert'],
] as const)('a release at %o means %s', (input, expected) => expect(release(input)).toBe(expected));

// Equal distances are judged as vertical, so 50 and 50 fall short of 90 downwards and mean
// nothing.
test.each([
  [0, -90, 'exitInline'],
  [0, 90, 'toMini'],
  [50, 50, 'none'],
  [100, 20, 'close'],
  [-100, 20, 'next'],
  [89, 0, 'none'],
])('in full screen %i to the right and %i down means %s', (dx, dy, expected) =>
  expect(resolveFullscreenRelease(dx, dy, 90)).toBe(expected),
);

test('closing from full screen leaves it first', () => {
  const calls: string[] = [];
  // Keeps the callback without running it, so the test can see that only the exit has happened by
  // then.
  const schedule = vi.fn();
  const handlers = {
    exitFullscreen: (mode: string) => calls.push(mode),
    unmountPlayer: () => calls.push('unmount'),
    goBack: () => calls.push('back'),
  };
  closeFullscreenToBack(handlers, 1000, schedule);
  expect(calls).toEqual(['normal']);
  const [run, delayMs] = schedule.mock.calls[0] ?? [];
  run();
  expect([...calls, delayMs]).toEqual(['normal', 'unmount', 'back', 1000]);
});

test('the picture never sets out before its time, nor goes too far', () => {
  // The two halves mirror each other: 0.25 gives 2 × 0.0625 = 0.125, and 0.75 gives 1 - 0.125 =
  // 0.875.
  const parts = [-0.2, 0, 0.25, 0.5, 0.75, 1];
  expect(parts.map(glide)).toEqual([0, 0, 0.125, 0.5, 0.875, 1]);
});
