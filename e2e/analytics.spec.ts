import type { Page } from '@playwright/test';
import { enterAsGuest } from './account';
import type { ControlClient } from './control';
import { expect, test } from './fixtures';

type Event = Readonly<Record<string, unknown>>;

/** What waits goes out when the app leaves the screen. */
async function sendAll(app: Page): Promise<void> {
  await app.evaluate(() => {
    window.__platform.setAppState('background');
    window.__platform.setAppState('active');
  });
}

/** The events of this name, once there are that many. */
async function eventsOf(app: Page, control: ControlClient, name: string, count = 1): Promise<readonly Event[]> {
  await expect
    .poll(async () => {
      await sendAll(app);
      return (await control.events(name)).length;
    })
    .toBeGreaterThanOrEqual(count);
  return control.events(name);
}

test('one "app_open" a start; experiments stay on all later events, also after a reload', async ({ app, control }) => {
  await enterAsGuest(app);
  const [viewed] = await eventsOf(app, control, 'Experiment Viewed');
  expect(viewed).toMatchObject({ experimentId: 'home-ribbons-2026', featureId: 'vykApp-homeRibbonsTest' });
  const opened = await eventsOf(app, control, 'app_open');
  expect(opened).toHaveLength(1);
  expect(opened[0]).toMatchObject({ product: 'Android App', session_source: 'direct', requires_onboarding: true });
  expect(opened[0]).toHaveProperty('dev_build_version');

  const list = [`home-ribbons-2026:${viewed?.variationName}`];
  await app.reload();
  await expect(app.getByTestId('BottomTab_Home')).toBeVisible();
  const [, again] = await eventsOf(app, control, 'app_open', 2);
  expect(again).toMatchObject({ experiments_list: list, 'experiment_home-ribbons-2026': viewed?.variationName });
  expect(await control.events('app_open')).toHaveLength(2);
});

test('a screen is told with its talk, and so is a like', async ({ app, control }) => {
  await enterAsGuest(app);
  await app.evaluate(async () => {
    window.__app.navigation.navigateToVideo('71040', { sourceContext: 'Home: [newest]' });
  });
  await expect.poll(() => app.evaluate(() => window.__app.navigation.getCurrentRoutePath())).toContain('id=71040');
  await app.evaluate(async () => {
    await window.__app.user.getState().handleEngagement('71040', 'like');
    await window.__app.user.getState().handleEngagement('71040', 'like');
  });
  const [liked] = await eventsOf(app, control, 'talk_add_to_like');
  expect(liked).toMatchObject({ talk_id: '71040', action_time: 0, toggle_state: 'off' });
  expect(liked?.video_post_date).toMatch(/^\d{4}-.*Z$/);
  expect(await control.events('talk_add_to_like')).toHaveLength(1);

  const screens = await control.events('screen_view');
  const home = screens.find(({ app_route }) => app_route === 'OnBoardedNav/HomeStack/HomeScreen');
  expect(home).toMatchObject({ signed_in_state: false });
  expect(home?.homepage_ribbon_impression).toMatch(/^[^|]+:1\|/);
  const talk = screens.find(({ talk_id }) => talk_id === '71040');
  expect(talk).toMatchObject({ app_route: 'OnBoardedNav/HomeStack/VideoScreen', talk_slug: liked?.talk_slug });
  expect(talk).not.toHaveProperty('signed_in_state');
});

test('what is known of a person goes out once somebody has signed in', async ({ app, control }) => {
  await enterAsGuest(app);
  await app.evaluate(() => window.__app.settings.getState().appThemeSet('light'));
  await eventsOf(app, control, 'app_open');
  expect(await control.log('events', '^/engage/')).toEqual([]);
  await app.evaluate(() => {
    const { setTokens, setProfile } = window.__app.user.getState();
    setTokens('token', 'cookie');
    setProfile({ id: 5, email: 'ada@vyk.example', first_name: 'Ada', last_name: 'Wren' });
    window.__app.settings.getState().autoplaySet(false);
  });
  const people = async () => {
    await sendAll(app);
    return JSON.stringify((await control.log('events', '^/engage/')).map(({ body }) => body));
  };
  await expect.poll(people).toContain('Ada Wren');
  expect(await people()).toContain('light_mode\\":true');
});

for (const [trouble, fault] of Object.entries({
  refuse: { drop: true },
  hang: { delayMs: 300_000 },
  'talk nonsense': { status: 200, body: '<html>Welcome to our hotel</html>' },
})) {
  test(`services for events and flags that ${trouble} show nowhere, and no event is lost`, async ({
    page,
    control,
  }) => {
    await control.fault({ host: 'events', ...fault });
    await control.fault({ host: 'flags', ...fault });
    await page.goto('/app');
    await enterAsGuest(page);
    await sendAll(page);
    await expect.poll(async () => (await control.log('events')).length).toBeGreaterThan(0);
    // In this order: what arrives from here on is in the log.
    await control.clearLog();
    await control.clearFaults();
    await page.reload();
    await expect(page.getByTestId('BottomTab_Home')).toBeVisible();
    await eventsOf(page, control, 'app_open', 2);
    expect(await control.events('app_open')).toHaveLength(2);
  });
}
