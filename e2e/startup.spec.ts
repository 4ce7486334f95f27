/*
 * Follows the app from its start to its end: which screen a new or returning user meets, and where
 * Back and the tabs lead. The tests steer through window.__app and window.__platform and read the
 * current route as a path, whose parts are navigator, stack and screen.
 */
import type { Page } from '@playwright/test';
import { enterAsGuest } from './account';
import { expect, test } from './fixtures';

const path = (app: Page) => app.evaluate(() => window.__app.navigation.getCurrentRoutePath());
const tab = (app: Page, name: string) => app.getByTestId(`BottomTab_${name}`);
const back = (app: Page) => app.evaluate(() => window.__platform.pressBack());

test('a new user is welcomed; whoever was inside comes back to the tabs', async ({ app }) => {
  await expect(app.getByTestId('WelcomeScreen')).toBeVisible();
  await enterAsGuest(app);
  await app.reload();
  await expect(tab(app, 'Home')).toBeVisible();
  await expect(app.getByTestId('ContentLoading')).toHaveCount(0);
});

test('a device whose storage never answers still shows the welcome screen', async ({ app }) => {
  // The fault has to be set before the reload, since it is the next start that meets it.
  await app.evaluate(() => window.__platform.fail('keyValue', 'get', 'hang'));
  await app.reload();
  await expect(app.getByTestId('WelcomeScreen')).toBeVisible();
  await expect(app.getByTestId('ContentLoading')).toHaveCount(0);
});

test('back leaves a stack step by step and then the app; a tab pressed again goes to its top', async ({ app }) => {
  await enterAsGuest(app);
  const open = (id: string) => app.evaluate((talk) => window.__app.navigation.navigateToVideo(talk), id);
  await open('1001');
  await tab(app, 'Podcasts').click();
  // The switch of tabs must be over before the next talk is opened, or that talk would not be
  // opened from Podcasts.
  await expect.poll(() => path(app)).toContain('PodcastsStack');
  // Podcasts have no talk page of their own.
  await open('1002');
  await expect.poll(() => path(app)).toBe('OnBoardedNav/HomeStack/VideoScreen?id=1002');
  await back(app);
  await expect.poll(() => path(app)).toBe('OnBoardedNav/HomeStack/VideoScreen?id=1001');
  // Talk 1001 is still on the stack here; the tab drops it, so the next Back finds nothing to
  // return to.
  await tab(app, 'Home').click();
  await expect.poll(() => path(app)).toBe('OnBoardedNav/HomeStack/HomeScreen');
  await back(app);
  const left = () => app.evaluate(() => window.__platform.calls.some(({ operation }) => operation === 'exitApp'));
  await expect.poll(left).toBe(true);
});
