import { hasFirefox, openFirefox } from './firefox';
import { test as base, expect } from './fixtures';

// What Firefox does in its own way, where it is installed.

const test = base.extend<{ readonly firefox: Awaited<ReturnType<typeof openFirefox>> }>({
  firefox: async ({ control }, use) => {
    await control.reset();
    const firefox = await openFirefox();
    await use(firefox);
    await firefox.close();
  },
});
test.skip(!hasFirefox, 'there is no Firefox');

test('a finger pulls home down, and Back leads from two pages deep to home before it leaves the app', async ({
  firefox,
  server,
}) => {
  await firefox.open(`${server}/handset.css`);
  await firefox.open(`${server}/app`);
  await expect.poll(() => firefox.evaluate(() => window.__app?.user.persist.hasHydrated())).toBe(true);
  await firefox.evaluate(async () => {
    const { notifications, user } = window.__app;
    notifications.getState().setShowNotificationBanner(false);
    user.setState({ isAnonymous: true });
    await Promise.all([notifications.persist.saved(), user.persist.saved()]);
  });
  await firefox.open(`${server}/app`);

  const hasTalks = () => firefox.evaluate(() => document.querySelector('[data-testid=Ribbon_newest]') !== null);
  await expect.poll(hasTalks).toBe(true);
  await firefox.touch(200, 250, 150);
  const isRefreshing = () => firefox.evaluate(() => document.querySelector('[data-testid=PullToRefreshAtom]') !== null);
  await expect.poll(isRefreshing).toBe(true);
  await expect.poll(isRefreshing).toBe(false);

  await firefox.touch(200, 50); // beside the buttons
  await expect.poll(() => firefox.evaluate(() => history.state?.entry)).toBe(10);
  const talk = () => firefox.evaluate(() => window.__app.navigation.getCurrentRoute()?.params?.id ?? 'none');
  await firefox.evaluate(() => window.__app.navigation.navigateToVideo('70101'));
  await expect.poll(talk).toBe('70101');
  await firefox.evaluate(() => window.__app.navigation.navigateToVideo('70104'));
  await expect.poll(talk).toBe('70104');
  for (const id of ['70101', 'none']) {
    await firefox.press('Back');
    await expect.poll(talk).toBe(id);
  }
  await firefox.press('Back');
  await expect.poll(() => firefox.evaluate(() => location.pathname)).toBe('/handset.css');
});

test('after a reload the switches beside the phone are off, as what they switch', async ({ firefox, server }) => {
  await firefox.open(`${server}/`);
  const switchesOn = () => firefox.evaluate(() => document.querySelectorAll('input:checked').length);
  await firefox.evaluate(() => {
    document.body.dataset.isOld = '';
    for (const input of document.querySelectorAll('input')) input.click();
  });
  expect(await switchesOn()).toBe(2);
  await firefox.press('Reload');
  const isNew = () => firefox.evaluate(() => document.readyState === 'complete' && !('isOld' in document.body.dataset));
  await expect.poll(isNew).toBe(true);
  expect(await switchesOn()).toBe(0);
});
