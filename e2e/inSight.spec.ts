import { expect, type Page, test } from '@playwright/test';
import { mountPage } from './mountPage';

type World = Parameters<Window['inSight']['change']>[0];
const change = (page: Page, world: World) => page.evaluate((changed) => window.inSight.change(changed), world);
const look = (page: Page, isLookedAt: boolean) => page.evaluate((is) => window.inSight.look(is), isLookedAt);
const row = (id: string, text = id) => ({ id, text });

test('a list that somebody looks at keeps its rows and says the newest of them', async ({ page }) => {
  await mountPage(page, 'inSight');
  const rows = page.getByTestId('rows');
  await change(page, { rows: [row('a'), row('b')] });
  await expect(rows, 'the first ones show at once').toHaveText('a b');

  await change(page, { rows: [row('new'), row('b', 'B')] });
  await expect(rows, 'what arrives waits').toHaveText('a B');
  await change(page, { asked: 'oldest', rows: [row('new'), row('b', 'B')] });
  await expect(rows, 'what was asked for shows').toHaveText('new B');

  await change(page, { rows: [row('newer')] });
  await expect(rows).toHaveText('new B');
  await look(page, false);
  await look(page, true);
  await expect(rows, 'a new look').toHaveText('newer');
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
