import { expect, test } from './fixtures';

/** What waits goes out when the app leaves the screen. */
const leave = (page: import('@playwright/test').Page) =>
  page.evaluate(() => window.__platform.setAppState('background'));

test('one "app_open" a start, with what every event carries', async ({ app, control }) => {
  await expect(app.getByText("Let's go!")).toBeVisible();
  await leave(app);
  await expect.poll(async () => (await control.events('app_open')).length).toBe(1);
  const [opened] = await control.events('app_open');
  expect(opened).toMatchObject({ product: 'Android App', session_source: 'direct', system_language: 'en' });
});
