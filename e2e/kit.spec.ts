import AxeBuilder from '@axe-core/playwright';
import type { Locator, Page } from '@playwright/test';
import { expect, test } from './fixtures';
import { fling, swipe } from './fling';
import { findBadTexts } from './see';

async function openGallery(page: Page, query = ''): Promise<void> {
  await page.goto(`/app?gallery${query}`);
  await expect(page.getByTestId('Gallery_Scroll')).toBeVisible();
  await page.evaluate(() => document.fonts.ready);
}

async function heightOf(place: Locator): Promise<number> {
  return (await place.boundingBox())?.height ?? 0;
}

test('toasts: one for each id, gone after their time, and an answer hides its question', async ({ page }) => {
  await openGallery(page);
  const messages = page.getByTestId('Toast_Message');
  await page.getByTestId('Toast plain').click();
  await page.getByTestId('Toast plain').click();
  await expect(messages).toHaveCount(1);
  await expect(messages).toBeInViewport();
  // Measured beside the screen, which must not make the page scroll sideways.
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(390);
  await expect(messages).toHaveCount(0);

  await page.getByTestId('Toast titled').click();
  await page.getByTestId('Toast question').click();
  await expect(messages).toHaveCount(2);
  // The lowest stands clear of the system's buttons.
  await page.evaluate(() => window.__platform.setInsets({ bottom: 48 }));
  const lowest = page.getByTestId('ToastConfirm1');
  await expect.poll(async () => (await lowest.boundingBox())?.y).toBeLessThan(844 - 48 - 30);
  await lowest.click();
  await expect(page.getByTestId('Gallery_Answer')).toHaveText('sign in');
  await expect(messages).toHaveCount(1);
  await page.getByTestId('Toast hide').click();
  await expect(messages).toHaveCount(0);
});

test('the sheet rests at the next height after a fling and closes by its backdrop', async ({ page }) => {
  await openGallery(page);
  const state = page.getByTestId('Gallery_Sheet');
  const sheet = page.getByTestId('BottomSheet_Sheet');
  const top = async () => Math.round((await sheet.boundingBox())?.y ?? 0);
  await expect(sheet).toBeHidden();
  await page.getByTestId('Sheet').click();
  await expect.poll(top).toBe(844 - 240);

  const flingSheet = async (y: number) => fling(page, { x: 195, y: (await top()) + 14 }, { x: 0, y });
  await flingSheet(-80);
  await expect(state).toHaveText('sheet 1');
  await expect.poll(top).toBe(844 - 420);

  await page.setViewportSize({ width: 844, height: 500 });
  await expect.poll(top).toBe(500 - 420);
  await page.setViewportSize({ width: 390, height: 844 });
  await expect.poll(top).toBe(844 - 420);

  await page.mouse.click(195, 40);
  await expect(state).toHaveText('sheet closed');
  await expect(sheet).toBeHidden();

  await page.getByTestId('Sheet').click();
  await expect.poll(top).toBe(844 - 240);
  await flingSheet(120);
  await expect(state).toHaveText('sheet closed');

  // As a keyboard does that goes together with the sheet.
  await page.getByTestId('Sheet').click();
  await expect.poll(top).toBe(844 - 240);
  await page.mouse.click(195, 40);
  await page.evaluate(() => {
    const root = document.getElementById('root');
    if (root) root.style.height = '700px';
  });
  await expect(state).toHaveText('sheet closed');
  await expect(sheet).toBeHidden();
});

test.describe('with a finger', () => {
  test.use({ hasTouch: true });

  test('the sheet moves by its text; at its full height the text scrolls first', async ({ page }) => {
    await openGallery(page);
    const state = page.getByTestId('Gallery_Sheet');
    const list = page.getByTestId('Gallery_SheetList');
    const scrolled = () => list.evaluate((element) => element.scrollTop);
    await page.getByTestId('Sheet list').click();
    await expect(state).toHaveText('sheet 0');
    await (await page.getByTestId('BottomSheet_Sheet').elementHandle())?.waitForElementState('stable');
    await swipe(page, { x: 150, y: 700 }, { x: 0, y: -150 });
    await expect(state).toHaveText('sheet 1');
    await swipe(page, { x: 150, y: 600 }, { x: 0, y: -250 });
    await expect(state).toHaveText('sheet 2');
    await swipe(page, { x: 150, y: 600 }, { x: 0, y: -200 });
    await expect.poll(scrolled).toBeGreaterThan(0);
    await swipe(page, { x: 150, y: 400 }, { x: 0, y: 400 });
    await expect.poll(scrolled).toBe(0);
    await expect(state).toHaveText('sheet 2');
    await swipe(page, { x: 150, y: 400 }, { x: 0, y: 300 });
    await expect(state).toHaveText('sheet 1');
  });
});

test('going offline slides the banner in and lifts the app, going online takes it away', async ({ page }) => {
  await openGallery(page);
  const app = page.getByTestId('Gallery');
  const banner = page.getByTestId('OfflineToasterBody');
  await expect(banner).toHaveCount(0);
  expect(await heightOf(app)).toBe(844);

  await page.evaluate(() => window.__platform.setConnectivity({ isConnected: false }));
  await expect.poll(() => heightOf(app)).toBe(844 - 64);
  await expect(banner).toBeInViewport({ ratio: 1 });

  await page.evaluate(() => window.__platform.setConnectivity({ isConnected: true, type: 'wifi' }));
  await expect(banner).toHaveCount(0);
  expect(await heightOf(app)).toBe(844);
});

