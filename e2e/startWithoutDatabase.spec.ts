/*
 * Starts the app with a database that is damaged, and with one whose opening hangs. Both tests let
 * the app run normally first, then spoil the database through window.__platform and reload, so
 * that a fresh start meets the fault. The second compares the texts from before the reload with
 * those after it.
 */
import { enterAsGuest } from './account';
import { expect, test } from './fixtures';

test('a damaged database is replaced by the one that ships with the app', async ({ app }) => {
  await expect(app.getByText("Let's go!")).toBeVisible();
  await app.evaluate(() => window.__platform.importDatabase('vyk_livestore.db', new Uint8Array(9999)));
  // The wait begins before the reload and is awaited after it; begun later, it could miss the
  // message.
  const isOpen = app.waitForEvent('console', (message) =>
    message.text().includes('[DatabaseProvider] Database initialized successfully'),
  );
  await app.reload();
  await isOpen;
  await expect(app.getByText("Let's go!")).toBeVisible();
});

test("while the database is still being opened, home's first screen is whole, in the reader's language, and no list says that it is empty", async ({
  app,
}) => {
  await app.goto('/app?locales=ar');
  await enterAsGuest(app);
  await app.waitForFunction(() => window.__app.home().snapshot !== null); // after the first sync
  const firstScreen = async () => {
    const ids = ['Spotlight_Topic', 'Spotlight_Title', 'Home_LanguageLabel', 'VocariRibbon_Title'];
    return Promise.all(ids.map((id) => app.getByTestId(id).textContent()));
  };
  const talk = await app.evaluate(() => window.__app.home().displayed?.videosFromNewest[0]?.id);
  const kept = () =>
    app.evaluate(async () => {
      const records = Object.entries(await window.__platform.keyValue());
      // Without such a record this gives the text 'undefined', which does not match, so the poll
      // asks again.
      return String(records.find(([key]) => key.endsWith(':screen'))?.[1]);
    });
  // Some time after home's content has changed.
  await expect.poll(kept).toContain(`["video","${talk}","translation","ar"]`);
  const seen = await firstScreen();
  // Arabic letters prove the language here; the comparison after the reload then carries that
  // proof over.
  expect(seen[1]).toMatch(/[\u0600-\u06ff]/);

  await app.evaluate(() => window.__platform.fail('sqlite', 'open', 'hang'));
  await app.reload();
  await expect(app.getByTestId('Spotlight')).toBeVisible();
  expect(await firstScreen()).toEqual(seen);

  await app.evaluate(() => {
    // With an entry in the history, the list would be wrong to call itself empty.
    window.__app.podcasts.setState({ history: [{ id: 'e1', timestamp: 1 }], progress: { e1: 0.4 } });
    window.__app.navigation.navigateToMyLibrary();
  });
  await app.getByTestId('TrayDismissButton').click();
  await app.getByTestId('Library_Tab_KeepListening').click();
  await expect(app.getByTestId('MyLibrary_KeepListening').getByRole('progressbar')).toBeVisible();
});
