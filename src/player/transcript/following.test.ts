/*
 * Drives createFollowing without a screen, feeding it places, spoken indices and scroll events,
 * and collects the requested offsets in went. The setup's scrollTo reports its arrival at once;
 * say empties went before each run, so an expectation sees only the latest moves.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { createFollowing, type Following } from './following';

// Ten paragraphs of 100 below a list of languages of 60, seen through a window of 250.
const [ABOVE, PARAGRAPH, WINDOW] = [60, 100, 250];
/**
 * 1060 in all, so the furthest scroll is 1060 - 250 = 810.
 */
const HEIGHT = ABOVE + 10 * PARAGRAPH;

let following: Following;
const went: number[] = [];

const scroll = (y: number) =>
  following.takeScroll({
    contentOffset: { y },
    contentSize: { height: HEIGHT },
    layoutMeasurement: { height: WINDOW },
  });
const scrollByHand = (y: number) => {
  following.takeHand();
  scroll(y);
};
/** Where the list goes while these paragraphs are said, one after the other. */
const say = (...indices: number[]) => {
  went.length = 0;
  for (const index of indices) following.takeSpoken(index);
  return [...went];
};

beforeEach(() => {
  vi.useFakeTimers();
  following = createFollowing((y) => {
    went.push(y);
    scroll(Math.min(y, HEIGHT - WINDOW));
  });
  following.takeList({ y: ABOVE, height: HEIGHT - ABOVE });
  for (let index = 0; index < 10; index++)
    following.paragraphRefs.set(index, { y: index * PARAGRAPH, height: PARAGRAPH });
  return () => vi.useRealTimers();
});

test('it follows until a person scrolls it, and again once they leave the spoken paragraph at its place', () => {
  // -1 is ignored and the repeated 1 asks for nothing new.
  expect(say(0, -1, 1, 1)).toEqual([60, 160]);
  const follows = (y: number) => {
    scrollByHand(y);
    return say(2, 1).length > 0;
  };
  // Paragraph 1 spans 160 to 260 and counts as left at its place from 136 (24 above it) up to, but
  // not including, 260. Ending each round on 1 gives the next the same start.
  expect([0, 130, 140, 259, 260].map(follows)).toEqual([false, false, true, true, false]);

  // The last ones never reach the upper edge.
  following.follow();
  // 860 is asked for, but the list stops at 810; being at the end with the paragraph in view is
  // enough.
  expect(say(8)).toEqual([860]);
  scrollByHand(HEIGHT - WINDOW - 100);
  expect(say(9)).toEqual([]);
  scrollByHand(HEIGHT - WINDOW);
  expect(say(8)).toEqual([860]);
});

test('the list’s own way to a paragraph is no person’s scroll, until a hand ends it', () => {
  const slow = createFollowing((y) => went.push(y));
  following = slow;
  for (const index of [0, 5, 6]) slow.paragraphRefs.set(index, { y: index * PARAGRAPH, height: PARAGRAPH });
  expect(say(5)).toEqual([500]);
  // Neither near 500 nor by hand, so it passes for the way there and following goes on.
  scroll(100);
  expect(say(6)).toEqual([600]);
  scrollByHand(300);
  expect(say(0)).toEqual([]);
  slow.follow(5);
  expect(went).toEqual([500]);
});

test('a paragraph that has no place yet is gone to when it gets one, and again when it moves', () => {
  following.forget();
  expect(say(3)).toEqual([]);
  // 60 + 300 gives 360; moving the list to 100 then gives 400.
  following.paragraphRefs.set(3, { y: 300, height: PARAGRAPH });
  following.takeList({ y: 100, height: HEIGHT });
  expect(went).toEqual([360, 400]);
});
