import type { Page } from '@playwright/test';
import { enterAsGuest, startAsGuest } from './account';
import type { ControlClient } from './control';
import { expect, test } from './fixtures';
import { swipe } from './fling';

test.use({ hasTouch: true });

const refreshes = async (app: Page, control: ControlClient) => {
  await app.evaluate(() => window.__platform.setAppState('background'));
  await app.evaluate(() => window.__platform.setAppState('active'));
  return control.events('pull_to_refresh');
};

test('a pull of 88 points refreshes and one of 87 slides back, on a ribbon too; without a network nothing changes', async ({
  app,
  control,
  context,
}) => {
  await enterAsGuest(app);
  await expect(app.getByTestId('Ribbon_newest')).toBeVisible();
  const atom = app.getByTestId('PullToRefreshAtom');
  await context.setOffline(true);
  await app.evaluate(() => window.__platform.setConnectivity({ isConnected: false }));
  for (const y of [250, 600]) {
    await swipe(app, { x: 200, y }, { x: 0, y: 87 });
    await expect(atom).toHaveCount(0);
  }
  const pulledAt = Date.now();
  await swipe(app, { x: 200, y: 600 }, { x: 0, y: 88 });
  await expect(atom).toBeVisible();
  await expect(atom).toHaveCount(0);
  expect(Date.now() - pulledAt).toBeGreaterThan(2_000);
  await expect.poll(() => app.evaluate(() => window.__app.navigation.getCurrentRoute()?.name)).toBe('HomeScreen');

  await context.setOffline(false);
  await expect
    .poll(() => refreshes(app, control))
    .toMatchObject([{ trigger_source: 'manual', content_updated: false }]);
});

test('in French home can become a feed of talks with French subtitles, which is there after a restart', async ({
  app,
}) => {
  await app.evaluate(() => window.__app.settings.getState().appLocaleSet('fr'));
  await enterAsGuest(app);
  const tooltip = app.getByTestId('FeatureTooltip');
  await expect(tooltip).toBeVisible();
  await app.evaluate(() => window.__platform.pressBack());
  await expect(tooltip).toBeVisible();
  await app.getByTestId('FeatureTooltip_GotItButton').click();
  await expect(tooltip).toHaveCount(0);

  await app.getByTestId('Home_LanguageToggle').click();
  const card = (index: number) => app.getByTestId(`SubtitledTalksFeed_Card_${index}`);
  await expect(card(0)).toBeVisible();
  await app.getByTestId('SubtitledTalksFeed').hover();
  await expect(async () => {
    await app.mouse.wheel(0, 400);
    await expect(card(3)).toBeVisible({ timeout: 500 });
  }).toPass();
  const order = await app
    .getByTestId(/^(SubtitledTalksFeed_Card_\d+|Home_SurpriseMeSection)$/)
    .evaluateAll((elements) => elements.map((element) => element.getAttribute('data-testid')));
  expect(order.slice(2, 5)).toEqual([
    'SubtitledTalksFeed_Card_2',
    'Home_SurpriseMeSection',
    'SubtitledTalksFeed_Card_3',
  ]);

  await startAsGuest(app);
  await expect(card(0)).toBeVisible();
  await expect(tooltip).toHaveCount(0);
  await card(0).getByTestId('Spotlight_Thumb').click();
  await expect
    .poll(() => app.evaluate(() => window.__app.navigation.getCurrentRoute()))
    .toMatchObject({ name: 'VideoScreen', params: { initialSubtitleLanguageId: 'fr' } });

  await app.evaluate(() => {
    window.__app.settings.getState().appLocaleSet('en');
    window.__app.navigation.goBack();
  });
  await expect(app.getByTestId('HomeScreen')).toBeVisible();
  await expect(app.getByTestId('Home_LanguageToggleHeader')).toHaveCount(0);
});
