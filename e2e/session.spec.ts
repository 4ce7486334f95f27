import { expect, test } from './fixtures';
import { mountPage } from './mountPage';

test('what changes in the video session draws only who reads it', async ({ page }) => {
  await mountPage(page, 'session');
  const drawings = () => page.evaluate(() => window.drawings);
  await expect.poll(drawings).toEqual({ mode: 1, several: 1, pill: 1 });
  await page.evaluate(() => window.session.setVocariPillFrame({ x: 1, y: 2, width: 100, height: 34 }));
  await expect.poll(drawings).toEqual({ mode: 1, several: 1, pill: 2 });
  await page.evaluate(() => window.session.setPlayerMode('full'));
  await expect.poll(drawings).toEqual({ mode: 2, several: 2, pill: 2 });
});
