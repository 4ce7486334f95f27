import type { Locator, Page } from '@playwright/test';
import { MARA, settleInvitation, startAsGuest } from './account';
import { expect, test } from './fixtures';
import { playFirstEpisode, playingVideo, playTalk, sound } from './playing';
import { findOutOfReach, seePlaying } from './see';

// The app in the browser of a phone, below the browser's own bars.

const everyButtonIsInReach = (page: Page) => expect.poll(() => page.evaluate(findOutOfReach)).toEqual([]);

/** The controls of a talk go by themselves, on a busy machine before they were used. */
const tapControl = (page: Page, name: string) =>
  expect(async () => {
    const show = page.getByTestId('Player_ControlsShow');
    if (await show.isVisible()) await show.tap({ timeout: 5_000 });
    expect(await page.evaluate(findOutOfReach)).toEqual([]);
    await page.getByTestId(name).tap({ timeout: 5_000 });
  }).toPass();

for (const { name, viewport } of [
  { name: 'large', viewport: { width: 430, height: 780 } },
  { name: 'small', viewport: { width: 360, height: 560 } },
]) {
  test.describe(`a ${name} phone`, () => {
    test.use({ viewport, hasTouch: true, isMobile: true });

    test('the first tour, a sign-in, a talk and its full screen by touch: each button is in reach', async ({
      page,
      context,
    }) => {
      await page.goto('/');
      await settleInvitation(page);
      // Else what waits at the side makes the page larger than the screen, and nothing scrolls it.
      expect(await page.evaluate(() => [innerWidth, innerHeight])).toEqual(Object.values(viewport));
      await everyButtonIsInReach(page);
      await page.getByTestId('WelcomeScreen').getByTestId('Next').tap();
      await page.getByText('Science', { exact: true }).tap();
      await everyButtonIsInReach(page);
      await page.getByTestId('Save_Topics_Button').tap();

      const address = page.getByTestId('EmailInput').locator('input');
      await address.tap();
      await address.fill(MARA.email);
      await everyButtonIsInReach(page);
      await page.getByTestId('AuthScreen').getByTestId('Next').tap();
      await page.getByTestId('SignInScreen').locator('input').fill(MARA.password);
      await everyButtonIsInReach(page);
      await page.getByTestId('SignInScreen').getByTestId('Next').tap();

      await expect(page.getByTestId('BottomTab_Home')).toBeVisible();
      await everyButtonIsInReach(page);
      await page.getByTestId('Spotlight').tap();
      await page.getByTestId('VideoScreenPlayButton_Play').locator('visible=true').tap();
      await seePlaying(playingVideo(page));
      await everyButtonIsInReach(page);

      // The whole screen, without the browser's bars, by our button and back by ours or by the system's.
      const { width, height } = viewport;
      const device = await context.newCDPSession(page);
      const hold = (size: typeof viewport) =>
        device.send('Emulation.setDeviceMetricsOverride', { ...size, deviceScaleFactor: 1, mobile: true });
      const fillsScreen = () => page.evaluate(() => document.fullscreenElement !== null);
      for (const leave of [
        () => tapControl(page, 'ControlsMinimize'),
        () => page.evaluate(() => document.exitFullscreen()),
      ]) {
        await tapControl(page, 'ControlsMaximize');
        await expect.poll(fillsScreen).toBe(true);
        await hold({ width: height, height: width });
        await everyButtonIsInReach(page);
        await leave();
        await expect.poll(fillsScreen).toBe(false);
        await hold(viewport);
        await expect(page.getByTestId('LikeEngagementButton').locator('visible=true')).toBeInViewport();
        await everyButtonIsInReach(page);
      }
    });
  });
}

test('a call pauses what plays, and the lock screen says so; after it the app goes on with the browser', async ({
  app,
}) => {
  await startAsGuest(app);
  const told = () => app.evaluate(() => navigator.mediaSession.playbackState);
  const isCalled = async (media: Locator) => {
    await expect.poll(told).toBe('playing');
    await media.evaluate((element: HTMLMediaElement) => element.pause());
    await expect.poll(told).toBe('paused');
    await media.evaluate((element: HTMLMediaElement) => element.play());
    await expect.poll(told).toBe('playing');
    await seePlaying(media);
  };
  await isCalled(await playTalk(app, '70101'));
  await playFirstEpisode(app);
  await isCalled(sound(app));
});
