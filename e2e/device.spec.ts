import { expect, type Page, test } from '@playwright/test';
import { mountPage } from './mountPage';

const calls = (page: Page) => page.evaluate(() => window.__platform.calls.map((call) => call.operation));

test('an alert answers only through its buttons, and keeps Back from all that lies below', async ({ page }) => {
  await mountPage(page, 'device');
  await page.evaluate(() => {
    window.device.backButton.subscribe(() => document.body.append('heard') === undefined);
    window.device.alert.show('Delete the download?', 'It can be downloaded again.', [
      { text: 'Keep', style: 'cancel' },
      { text: 'Delete', style: 'destructive', onPress: () => document.body.append('deleted') },
    ]);
  });
  const alert = page.getByRole('alertdialog', { name: 'Delete the download?' });
  await expect(alert).toContainText('It can be downloaded again.');
  for (let press = 0; press < 3; press++) await page.keyboard.press('Escape');
  await page.evaluate(() => window.__platform.pressBack());
  await page.mouse.click(5, 5);
  await expect(alert).toBeVisible();
  await expect(page.locator('body')).not.toContainText('heard');

  await alert.getByText('Delete', { exact: true }).click();
  await expect(page.locator('body')).toContainText('deleted');
  await expect(alert).toBeHidden();
  await page.keyboard.press('Escape');
  await expect(page.locator('body')).toContainText('heard');
});

test('Back asks the newest listener first, after an open modal, and leaves the app when nobody takes it', async ({
  page,
}) => {
  await mountPage(page, 'device');
  await page.evaluate(() => {
    const { backButton } = window.device;
    backButton.subscribe(() => document.body.append('[old]') === undefined);
    const stop = backButton.subscribe(() => {
      document.body.append('[new]');
      stop();
      return false;
    });
    window.openModal();
  });
  await expect(page.getByText('modal')).toBeVisible();
  await page.evaluate(() => window.__platform.pressBack());
  await expect(page.getByText('modal')).toBeHidden();
  await expect(page.locator('body')).not.toContainText('[');

  await page.evaluate(() => window.__platform.pressBack());
  await expect(page.locator('body')).toContainText('[new][old]');
  expect(await calls(page)).not.toContain('exitApp');
  await page.reload();
  await page.keyboard.press('Escape');
  expect(await calls(page)).toContain('exitApp');
});

test('the share sheet shows its text and tells how it ended', async ({ page, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await mountPage(page, 'device');
  const text = 'Maya Lindqvist: How rivers remember\nhttps://www.vyk.example/talks/1';
  for (const end of ['copy', 'close', 'back'] as const) {
    const outcome = page.evaluate((shared) => window.device.share.share(shared), text);
    await expect(page.getByTestId('ShareSheet_Message')).toHaveText(text);
    if (end === 'copy') await page.getByRole('button', { name: 'Copy' }).click();
    if (end === 'close') await page.getByRole('button', { name: 'Close' }).click();
    if (end === 'back') await page.evaluate(() => window.__platform.pressBack());
    expect(await outcome).toEqual(end === 'copy' ? { outcome: 'shared', message: 'copied' } : { outcome: 'dismissed' });
  }
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(text);
});

for (const storage of ['works', 'fails']) {
  test(`a forced direction takes effect at the restart and holds, when storage ${storage}`, async ({ page }) => {
    if (storage === 'fails') {
      await page.addInitScript(() => {
        Storage.prototype.setItem = () => {
          throw new DOMException('full', 'QuotaExceededError');
        };
      });
    }
    await mountPage(page, 'device');
    const start = page.getByTestId('start');
    expect((await start.boundingBox())?.x).toBe(30);

    await page.evaluate(() => window.device.layoutDirection.force('rtl'));
    expect(await page.evaluate(() => window.device.layoutDirection.isRtl())).toBe(false);
    await page.evaluate(() => window.device.layoutDirection.restart());
    await expect(page.locator('html')).toHaveAttribute('dir', 'rtl');
    const width = page.viewportSize()?.width ?? 0;
    expect((await start.boundingBox())?.x).toBe(width - 40);
    await page.reload();
    await expect(page.locator('html')).toHaveAttribute('dir', 'rtl');
  });
}

test('pictures tell their size or what went wrong; insets reach the layout', async ({ page }) => {
  await mountPage(page, 'device');
  await expect(page.getByTestId('reports')).toContainText('loaded 40x30, seen');
  await expect(page.getByTestId('reports')).toContainText(/error .*missing\.png/);
  await page.evaluate(() => window.__platform.setInsets({ top: 44 }));
  await expect.poll(async () => (await page.getByTestId('start').boundingBox())?.y).toBe(44);
});

test('links open beside the app and are told apart from what nobody takes; arriving ones are heard', async ({
  page,
  context,
}) => {
  await context.route('**/~www.vyk.example/talks/1?a=b', (route) => route.fulfill({ body: 'the web site' }));
  await mountPage(page, 'device');
  const opened = context.waitForEvent('page');
  const outcomes = await page.evaluate(async () => {
    const { links } = window.device;
    links.subscribe((url) => document.body.append(url));
    window.__platform.openLink('vyk://talks/1');
    return [await links.open('https://www.vyk.example/talks/1?a=b'), await links.open('market://details?id=1')];
  });
  expect(outcomes).toEqual([true, false]);
  await expect(page.locator('body')).toContainText('vyk://talks/1');
  await expect((await opened).locator('body')).toHaveText('the web site');
});
