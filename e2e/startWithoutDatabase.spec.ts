import { expect, test } from './fixtures';

test('a second tab says that it cannot start, and does so on request once the first is closed', async ({
  app,
  context,
}) => {
  const welcome = "Let's go!";
  await expect(app.getByText(welcome)).toBeVisible();
  const second = await context.newPage();
  await second.goto('/app');
  await expect(second.getByText('failed to start')).toBeVisible();
  await app.close();
  await second.getByText('Refresh').click();
  await expect(second.getByText(welcome)).toBeVisible();
});

test('a damaged database shows a screen that says so', async ({ app }) => {
  await app.evaluate(() => window.__platform.importDatabase('vyk_livestore.db', new Uint8Array(9999)));
  await app.reload();
  await expect(app.getByText('failed to start')).toBeVisible();
  await expect(app.getByText('Refresh')).toBeVisible();
});
