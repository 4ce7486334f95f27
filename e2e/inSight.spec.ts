import { expect, type Page, test } from '@playwright/test';
import { mountPage } from './mountPage';

type World = Parameters<Window['inSight']['change']>[0];
const change = (page: Page, world: World) => page.evaluate((changed) => window.inSight.change(changed), world);
const look = (page: Page, isLookedAt: boolean) => page.evaluate((is) => window.inSight.look(is), isLookedAt);
const row = (id: string, text = id) => ({ id, text });

test('a list shows the newest rows until somebody touches it or reads it for a while, then they stay', async ({
  page,
}) => {
  await page.clock.install();
  await mountPage(page, 'inSight');
  const rows = page.getByTestId('rows');
  const bring = (...ids: readonly string[]) => change(page, { rows: ids.map((id) => row(id)) });
  const leaveFor = async (time: string) => {
    await page.evaluate(() => window.__platform.setAppState('background'));
    await page.clock.fastForward(time);
    await page.evaluate(() => window.__platform.setAppState('active'));
  };
  await bring('a', 'b');
  await bring('new', 'b');
  await expect(rows, 'nobody has touched them').toHaveText('new b');

  await rows.click();
  await change(page, { rows: [row('newer'), row('b', 'B')] });
  await expect(rows, 'what arrives waits').toHaveText('new B');
  await change(page, { asked: 'oldest' });
  await expect(rows, 'what was asked for shows').toHaveText('newer B');

  await bring('c');
  await leaveFor('09:00');
  await expect(rows, 'back before long').toHaveText('newer B');
  await leaveFor('11:00');
  await expect(rows, 'a new look at the app').toHaveText('c');

  await bring('d');
  await expect(rows).toHaveText('d');
  await page.clock.fastForward('00:31');
  await bring('e');
  await expect(rows, 'somebody reads them').toHaveText('d');
  await look(page, false);
  await look(page, true);
  await expect(rows, 'a new look at the page').toHaveText('e');
});

test('what comes late fills the room that stands, and leaves it standing while somebody looks', async ({ page }) => {
  await mountPage(page, 'inSight');
  const top = async () => (await page.getByTestId('below').boundingBox())?.y;
  const before = await top();
  await change(page, { late: 'comes late' });
  await expect(page.getByText('comes late')).toBeVisible();
  expect(await top()).toBe(before);
  await change(page, { late: '-' });
  await expect(page.getByText('comes late')).toHaveCount(0);
  expect(await top(), 'there is none after all').toBe(before);
  await look(page, false);
  await look(page, true);
  await expect.poll(top, 'nobody needs the room any more').toBeLessThan(before ?? 0);
});

test('a service that fails is asked again until it answers, while somebody looks', async ({ page, context }) => {
  await mountPage(page, 'inSight');
  const answer = page.getByTestId('service');
  const tries = () => page.evaluate(() => window.inSight.tries());
  await expect(answer).toHaveText('failed');
  await expect.poll(tries, 'without anybody doing anything').toBeGreaterThan(1);
  await expect(answer).toHaveText('failed');

  await look(page, false);
  await change(page, { answer: 'there it is' });
  const asked = await tries();
  await page.waitForTimeout(5_000); // longer than the rest before the next try
  expect(await tries(), 'nobody looks').toBe(asked);
  await context.setOffline(true);
  await look(page, true);
  await expect(answer).toHaveText('failed');
  await context.setOffline(false);
  await expect(answer).toHaveText('there it is');
});
