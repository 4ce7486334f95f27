import type { Page } from '@playwright/test';
import { enterAsGuest, MARA, signIn } from './account';
import { expect, test } from './fixtures';

const openSettings = async (app: Page) => {
  await expect(app.getByTestId('HomeScreen')).toBeVisible();
  await app.evaluate(() => window.__app.navigation.navigateToSettings());
  await expect(app.getByTestId('ProfileHeader')).toBeVisible();
};
const lightMode = (app: Page) => app.getByTestId('Settings_LightModeToggle').and(app.getByRole('switch'));
const mails = (app: Page) =>
  app.evaluate(() =>
    window.__platform.calls
      .filter(({ facility, operation }) => facility === 'links' && operation === 'open')
      .map(({ arguments: [url] }) => new URL(String(url)).searchParams.get('body')),
  );

test('a choice holds at once and after a restart; another language brings its talks along', async ({
  app,
  control,
}) => {
  await enterAsGuest(app);
  await openSettings(app);
  await expect(app.getByTestId('UserMain_SignInButton')).toHaveText('Create Account or Sign In');
  await expect(app.getByText('Delete my VYK account')).toHaveCount(0);
  await lightMode(app).click();
  await expect(app.getByText('My Profile')).toHaveCSS('color', 'rgb(17, 17, 17)');
  const buttonsOfSystem = () =>
    app.evaluate(() => {
      const looks = window.__platform.calls.filter(({ operation }) => operation === 'setNavigationBar');
      return looks.map(({ arguments: [look] }) => (look as { style?: string }).style).findLast(Boolean);
    });
  expect(await buttonsOfSystem()).toBe('dark');

  await app.getByTestId('UserLanguagesScreenOption').click();
  await app.getByTestId('UserAppLanguage').click();
  await control.fault({ host: 'cdn', path: 'translations/fr', delayMs: 3_000, times: 1 });
  await app.getByTestId('AppLanguage_fr').click();
  await expect(app.getByTestId('ContentLoading')).toBeVisible();
  // Left while the texts are on their way, for a language that no talk is translated into.
  await app.getByTestId('HeaderBackButton').last().click();
  await app.getByTestId('UserAppLanguage').click();
  await app.getByTestId('AppLanguage_de').click();
  const locale = () => app.evaluate(() => window.__app?.settings.getState().appLocale);
  await expect.poll(locale).toBe('de');
  await expect(app.getByTestId('ContentLoading')).toHaveCount(0);
  await expect
    .poll(() => control.log('cdn', 'translations/fr'))
    .toContainEqual(expect.objectContaining({ status: 200 }));
  expect(await locale()).toBe('de');
  await app.getByTestId('AppLanguage_fr').click();
  await expect(app.getByTestId('Settings_UserAppLanguage')).toContainText('Français');
  await expect(app.getByTestId('Settings_TranslationVersionValue')).toHaveText(/^\d{13}$/);

  await app.evaluate(() => window.__app.settings.persist.saved());
  await app.reload();
  await expect.poll(locale).toBe('fr');
  await expect(app.getByTestId('BottomTab')).toContainText('Accueil');
  expect(await app.evaluate(() => window.__app.settings.getState().appTheme)).toBe('light');
});

test('feedback leaves as a mail that says what support needs; without a mail app the text stays, and support hears of a page that nothing opens', async ({
  app,
  control,
}) => {
  const text = 'Sound & picture? é\nsecond line';
  await enterAsGuest(app);
  await openSettings(app);
  await app.getByTestId('UserFeedbackScreenOption').click();
  await app.getByTestId('FeedbackInput').fill(text);
  await app.evaluate(() => window.__platform.refuseLinks(true));
  await app.getByTestId('SubmitButton').click();
  await expect(app.getByText('Oops. Something went wrong.')).toBeVisible();
  await expect(app.getByTestId('FeedbackInput')).toHaveValue(text);

  await app.evaluate(() => window.__platform.refuseLinks(false));
  await app.getByTestId('SubmitButton').dblclick();
  await expect(app.getByTestId('FeedbackInput')).toHaveCount(0);
  await expect(app.getByTestId('ProfileHeader')).toBeVisible(); // the second tap closed nothing more
  const [, mail, ...others] = await mails(app);
  expect(mail).toMatch(/^Sound & picture\? é\nsecond line\n{3}-{42}\n\nTimestamp: /);
  expect(others).toEqual([]);

  await app.evaluate(() => window.__platform.refuseLinks(true));
  await app.getByTestId('UserPrivacyPolicyScreenOption').click();
  const rows = async () => {
    const records = (await control.log('sdk', '^/embrace')).map(
      ({ body }) => body as { readonly properties?: { readonly context?: string } },
    );
    return records.map(({ properties }) => JSON.parse(properties?.context ?? '{}').item?.externalPath);
  };
  await expect.poll(rows).toContain('privacyPolicy');
});

test('each answer about new recommendations shows as chosen', async ({ app }) => {
  await signIn(app, MARA);
  await openSettings(app);
  await app.evaluate(() => window.__app.navigation.navigate('UserNotificationPersonalizedRecommendationsScreen'));
  const answer = (name: string) => app.getByRole('radio', { name, exact: true });
  await expect(answer('Yes')).toBeChecked();
  await answer('No').click();
  await expect(answer('No')).toBeChecked();
  await expect(answer('Yes')).not.toBeChecked();
});

test('who asks for the end of an account learns whether that worked, and may say why', async ({ app, control }) => {
  await signIn(app, MARA);
  await openSettings(app);
  const ask = async () => {
    await app.getByTestId('DeleteButton').click();
    await app.getByTestId('DeletionConfirmationDialog_Confirm').click();
    await expect(app.getByTestId('DeletionResultDialog_Ok')).toBeVisible();
  };
  await app.getByText('Delete my VYK account').click();
  await app.getByTestId('DeleteAccount_ConsentToggle').press('Enter'); // a key ticks it, too
  await control.fault({ host: 'devices', path: 'deactivate', status: 403 });
  await ask();
  await expect(app.getByText('Failed to request the account deletion.')).toBeVisible();
  await app.getByTestId('DeletionResultDialog_Ok').click();

  // The answer to a request that is still under way finds the question open again.
  await app.getByTestId('DeleteButton').click();
  await expect(app.getByTestId('DeletionConfirmationDialog')).toBeVisible();
  await app.evaluate(() => window.__platform.openLink('https://vyk.example/talks/70101'));
  await expect(app.getByTestId('DeletionConfirmationDialog'), 'a talk is in sight').toBeHidden();
  await app.evaluate(() => window.__platform.pressBack());
  await expect(app.getByTestId('DeletionConfirmationDialog')).toBeVisible();
  await app.evaluate(() => window.__app.user.getState().deleteMyAccountResultSet('FAILED'));
  await expect(app.getByTestId('DeletionResultDialog')).toBeVisible();
  await expect(app.getByTestId('DeletionConfirmationDialog')).toBeHidden();
  await app.getByTestId('DeletionResultDialog_Ok').click();

  await control.clearFaults();
  await ask();
  await app.getByTestId('DeletionResultDialog_Ok').click();
  await expect(app.getByTestId('DeletionSurvey')).toBeVisible();
  expect(await control.log('devices', 'deactivate')).toHaveLength(2);
  const tickets = await control.log('help', 'tickets');
  expect(tickets.map(({ method }) => method)).toEqual(['POST', 'PUT', 'POST']); // the first was taken back
});
