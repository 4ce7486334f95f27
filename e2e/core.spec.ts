import type { Page } from '@playwright/test';
import type { ControlClient } from './control';
import { expect, test } from './fixtures';
import { mountPage } from './mountPage';

/** What the observability service was told, by operation. */
async function reports(control: ControlClient, operation: string): Promise<readonly string[]> {
  const calls = await control.log('sdk', '^/embrace');
  return calls.map(({ body }) => JSON.stringify(body)).filter((text) => text.includes(`"operation":"${operation}"`));
}

/** How often the page is loaded from now on. */
function countLoads(page: Page): () => number {
  let loads = 0;
  page.on('domcontentloaded', () => {
    loads++;
  });
  return () => loads;
}

const direction = (page: Page) => page.evaluate(() => document.documentElement.dir);

for (const [device, locale] of [
  ['de-AT', 'de'],
  ['ca-ES', 'en'],
  ['zh-TW', 'zh-tw'],
]) {
  test(`a device in ${device} gets the app in "${locale}"`, async ({ page, control }) => {
    await page.goto(`/app?locales=${device}`);
    await expect
      .poll(async () => (await reports(control, 'addBreadcrumb')).join('\n'))
      .toContain(`locale changed {\\n  \\"locale\\": \\"${locale}\\"`);
  });
}

test('choosing Arabic changes the digits of every row at once', async ({ page, server }) => {
  await mountPage(page, 'texts', server);
  await expect(page.getByText('0 talks')).toBeVisible();
  await expect(page.getByText('1 talk', { exact: true })).toBeVisible();
  await page.getByText('Choose Arabic').click();
  await expect(page.getByText('١٢')).toBeVisible();
});

test('a device in Hebrew has the app laid out from the right, once and for all, also where storage refuses', async ({
  app,
}) => {
  await app.evaluate(() => window.__platform.fail('keyValue', 'set', 'error'));
  const loads = countLoads(app);
  await app.goto('/app?locales=he-IL');
  await expect(app.getByText('יוצאים לדרך!')).toBeVisible();
  await app.waitForTimeout(1_500); // a restart comes half a second after the saved state
  expect(await direction(app)).toBe('rtl');
  expect(loads()).toBeLessThanOrEqual(2);
});

test('choosing Arabic turns the layout round with one reload', async ({ app }) => {
  expect(await direction(app)).toBe('ltr');
  await app.evaluate(() => window.__app.settings.getState().appLocaleSet('ar'));
  await expect.poll(() => direction(app).catch(() => undefined)).toBe('rtl');
  const loads = countLoads(app);
  await app.waitForTimeout(1_500);
  expect(loads()).toBe(0);
});

test('what is reported leaves without secrets', async ({ app, control }) => {
  await expect(app.getByText("Let's go!")).toBeVisible();
  await app.evaluate(() => {
    const { errorTracker } = window.__app;
    errorTracker.logError(new Error('first'), { password: 'open-sesame', url: 'https://a.example/x?key=open-sesame' });
    errorTracker.logError('Second', { status: 401, headers: { Cookie: 'open-sesame' }, accessToken: 'open-sesame' });
    setTimeout(() => {
      throw { status: 500, headers: { Authorization: 'open-sesame' } };
    });
  });
  await expect.poll(async () => (await reports(control, 'logHandledError')).length).toBeGreaterThanOrEqual(3);
  const sent = (await reports(control, 'logHandledError')).join('\n');
  expect(sent).not.toContain('open-sesame');
  for (const text of ['https://a.example/x?[redacted]', '[Second] {', 'UnhandledJSException']) {
    expect(sent).toContain(text);
  }
});
