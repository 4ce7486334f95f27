import type { Locator, Page } from '@playwright/test';
import { enterAsGuest } from './account';
import { boxOf, drag, hold } from './drag';
import { expect, test } from './fixtures';
import { seePlaying } from './see';

const TALK = '71052';
const PHONE = { width: 390, height: 844 };

const video = (app: Page) => app.getByTestId('Player_HlsVideo');
const timeOf = (app: Page) => video(app).evaluate((element) => (element as HTMLVideoElement).currentTime);
const picture = (app: Page) => app.getByTestId('MiniPlayer_Video');
const bar = (app: Page) => app.getByTestId('MiniPlayer_Bar');
const controls = (app: Page) => app.getByTestId('Player_Controls');

const widthOf = async (place: Locator) => Math.round((await boxOf(place)).width);
const heightOf = async (place: Locator) => Math.round((await boxOf(place)).height);

const seesPage = (app: Page) =>
  expect.poll(() => app.evaluate(() => window.__app.navigation.getCurrentRoute()?.name === 'VideoScreen'));

/**
 * They go by themselves, on a busy machine before the test has used them: `use` is tried until it succeeds. A press gets
 * longer than they stay: one that was done and not yet answered would be done twice.
 */
async function withControls(app: Page, use: () => Promise<void>): Promise<void> {
  await expect(async () => {
    if (await app.getByTestId('Player_ControlsShow').count()) await picture(app).click({ position: { x: 40, y: 40 } });
    await use();
  }).toPass();
}

/** Until somebody has seen the seek bar, and it answers. */
const NOTICED_MS = 600;

/** From now on it goes only as far as a test lets it: a busy machine taps as soon after the controls have come as any. */
async function stopClock(app: Page): Promise<void> {
  await app.clock.install();
  await app.clock.pauseAt(Date.now() + 10_000); // it can't go back
}

/** By the back button. Returns the milliseconds until the picture stands in its page. */
const leaveFullscreen = (app: Page) =>
  app.evaluate(
    () =>
      new Promise<number>((resolve) => {
        const start = performance.now();
        const look = () => {
          const { height = 0 } =
            document.querySelector('[data-testid="MiniPlayer_Video"]')?.getBoundingClientRect() ?? {};
          if (height < innerHeight / 2) resolve(performance.now() - start);
          else requestAnimationFrame(look);
        };
        window.__platform.pressBack();
        look();
      }),
  );

/** The most of the seek bar that is red in any frame of the next second. */
const watchPlayedPart = (app: Page) =>
  app.evaluate(
    () =>
      new Promise<number>((resolve) => {
        let most = 0;
        const end = performance.now() + 1_000;
        const look = () => {
          const track = document.querySelector('[data-testid="ControlsSlider"]')?.firstElementChild;
          const [all, played] = [track, track?.firstElementChild].map((part) => part?.getBoundingClientRect());
          if (all?.width && played) most = Math.max(most, (played.right - all.left) / all.width);
          if (performance.now() < end) requestAnimationFrame(look);
          else resolve(most);
        };
        look();
      }),
  );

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
  await expect(controls(app)).toHaveCSS('opacity', '0');
  await drag(app, picture(app), { y: 200 });
  await expect.poll(() => widthOf(picture(app))).toBe(120);
  await expect(bar(app)).toContainText('lighthouse');
  const [tabs, place] = [await boxOf(app.getByTestId('BottomTab')), await boxOf(bar(app))];
  expect(place.y + place.height).toBeCloseTo(tabs.y, 0);

  await app.getByTestId('BottomTab_MyLibrary').click();
  await seesPage(app).toBe(false);
  await seePlaying(video(app));
  const before = await timeOf(app);
  await picture(app).click();
  await seesPage(app).toBe(true);
  await expect.poll(() => widthOf(picture(app))).toBe(PHONE.width);
  await seePlaying(video(app));
  expect(await timeOf(app)).toBeGreaterThan(before);

  await drag(app, picture(app), { y: 200 });
  await expect.poll(() => widthOf(picture(app))).toBe(120);
  const title = app.getByTestId('MiniPlayer_Title');
  await drag(app, title, { x: 60 });
  await expect.poll(async () => (await boxOf(bar(app))).x).toBe(0);
  expect(await widthOf(picture(app))).toBe(120);
  // A finger that the system takes away releases nothing.
  await hold(app, title, { x: 120 });
  await title.dispatchEvent('pointercancel', { pointerId: 1, pointerType: 'mouse', bubbles: true });
  await expect.poll(async () => (await boxOf(bar(app))).x).toBe(0);
  await app.mouse.up();
  await seePlaying(video(app));
  await drag(app, title, { x: 120 });
  await expect(video(app)).toHaveCount(0);
  await seesPage(app).toBe(true);
});

