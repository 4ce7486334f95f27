import { expect, test } from './fixtures';

test('a second tab says that it cannot start, and does so on request once the first is closed', async ({
  app,
  context,
}) => {
  const welcome = "Let's go!";
  await expect(app.getByText(welcome)).toBeVisible();
  const second = await context.newPage();
  await second.goto('/app');
  await expect(second.getByText('try again in a moment')).toBeVisible();
  await app.close();
  await second.getByText('Refresh').click();
  await expect(second.getByText(welcome)).toBeVisible();
});

test('a damaged database is replaced by the one that ships with the app', async ({ app }) => {
  await expect(app.getByText("Let's go!")).toBeVisible();
  await app.evaluate(() => window.__platform.importDatabase('vyk_livestore.db', new Uint8Array(9999)));
  const isOpen = app.waitForEvent('console', (message) =>
    message.text().includes('[DatabaseProvider] Database initialized successfully'),
  );
  await app.reload();
  await isOpen;
  await expect(app.getByText("Let's go!")).toBeVisible();
});
