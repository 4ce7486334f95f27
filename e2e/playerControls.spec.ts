import type { Locator, Page } from '@playwright/test';
import { enterAsGuest } from './enter';
import { expect, test } from './fixtures';
import { seePlaying } from './see';

const TALK = '71052';
const PHONE = { width: 390, height: 844 };

const video = (app: Page) => app.getByTestId('Player_HlsVideo');
const timeOf = (app: Page) => video(app).evaluate((element) => (element as HTMLVideoElement).currentTime);
const picture = (app: Page) => app.getByTestId('MiniPlayer_Video');
const bar = (app: Page) => app.getByTestId('MiniPlayer_Bar');
const page = (app: Page) => app.getByTestId('VideoScreen').locator('visible=true');
const widthOf = async (place: Locator) => Math.round((await place.boundingBox())?.width ?? 0);

/** At the pace of a hand, from the middle of `place`. */
async function drag(app: Page, place: Locator, by: { readonly x?: number; readonly y?: number }): Promise<void> {
  await hold(app, place, by);
  await app.mouse.up();
}

async function hold(app: Page, place: Locator, { x = 0, y = 0 }: { readonly x?: number; readonly y?: number }) {
  const box = await place.boundingBox();
  if (!box) throw new Error('nothing to drag');
  const from = { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  await app.mouse.move(from.x, from.y);
  await app.mouse.down();
  await app.mouse.move(from.x + x, from.y + y, { steps: 10 });
}

test.beforeEach(async ({ app }) => {
  await enterAsGuest(app);
  await app.evaluate((id) => window.__app.navigation.navigateToVideo(id, { startPlaying: false }), TALK);
  await app.getByTestId('VideoScreenPlayButton_Play').click();
  await seePlaying(video(app));
});

test('pulled down, a talk plays on above the tabs; a tap brings its page back, a drag to the side closes it', async ({
  app,
}) => {
  await drag(app, picture(app), { y: 60 });
  await expect.poll(() => widthOf(picture(app))).toBe(PHONE.width);
  // The finger that dragged has not tapped as well.
  await expect(app.getByTestId('Player_ControlsHide')).not.toBeInViewport({ ratio: 2 });
  await drag(app, picture(app), { y: 200 });
  await expect.poll(() => widthOf(picture(app))).toBe(120);
  await expect(bar(app)).toContainText('lighthouse');
  const tabs = await app.getByTestId('BottomTab').boundingBox();
  const place = await bar(app).boundingBox();
  expect((place?.y ?? 0) + (place?.height ?? 0)).toBeCloseTo(tabs?.y ?? -1, 0);

  await app.getByTestId('BottomTab_Library').click();
  await expect(page(app)).toHaveCount(0);
  await seePlaying(video(app));
  const before = await timeOf(app);
  await picture(app).click();
  await expect(page(app)).toBeVisible();
  await expect.poll(() => widthOf(picture(app))).toBe(PHONE.width);
  await seePlaying(video(app));
  expect(await timeOf(app)).toBeGreaterThan(before);

  await drag(app, picture(app), { y: 200 });
  await expect.poll(() => widthOf(picture(app))).toBe(120);
  await drag(app, app.getByTestId('MiniPlayer_Title'), { x: 60 });
  await expect(bar(app)).toBeVisible();
  await drag(app, app.getByTestId('MiniPlayer_Title'), { x: 120 });
  await expect(video(app)).toHaveCount(0);
  await expect(page(app)).toBeVisible();
});