test('a tap brings the controls for a while; a drag of the seek bar outlasts them', async ({ app }) => {
  const seekBar = app.getByTestId('ControlsSlider');
  const { width } = await boxOf(seekBar);
  await stopClock(app);
  await picture(app).click({ position: { x: 40, y: 40 } });
  await app.clock.runFor(NOTICED_MS);
  await hold(app, seekBar, { x: -width / 4 });
  await app.clock.resume();
  await expect(app.getByTestId('ControlsCurrentTime')).toHaveText(/^2:/);
  await expect(controls(app)).toHaveCSS('opacity', '0');
  await app.mouse.move(PHONE.width / 2 + width / 4, 300, { steps: 10 });
  await app.mouse.up();
  await expect.poll(() => timeOf(app)).toBeGreaterThan(684 * 0.7);

  // Where the play button stands unseen.
  await picture(app).click();
  await expect(controls(app)).toHaveCSS('opacity', '1');
  await seePlaying(video(app));
  await withControls(app, () => app.getByTestId('ControlsPlayPause').click({ timeout: 5_000 }));
  const before = await timeOf(app);
  await seekBar.press('ArrowLeft');
  await expect.poll(() => timeOf(app)).toBeLessThan(before - 9);
  await expect(seekBar).toHaveAttribute('aria-valuetext', /^8:\d\d \/ 11:24$/);

  await withControls(app, () => app.getByTestId('ControlsPlayPause').click({ timeout: 5_000 }));
  await seekBar.blur();
  await expect(controls(app)).toHaveCSS('opacity', '0');
  await expect(app.getByLabel('Hide player controls')).toHaveCount(0);
  await seekBar.focus();
  await expect(controls(app)).toHaveCSS('opacity', '1');
});

test('full screen turns the device and gives it back, also when the talk closes there', async ({ app }) => {
  const device = () =>
    app.evaluate(() => {
      const last = (operation: string) => window.__platform.calls.findLast((call) => call.operation === operation);
      const [bar] = last('setNavigationBar')?.arguments ?? [];
      return [last('lock')?.arguments[0], (bar as { hidden?: boolean }).hidden];
    });
  const enlarge = async () => {
    await withControls(app, () => app.getByTestId('ControlsMaximize').click({ timeout: 5_000 }));
    await expect.poll(() => heightOf(picture(app))).toBe(PHONE.height);
    expect(await device()).toEqual(['landscape-left', true]);
  };
  const mostPlayed = watchPlayedPart(app);
  await enlarge();
  expect(await mostPlayed).toBeLessThan(0.1);
  // The page behind is out of reach.
  await app.keyboard.press('Tab');
  await expect(picture(app).locator(':focus')).toHaveCount(1);
  // This device had not turned, so there is no second to wait for. A busy machine may take it now and then.
  await expect(async () => {
    if ((await heightOf(picture(app))) < PHONE.height) await enlarge();
    expect(await leaveFullscreen(app)).toBeLessThan(900);
  }).toPass();
  await expect.poll(device).toEqual(['portrait', false]);
  await seesPage(app).toBe(true);

  await enlarge();
  // A link leads to another page, which would open behind the picture.
  await app.evaluate(() => window.__app.navigation.navigateToVideo('71044', { startPlaying: false }));
  await expect.poll(() => widthOf(picture(app))).toBe(120);
  await expect.poll(device).toEqual(['portrait', false]);
  await picture(app).click();
  await expect.poll(() => widthOf(picture(app))).toBe(PHONE.width);

  await enlarge();
  await drag(app, picture(app), { x: 100 });
  // Whoever goes elsewhere before the talk closes keeps it.
  await app.evaluate(() => window.__app.navigation.navigateToHome());
  await expect.poll(() => widthOf(picture(app))).toBe(120);
  await seePlaying(video(app));

  await picture(app).click();
  await expect.poll(() => widthOf(picture(app))).toBe(PHONE.width);
  await enlarge();
  await drag(app, picture(app), { x: 100 });
  await expect(video(app)).toHaveCount(0);
  await seesPage(app).toBe(false);
  await expect.poll(device).toEqual(['portrait', false]);
});

test.describe('in Arabic', () => {
  test.use({ locale: 'ar' });

  test('the bar is mirrored, time is not', async ({ app }) => {
    await picture(app).click();
    const order = ['ControlsCurrentTime', 'ControlsSlider', 'ControlsDuration'];
    const places = await Promise.all(order.map(async (id) => (await boxOf(app.getByTestId(id))).x));
    expect(places).toEqual(places.toSorted((a, b) => a - b));
    const back = await boxOf(app.getByTestId('ControlsSkipBackward'));
    expect(back.x).toBeLessThan(PHONE.width / 2);
    await drag(app, picture(app), { y: 200 });
    await expect.poll(async () => Math.round((await boxOf(picture(app))).x)).toBe(PHONE.width - 120);
    expect((await boxOf(app.getByTestId('MiniPlayer_Close'))).x).toBeLessThan(40);
  });
});

test.describe('by touch', () => {
  test.use({ hasTouch: true });

  test('a double tap where the seek bar comes leaves the talk at its place; the bar answers a moment later', async ({
    app,
  }) => {
    const { x, y, width, height } = await boxOf(app.getByTestId('ControlsSlider'));
    const tap = () => app.touchscreen.tap(x + width * 0.7, y + height / 2);
    await stopClock(app);
    await tap();
    await expect(app.getByTestId('Player_ControlsShow')).toHaveCount(0);
    await tap();
    await app.clock.runFor(NOTICED_MS);
    expect(await timeOf(app)).toBeLessThan(60);
    await tap();
    await expect.poll(() => timeOf(app)).toBeGreaterThan(684 * 0.6);
  });
});
