import { enterAsGuest, MARA, NOOR, signIn } from './account';
import type { ControlClient } from './control';
import { expect, test } from './fixtures';

/** The values that the push profile was given for `property`, oldest first. */
async function written(control: ControlClient, property: string): Promise<readonly unknown[]> {
  const calls = (await control.log('sdk', '^/clevertap')).map(({ body }) => body as Readonly<Record<string, unknown>>);
  return calls
    .filter(({ operation, name }) => operation === 'setProfileProperty' && name === property)
    .map(({ value }) => value);
}

test("a permission changed in the system's settings is recorded, also when the app was closed meanwhile", async ({
  app,
  control,
}) => {
  await app.evaluate(() => {
    window.__platform.setNotificationPermission('denied');
    const state = { hasDeviceNotificationPermission: true, showNotificationBanner: false };
    return window.__platform.setKeyValue({ 'clever-tap-state': JSON.stringify({ state, version: 0 }) });
  });
  await app.reload();
  await expect.poll(() => written(control, 'MSG-push')).toEqual([false]);

  await app.evaluate(() => {
    window.__platform.setAppState('background');
    window.__platform.setNotificationPermission('granted');
    window.__platform.setAppState('active');
  });
  await expect.poll(() => written(control, 'MSG-push')).toEqual([false, true]);
  await expect.poll(() => written(control, 'notification_global_state')).toEqual(['off', 'on']);
});

test('a start that can not read what was saved changes nothing in the push profile', async ({ page: app, control }) => {
  await app.goto('/app?apiLevel=32'); // allows notifications without asking
  await expect(app.getByTestId('WelcomeScreen')).toBeVisible();
  const properties = ['MSG-push', 'topics', 'app-language'];
  for (const property of properties) await expect.poll(() => written(control, property), property).not.toEqual([]);
  await control.clearLog();
  await app.evaluate(() => window.__platform.fail('keyValue', 'get', 'hang'));
  await app.reload();
  await expect(app.getByTestId('WelcomeScreen')).toBeVisible();
  for (const property of properties) {
    expect(await written(control, property), property).toEqual([]);
  }
});

test('home invites to notifications until it has an answer, and no later start asks again', async ({
  app,
  control,
}) => {
  await enterAsGuest(app);
  await app.evaluate(async () => {
    const { getState, persist } = window.__app.notifications;
    getState().setShowNotificationBanner(true);
    await persist.saved();
    // The answer must be kept even when the push service's own profile can't be read.
    window.__platform.fail('cleverTap', 'getProfileProperty', 'hang');
  });
  await app.reload();
  const notifyMe = app.getByTestId('NotificationBanner_NotifyMe');
  await expect(notifyMe).toBeVisible();
  await app.evaluate(() => window.__platform.pressBack());
  await notifyMe.click();
  await app.getByTestId('NotificationPermission_Allow').click();
  await expect(app.getByText('Notifications are active')).toBeVisible();
  await expect(notifyMe).toHaveCount(0);
  await expect.poll(() => written(control, 'MSG-push')).toEqual([true]);
  await expect.poll(() => written(control, 'notification_global_state')).toEqual(['on']);

  await app.reload();
  await expect(app.getByTestId('Spotlight')).toBeVisible();
  await expect
    .poll(() => app.evaluate(() => window.__app.notifications.getState()))
    .toMatchObject({ hasDeviceNotificationPermission: true, showNotificationBanner: false });
});

test('whoever has turned notifications off finds them off: after an update, a new sign-in, and somebody else on the phone', async ({
  app,
  control,
}) => {
  await signIn(app, MARA);
  // What an earlier release left: it didn't note whose profile the device uses.
  await app.evaluate(async () => {
    const push = {
      'MSG-push': false,
      notification_news_updates: false,
      notification_personalized_recommendations: false,
    };
    const profile = JSON.parse(localStorage.getItem('platform.cleverTap.profile') ?? '{}');
    localStorage.setItem('platform.cleverTap.profile', JSON.stringify({ ...profile, ...push }));
    window.__platform.setNotificationPermission('granted');
    const state = { hasDeviceNotificationPermission: true, showNotificationBanner: false };
    await window.__app.notifications.persist.saved();
    await window.__platform.setKeyValue({ 'clever-tap-state': JSON.stringify({ state, version: 0 }) });
  });
  await control.clearLog();
  await app.reload();
  await expect(app.getByTestId('BottomTab_Home')).toBeVisible();
  for (const account of [MARA, NOOR, MARA]) {
    await app.evaluate(() => window.__app.user.getState().signOut());
    await expect(app.getByTestId('WelcomeScreen')).toBeVisible();
    await signIn(app, account);
  }
  await expect(app.getByTestId('BottomTab_Home')).toBeVisible();
  await app.evaluate(() => window.__app.navigation.navigateToSettings());
  await app.getByTestId('UserNotificationsScreenOption').click();
  await expect(app.getByTestId('Settings_NotificationPreferences')).toContainText('All notifications off');
  // Told last: what was written before has arrived by then.
  await expect.poll(() => written(control, 'notification_global_state')).toEqual(['off']);
  for (const property of ['MSG-push', 'notification_news_updates', 'notification_personalized_recommendations']) {
    expect(await written(control, property), property).toEqual([]);
  }
});
