import type { Locator, Page } from '@playwright/test';
import { expect } from './fixtures';

interface Way {
  readonly x?: number;
  readonly y?: number;
}

/** Waits for it: what has just been drawn may not be laid out yet. */
export async function boxOf(place: Locator) {
  let box = await place.boundingBox();
  await expect
    .poll(async () => {
      box = await place.boundingBox();
      return box !== null;
    })
    .toBe(true);
  if (!box) throw new Error('not on the screen');
  return box;
}

/** At the pace of a hand, from the middle of `place`. */
export async function drag(app: Page, place: Locator, by: Way): Promise<void> {
  await hold(app, place, by);
  await app.mouse.up();
}

export async function hold(app: Page, place: Locator, { x = 0, y = 0 }: Way): Promise<void> {
  const box = await boxOf(place);
  const from = { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  await app.mouse.move(from.x, from.y);
  await app.mouse.down();
  await app.mouse.move(from.x + x, from.y + y, { steps: 10 });
}
