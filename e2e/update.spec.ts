import type { Page } from '@playwright/test';
import { MARA, NOOR, signIn } from './account';
import { pushProfile, records } from './earlierRelease';
import { expect, test } from './fixtures';

const openNotifications = async (app: Page) => {
  await app.evaluate(() => window.__app.navigation.navigateToSettings());
  await app.getByTestId('UserNotificationsScreenOption').click();
};
const goOnAs = async (app: Page, account: typeof MARA) => {
  await app.evaluate(() => window.__app.user.getState().signOut());
  await expect(app.getByTestId('WelcomeScreen')).toBeVisible();
  await signIn(app, account);
};

test('after an update everything is there and every choice holds, also once somebody else has had the phone', async ({
  app,
  control,
}) => {
  await signIn(app, MARA); // the session, which stays where it was
  await app.evaluate(
    async ([stored, profile]) => {
      window.__platform.setNotificationPermission('granted');
      await window.__platform.setKeyValue(stored);
      localStorage.setItem('platform.cleverTap.profile', JSON.stringify(profile));
    },
    [records, pushProfile] as const,
  );
  await control.clearLog();
  await app.reload();
  await expect(app.getByTestId('BottomTab_Home')).toBeVisible();

  const held = () =>
    app.evaluate(() => {
      const { savedList, likedList } = window.__app.user.getState();
      const { appTheme, autoplay, cellularDownloads } = window.__app.settings.getState();
      const { progress } = window.__app.videosProgress.getState();
      return { savedList, likedList, appTheme, autoplay, cellularDownloads, progress };
    });
  expect(await held()).toMatchObject({
    savedList: expect.arrayContaining(['71047', '71048']),
    likedList: expect.arrayContaining(['71050']),
    appTheme: 'light',
    autoplay: false,
    cellularDownloads: false,
    progress: { '71041': 0.4 },
  });
  await goOnAs(app, NOOR);
  expect((await held()).progress).toEqual({});
  await goOnAs(app, MARA);
  await expect(app.getByTestId('BottomTab_Home')).toBeVisible();
  expect((await held()).progress).toEqual({ '71041': 0.4 });

  const choices = (await control.log('sdk', '^/clevertap'))
    .map(({ body }) => body as { readonly operation: string; readonly name?: string })
    .filter(({ operation, name = '' }) => operation === 'setProfileProperty' && /^(MSG-push|notification_)/.test(name));
  expect(choices, 'nobody has chosen anything').toEqual([]);
  await openNotifications(app);
  for (const toggle of await app.getByRole('switch').all()) await expect(toggle).not.toBeChecked();
  await expect(app.getByRole('switch')).toHaveCount(3);
});
