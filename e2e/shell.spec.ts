import { enterAsGuest } from './account';
import { expect, test } from './fixtures';
import { findCutTabNames } from './see';

test.use({ viewport: { width: 320, height: 568 } });

test('the shell in a browser: whole tab names, keys that stay in front, the language and the title of the page', async ({
  app,
}) => {
  await enterAsGuest(app);
  await expect(app.getByTestId('Spotlight')).toBeVisible();
  await expect(app).toHaveTitle('VYK');
  expect(await findCutTabNames(app)).toEqual([]);
  await app.evaluate(() => window.__platform.setFontScale(2));
  await expect.poll(() => findCutTabNames(app)).toEqual([]);

  await app.getByTestId('BottomTab_Podcasts').click();
  await expect(app.getByTestId('PodcastsScreen')).toBeVisible();
  for (let press = 0; press < 12; press += 1) {
    await app.keyboard.press('Tab');
    const isBehind = await app.evaluate(
      () => document.querySelector('[data-testid=HomeScreen]')?.contains(document.activeElement) === true,
    );
    expect(isBehind).toBe(false);
  }

  await app.evaluate(() => {
    window.__app.settings.getState().appLocaleSet('ja');
    window.__app.navigation.navigateToVideo('70101', { startPlaying: false });
  });
  await expect(app.locator('html')).toHaveAttribute('lang', 'ja');
  const title = app.getByTestId('VideoScreen_Title').locator('visible=true');
  await expect(title).toBeVisible();
  await expect.poll(async () => (await app.title()) === (await title.textContent())).toBe(true);
  await app.evaluate(() => window.__platform.pressBack());
  await expect(app).toHaveTitle('VYK');
});
