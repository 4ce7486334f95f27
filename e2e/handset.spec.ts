import { startAsGuest } from './account';
import { expect, test } from './fixtures';

test.use({
  // The runner's browser hides its scrollbars.
  launchOptions: [
    async ({ launchOptions }, use) => use({ ...launchOptions, ignoreDefaultArgs: ['--hide-scrollbars'] }),
    { scope: 'worker' },
  ],
});

test('the phone on the first page is whole in a low window, takes a tap, and stays upright where the app wants it', async ({
  page,
}) => {
  await page.setViewportSize({ width: 1280, height: 600 });
  await page.goto('/');
  const app = page.frameLocator('#app');
  await expect(app.getByTestId('Next')).toBeVisible();
  const { y = -1, height = 0 } = (await page.locator('#device').boundingBox()) ?? {};
  expect(y).toBeGreaterThanOrEqual(0);
  expect(y + height).toBeLessThanOrEqual(600);
  await expect(page.getByRole('button', { name: 'Rotate' })).toBeDisabled();

  // The frame is drawn smaller: the runner's own click would miss.
  const {
    x,
    y: top,
    scale,
  } = await page.locator('#app').evaluate((frame: HTMLIFrameElement) => {
    const box = frame.getBoundingClientRect();
    return { x: box.x, y: box.y, scale: box.width / (frame.contentWindow?.innerWidth ?? 1) };
  });
  const button = await app.getByTestId('Next').evaluate((element) => {
    const box = element.getBoundingClientRect();
    return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  });
  await expect(async () => {
    await page.mouse.click(x + button.x * scale, top + button.y * scale);
    await expect(app.getByTestId('TopicsScreen')).toBeVisible({ timeout: 1_000 });
  }).toPass();
});

test('the scrollbar that a computer draws lies on the ground of a dark sheet, not on white', async ({ app }) => {
  await startAsGuest(app);
  await app.evaluate(() => window.__app.navigation.navigateToVideo('70101', { startPlaying: false }));
  await app.getByTestId('VideoScreen_ReadTranscriptButton').click();
  await expect(async () => {
    const { right, top } = await app.getByTestId('Transcript_Paragraph_1').evaluate((paragraph: HTMLElement) => {
      let list = paragraph;
      while (list.offsetWidth === list.clientWidth) list = list.parentElement as HTMLElement;
      return list.getBoundingClientRect();
    });
    const ground = (x: number) => app.screenshot({ clip: { x, y: top + 60, width: 4, height: 4 } });
    expect(await ground(right - 6)).toEqual(await ground(right + 6));
  }).toPass({ timeout: 20_000 });
});

test("in a phone's own browser its Back goes back one page, and leaves the app only from home", async ({ app }) => {
  await startAsGuest(app);
  await app.getByTestId('BottomTab_Home').click();
  const route = () => app.evaluate(() => window.__app.navigation.getCurrentRoute()?.name);
  for (const id of ['70101', '70104', '70110']) {
    await app.evaluate((talk) => window.__app.navigation.navigateToVideo(talk), id);
    await expect.poll(route).toBe('VideoScreen');
  }
  const talk = () => app.evaluate(() => window.__app.navigation.getCurrentRoute()?.params?.id);
  await app.evaluate(() => history.go(-10)); // Firefox's button passes over all that one tap has laid
  await expect.poll(talk).toBe('70104');
  await app.goBack();
  await expect.poll(talk).toBe('70101');
  await app.goBack();
  await expect.poll(route).toBe('HomeScreen');
  await app.evaluate(() => history.back());
  await expect(app).not.toHaveURL(/\/app/);
});

test.describe('on a real phone, held sideways', () => {
  test.use({ hasTouch: true, viewport: { width: 844, height: 390 } });

  test('the first page is the app alone', async ({ page }) => {
    await page.goto('/');
    await expect(page).toHaveURL(/\/app$/);
    await expect(page.getByTestId('Next')).toBeVisible();
  });
});
