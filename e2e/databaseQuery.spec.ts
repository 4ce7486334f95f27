import { expect, test } from '@playwright/test';
import { mountPage } from './mountPage';

test('queries wait for the database, not for a network, and share what they loaded until it is invalidated', async ({
  page,
  context,
}) => {
  await mountPage(page, 'databaseQuery');
  await context.setOffline(true);
  await expect(page.getByText('talks: idle')).toHaveCount(2);
  await page.evaluate(() => window.queries.open());
  await expect(page.getByText('talks: answer 1')).toHaveCount(2);
  await expect(page.getByText('off: idle')).toBeVisible();

  await page.getByText('off: idle').click();
  await expect(page.getByText('off: answer 1')).toBeVisible();

  await page.evaluate(async () => {
    const { queryClient, isDatabaseQuery } = window.queries;
    queryClient.setQueryData(['service'], 1);
    await queryClient.invalidateQueries({ predicate: isDatabaseQuery });
  });
  await expect(page.getByText('talks: answer 2')).toHaveCount(2);
  const isServiceStale = await page.evaluate(
    () => window.queries.queryClient.getQueryState(['service'])?.isInvalidated ?? null,
  );
  expect(isServiceStale).toBe(false);
  expect(await page.evaluate(() => window.queries.loads)).toEqual({ talks: 2, off: 1 });
});