test('dialogs and the tooltip answer through their own buttons, rows and switches take presses', async ({ page }) => {
  await openGallery(page);
  const answer = page.getByTestId('Gallery_Answer');
  await page.getByTestId('Dialog').click();
  await page.keyboard.press('Escape');
  await page.getByTestId('Dialog_Ok').click();
  await expect(answer).toHaveText('OK');
  await page.getByTestId('Dialog download').click();
  await page.getByTestId('DownloadDialog_UseWifi').click();
  await expect(answer).toHaveText('Wi-Fi');
  await page.getByTestId('Dialog native').click();
  await page.getByRole('alertdialog').getByText('Cancel').click();
  await expect(answer).toHaveText('CANCEL');

  const card = page.getByTestId('Tooltip_Content');
  const info = page.getByTestId('InfoMsg_InfoButton');
  await info.scrollIntoViewIfNeeded();
  const { x = 0, y = 0 } = (await info.boundingBox()) ?? {};
  await page.mouse.click(x - 8, y - 8); // a finger is larger than the button
  await card.click({ position: { x: 20, y: 20 } });
  await expect(card).toBeVisible();
  await page.mouse.click(380, 20);
  await expect(card).toBeHidden();

  await page.getByText('New', { exact: true }).last().scrollIntoViewIfNeeded();
  await page.getByTestId('Quality_1080').click();
  await expect(page.getByTestId('Quality_1080')).toBeChecked();
  await expect(page.getByTestId('Quality_720')).not.toBeChecked();
  await page.getByRole('switch', { name: 'Toggle setting' }).first().click();
  await expect(page.getByTestId('Toggle')).toBeChecked();
  await page.getByTestId('Toggle_kept').click();
  await expect(page.getByTestId('Toggle_kept')).not.toBeChecked();
  await page.getByTestId('Pill_Remove').first().click();
  await expect(page.getByText('Remove 1')).toBeVisible();
});

test('with large text in a low window a question can be answered, a notice is whole, and the offline banner covers nothing', async ({
  page,
}) => {
  await page.setViewportSize({ width: 720, height: 320 });
  await openGallery(page, '&fontScale=2');
  await page.getByTestId('Dialog').click();
  await expect(page.getByTestId('Dialog_Ok')).toBeInViewport({ ratio: 1 });
  await page.getByTestId('Dialog_Ok').click();
  await page.getByTestId('InfoMsg_InfoButton').last().click();
  await expect(page.getByTestId('InfoMsg_DismissButton')).toBeInViewport({ ratio: 1 });
  await page.getByTestId('InfoMsg_DismissButton').click();

  // A device that turns has less room for each line.
  await page.getByTestId('Toast titled').click();
  const toast = page.getByTestId('ToasterProvider');
  await expect(toast.getByTestId('Toast_Message')).toBeInViewport();
  await page.setViewportSize({ width: 320, height: 720 });
  await expect
    .poll(() => page.evaluate(findBadTexts).then((texts) => texts.filter((text) => /views/.test(text))))
    .toEqual([]);
  await expect(toast.getByTestId('Toast_Message')).toBeInViewport({ ratio: 1 });

  await page.evaluate(() => window.__platform.setConnectivity({ isConnected: false }));
  const app = page.getByTestId('Gallery_Scroll');
  await expect
    .poll(async () => {
      const [above, banner] = [await app.boundingBox(), await page.getByTestId('OfflineToaster').boundingBox()];
      return above && banner && above.y + above.height <= banner.y;
    })
    .toBe(true);
});

test('a part that fails to draw disappears alone', async ({ page }) => {
  await openGallery(page);
  await expect(page.getByTestId('Gallery_Fragile')).toBeVisible();
  await page.getByTestId('Break').click();
  await expect(page.getByTestId('Gallery_Fragile')).toHaveCount(0);
  await expect(page.getByTestId('Break')).toBeVisible();
});

test.describe('in Arabic', () => {
  test.use({ locale: 'ar' });

  for (const query of ['', '&fontScale=2']) {
    test(`no text is cut off or lies over another${query && ', also at twice the size'}`, async ({ page }) => {
      await openGallery(page, query);
      await expect(page.locator('html')).toHaveAttribute('dir', 'rtl');
      await expect(page.getByTestId('OfflineToaster')).toHaveCount(0);
      expect(await page.evaluate(findBadTexts)).toEqual([]);
    });
  }
});

test('an automatic check of accessibility finds nothing serious', async ({ page }) => {
  await openGallery(page);
  const check = async () => {
    // The palette's contrasts are given.
    const { violations } = await new AxeBuilder({ page }).disableRules(['color-contrast']).analyze();
    return violations
      .filter(({ impact }) => impact === 'serious' || impact === 'critical')
      .map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html.slice(0, 300)).join('\n')}`);
  };
  expect(await check()).toEqual([]);
  await page.getByTestId('Dialog').click();
  await expect(page.getByRole('dialog', { name: 'Remove' })).toBeVisible();
  expect(await check()).toEqual([]);
});
