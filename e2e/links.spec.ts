import type { Page } from '@playwright/test';
import { enterAsGuest, signIn, signInByHand, startAsGuest } from './account';
import { expect, test } from './fixtures';
import { seePlaying } from './see';

const route = (app: Page) =>
  app.evaluate(() => {
    const { name, params } = window.__app?.navigation.getCurrentRoute() ?? {};
    return { name, id: params?.id };
  });
const openLink = (app: Page, url: string) => app.evaluate((link) => window.__platform.openLink(link), url);
const wrap = (url: string) => `https://links.vyk.example/click/spring/${Buffer.from(url).toString('base64url')}`;

test('a link that starts the app opens its talk once somebody has entered, and only at this start', async ({
  page: app,
}) => {
  await app.goto(`/app?link=${encodeURIComponent('https://vyk.example/talks/70101')}`);
  await enterAsGuest(app);
  await expect.poll(() => route(app)).toEqual({ name: 'VideoScreen', id: '70101' });
  await app.evaluate(() => window.__platform.pressBack());
  await expect.poll(async () => (await route(app)).name).toBe('HomeScreen');
  await app.reload();
  await expect(app.getByTestId('BottomTab_Home')).toBeVisible();
  await app.waitForTimeout(1_500);
  expect((await route(app)).name).toBe('HomeScreen');
  await app.goto(`/app?link=${encodeURIComponent('https://vyk.example/talks/71062')}`); // the phone lacks it
  await expect.poll(() => route(app)).toEqual({ name: 'VideoScreen', id: '71062' });
  await app.evaluate(() => window.__app.navigation.navigateToSignIn());
  await signInByHand(app);
  await expect.poll(() => app.evaluate(() => window.__app.user.getState().profile?.lastSync)).toBeTruthy();
  await app.evaluate(() => window.__app.user.persist.saved());
  await app.goto(`/app?link=${encodeURIComponent('vyk://videos/70104-70104')}`);
  await expect.poll(() => route(app)).toEqual({ name: 'VideoScreen', id: '70104' });
});

test('links from mails, messages and other people, told apart by what stands behind them', async ({
  app,
  control,
  context,
}) => {
  await startAsGuest(app);
  const counted = async () => (await control.log('links')).length;

  await app.getByTestId('Spotlight').getByTestId('ContentDropDown_MenuButton').click();
  const menu = app.getByTestId('ContentDropDown_Menu');
  await expect(menu).toBeVisible();
  await openLink(app, wrap('vyk://talks/70104'));
  await expect.poll(() => route(app)).toEqual({ name: 'VideoScreen', id: '70104' });
  await expect(menu, 'it was about another talk').toHaveCount(0);
  expect(await counted()).toBe(1);
  await app.evaluate(
    (link) => window.__platform.clickNotification({ notification: { wzrk_dl: '', pt_dl1: link } }),
    wrap('vyk://talks/70101'),
  );
  await expect.poll(() => route(app)).toEqual({ name: 'VideoScreen', id: '70101' });
  expect(await counted()).toBe(1);

  await openLink(app, 'vyk://MyLibrary');
  await expect(app.getByTestId('Library').or(app.getByTestId('LibraryTab')).first()).toBeVisible();

  for (const odd of ['javascript:alert(1)', 'intent://x#Intent;end', 'data:text/html,x', 'https://%', wrap('x')]) {
    await openLink(app, odd);
  }
  expect(context.pages()).toHaveLength(1);
  const opened = context.waitForEvent('page');
  await openLink(app, 'https://www.vyk.example/about');
  await expect((await opened).locator('body')).toContainText('/about');

  const [episode] = await app.evaluate(async () => {
    const answer = await fetch('https://cdn.vyk.example/data/v2/current_watermelon_sync_v1.json');
    const { changes } = await answer.json();
    return changes.podcast_episodes.created.slice(3, 4);
  });
  await openLink(app, `https://pod.vyk.example/${episode.id}`);
  await expect.poll(() => route(app)).toEqual({ name: 'PodcastDetailsScreen', id: episode.podcast_id });
  await seePlaying(app.locator('audio').first());
  expect(await control.log('listen')).toHaveLength(1);
});

test('a message about a talk that can not be had yet leads home, and to the talk once it can, unless one has gone on', async ({
  app,
  control,
}) => {
  await startAsGuest(app);
  const connect = (isConnected: boolean) =>
    app.evaluate((value) => window.__platform.setConnectivity({ isConnected: value }), isConnected);
  const tapInGap = async (page: string, name: string) => {
    await openLink(app, page);
    await expect.poll(async () => (await route(app)).name).toBe(name);
    await control.fault({ host: 'graphql', status: 503 });
    await openLink(app, 'vyk://videos/backstage-71062');
    await expect.poll(async () => (await route(app)).name).toBe('HomeScreen');
  };
  const endGap = async () => {
    await connect(false);
    await control.clearFaults();
    await connect(true);
  };
  await tapInGap('vyk://podcasts', 'PodcastListScreen');
  await app.getByTestId('BottomTab_Podcasts').click();
  await app.getByTestId('BottomTab_Home').click();
  await endGap();
  await app.waitForTimeout(1_500);
  expect((await route(app)).name).toBe('HomeScreen');

  await tapInGap('vyk://talks/70104', 'VideoScreen');
  await endGap();
  await expect.poll(() => route(app)).toEqual({ name: 'VideoScreen', id: '71062' });
});

test('notifications are turned on and off as a whole and by kind, as far as the system allows them', async ({
  page: app,
}) => {
  await app.goto('/app?apiLevel=33');
  await signIn(app);
  await expect(app.getByTestId('Spotlight')).toBeVisible();
  await app.evaluate(() => {
    window.__app.notifications.getState().setShowNotificationBanner(true); // home is about to ask, too
    window.__app.navigation.navigateToSettings();
  });
  await app.getByTestId('UserNotificationsScreenOption').click();
  const page = app.getByTestId('Settings_NotificationPreferences');
  await app.getByTestId('NotificationPermission_Allow').click();
  await expect(page).toContainText('All notifications on');
  const answers = () =>
    app.evaluate(() => window.__platform.calls.filter((call) => call.arguments[0] === 'component click').length);
  expect(await answers()).toBe(1);

  await app.evaluate(() => {
    window.__platform.setAppState('background');
    window.__platform.setNotificationPermission('blocked');
    window.__platform.setAppState('active');
  });
  await expect(page).toContainText('All notifications off');
  const goToSettings = page.getByTestId('NotificationPreference_GoToSettingsButton');
  await page.getByTestId('Notifications_AllToggle').click();
  await expect(goToSettings).toBeVisible();
  await app.evaluate(() => window.__platform.pressBack());
  await expect(goToSettings).toBeHidden(); // and the page is still there
  await page.getByTestId('Notifications_AllToggle').click();
  await goToSettings.click();
  await app.getByTestId('NotificationPermission_Allow').click();
  await expect(page).toContainText('All notifications on');

  await page.getByTestId('Notifications_NewsUpdatesToggle').click();
  await expect(page).toContainText('Some notifications are off');
  await page.getByTestId('Notifications_PersonalizedRecsToggle').click();
  await expect(page).toContainText('All notifications off');
  const stored = () => app.evaluate(() => JSON.parse(localStorage.getItem('platform.cleverTap.profile') ?? '{}'));
  expect(await stored()).toMatchObject({ 'MSG-push': false, notification_global_state: 'off' });
});
