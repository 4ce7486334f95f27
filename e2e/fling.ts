import type { Page } from '@playwright/test';

interface Distance {
  readonly x: number;
  readonly y: number;
}

const FRAME_MS = 16;

/**
 * A quick drag, or a slow one when it takes more frames. It states the time of each event, so that its speed is the same
 * on a busy machine.
 */
export async function fling(page: Page, from: Distance, by: Distance, frames = 4): Promise<void> {
  const session = await page.context().newCDPSession(page);
  const start = Date.now();
  const send = (type: 'mouseMoved' | 'mousePressed' | 'mouseReleased', frame: number) => {
    const part = Math.min(Math.max(frame, 0), frames) / frames;
    return session.send('Input.dispatchMouseEvent', {
      type,
      x: from.x + by.x * part,
      y: from.y + by.y * part,
      button: frame < 0 ? 'none' : 'left',
      buttons: frame < 0 ? 0 : 1,
      clickCount: 1,
      timestamp: (start + frame * FRAME_MS) / 1000,
    });
  };
  await send('mouseMoved', -1);
  await send('mousePressed', 0);
  for (let frame = 1; frame <= frames; frame += 1) await send('mouseMoved', frame);
  await send('mouseReleased', frames + 0.5);
  await session.detach();
  // Else what is done next would happen before the end of the drag.
  await page.waitForTimeout(Math.max(0, start + (frames + 1) * FRAME_MS - Date.now()));
}

/** The same by a finger, which a browser may take for scrolling. The page must have been opened with `hasTouch`. */
export async function swipe(page: Page, from: Distance, by: Distance, frames = 8): Promise<void> {
  // Stays attached: its end would give a page that is offline its network back.
  const session = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: Distance[]) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints });
  await touch('touchStart', from);
  for (let frame = 1; frame <= frames; frame += 1) {
    await page.waitForTimeout(FRAME_MS);
    await touch('touchMove', { x: from.x + (by.x * frame) / frames, y: from.y + (by.y * frame) / frames });
  }
  await touch('touchEnd');
}
