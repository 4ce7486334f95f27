import type { Page } from '@playwright/test';
import { enterAddress, enterPassword, MARA, NOOR, openSignIn, signIn } from './account';
import type { ControlClient } from './control';
import { expect, test } from './fixtures';
import { playTalk, storedProgress } from './playing';

const AUTHORIZE = '/users/authorize/';
const user = (app: Page) => app.evaluate(() => window.__app.user.getState());
const session = async (app: Page) => {
  const { accessToken, cookie, isAuthenticated } = await user(app);
  return { accessToken, cookie, isAuthenticated };
};
const SIGNED_OUT = { accessToken: null, cookie: null, isAuthenticated: false };
const SIGNED_IN = { accessToken: expect.any(String), cookie: expect.any(String), isAuthenticated: true };

/** What reached the error tracker's service. */
async function reports(control: ControlClient): Promise<readonly unknown[]> {
  const records = (await control.log('sdk', '^/embrace')).map(({ body }) => body as { readonly operation: string });
  return records.filter(({ operation }) => operation === 'logHandledError');
}

test('by e-mail: the address is looked up, a wrong password is told on the screen alone, the right one signs in', async ({
  app,
  control,
}) => {
  await openSignIn(app);
  await enterAddress(app, MARA.email);
  await enterPassword(app, 'not-my-password');
  await expect(app.getByTestId('SignInScreen').getByTestId('LoginError')).toBeVisible();
  expect(await session(app)).toEqual(SIGNED_OUT);
  expect(await reports(control)).toEqual([]);

  await control.fault({ host: 'devices', path: 'get_personalized_content', delayMs: 300_000 });
  await enterPassword(app, MARA.password);
  await expect(app.getByTestId('HomeScreen')).toBeVisible();
  await expect(app.getByTestId('WelcomeScreen')).toBeHidden();
  expect(await session(app)).toEqual(SIGNED_IN);
  const { likedList, savedList, historyList } = await user(app);
  expect([likedList.length, savedList.length, historyList.length]).toEqual([3, 4, 24]);
  const asked = [...(await control.log('auth')), ...(await control.log('devices', AUTHORIZE))];
  expect(asked.map(({ path, status }) => [path, status])).toEqual([
    ['/users/new.json', 200],
    ['/users/status.json', 200],
    ['/api/v1/users/authorize/react_native_v1.json', 401],
    ['/api/v1/users/authorize/react_native_v1.json', 200],
  ]);
});

test('slow answers, hasty fingers and the back button take nobody where they did not want to go', async ({
  app,
  control,
}) => {
  await openSignIn(app);
  const password = app.getByTestId('SignInScreen');
  // The address is corrected while the first one is still being looked up.
  await control.fault({ host: 'auth', path: 'status', delayMs: 1_000, times: 1 });
  await enterAddress(app, MARA.email);
  await enterAddress(app, NOOR.email);
  await expect(password.getByTestId('IntroEmail')).toHaveText(NOOR.email);
  await enterPassword(app, 'not-my-password');
  await expect(password.getByTestId('LoginError')).toBeVisible();

  // "Skip" lies where "Cancel" was.
  await password.getByTestId('Cancel').dblclick();
  await expect(password).toBeHidden();
  await enterAddress(app, MARA.email);
  await expect(password.getByTestId('IntroEmail')).toHaveText(MARA.email);
  await expect(password.getByTestId('LoginError')).toBeHidden();

  await control.fault({ host: 'devices', path: AUTHORIZE, delayMs: 1_000, status: 401, times: 1 });
  await enterPassword(app, MARA.password);
  await expect(app.getByTestId('ContentLoading')).toBeVisible();
  await app.evaluate(() => window.__platform.pressBack());
  await expect(app.getByTestId('ContentLoading')).toBeHidden();
  await expect(password.getByTestId('LoginError')).toBeVisible();
});

test('by Google: closing the sheet changes nothing, a failure is told, an account signs in', async ({
  app,
  control,
}) => {
  await openSignIn(app);
  const open = () =>
    app.getByTestId('GoogleSocialSignIn').evaluate((button: HTMLElement) => {
      for (const _ of [1, 2]) button.click(); // opens one sheet
    });
  const error = app.getByTestId('AuthScreen').getByTestId('LoginError');

  await open();
  await app.getByTestId('GoogleSheet_Cancel').click();
  await expect(app.getByTestId('GoogleSheet')).toBeHidden();
  await expect(error).toBeHidden();
  expect(await session(app)).toEqual(SIGNED_OUT);
  expect(await control.log('devices', AUTHORIZE)).toEqual([]);

  await open();
  await app.getByTestId('GoogleSheet_NO_PLAY_SERVICES').click();
  await expect(error).toBeVisible();

  await open();
  await app.getByTestId('GoogleSheet_june@vyk.example').click();
  await expect.poll(() => session(app)).toEqual(SIGNED_IN);
});

test('someone new through Google gives a name first, which the service keeps', async ({ app, control }) => {
  await openSignIn(app);
  await app.getByTestId('GoogleSocialSignIn').click();
  await app.getByTestId('GoogleSheet_someone.new@vyk.example').click();
  const screen = app.getByTestId('SignUpNameScreen');
  await screen.locator('input').first().fill(' Ada ');
  // A look into another app, whose end brings the profile up to date.
  for (const state of ['background', 'active'] as const) {
    await app.evaluate((next) => window.__platform.setAppState(next), state);
  }
  await expect.poll(async () => (await control.log('devices', '/profile/')).length).toBeGreaterThan(0);
  await screen.locator('input').last().fill('Lund');
  await screen.getByTestId('Next').click();
  await expect(screen).toBeHidden();
  const [update] = await control.log('auth', '^/v2/account.json');
  expect(update).toMatchObject({ status: 200, body: { 'user[first_name]': 'Ada', 'user[last_name]': 'Lund' } });
  expect((await user(app)).profile).toMatchObject({ first_name: 'Ada', last_name: 'Lund' });
});

test('an unknown address gets a new account, which is signed in at once', async ({ app, control }) => {
  await openSignIn(app);
  await enterAddress(app, 'ada@vyk.example');
  const screen = app.getByTestId('SignUpScreen');
  await screen.getByTestId('FirstName').locator('input').fill('Ada');
  await screen.getByTestId('LastName').locator('input').fill('Lund');
  await screen.getByTestId('Password').locator('input').fill('violet marble+lantern & 42');
  await screen.getByTestId('Next').dblclick(); // a second request would find the address taken
  await expect(app.getByTestId('TopicsScreen')).toBeVisible();
  expect(await session(app)).toEqual(SIGNED_IN);
  expect((await user(app)).profile).toMatchObject({ email: 'ada@vyk.example', first_name: 'Ada', last_name: 'Lund' });
  expect(await reports(control)).toEqual([]);
});

test('of two people in turn, each signed out in the middle of a talk, nothing of one is left for the other', async ({
  app,
  control,
}) => {
  const TALK = '70101';
  /** All that this device keeps, but for what may wait for the same person's return. */
  const kept = async () => {
    const records = Object.entries(await app.evaluate(() => window.__platform.keyValue()));
    return JSON.stringify(records.filter(([key]) => !/^(@home_snapshot|topics_skipped)/.test(key)));
  };
  for (const [account, traces] of [
    [MARA, [MARA.email, 'Lindqvist']],
    [NOOR, [NOOR.email]],
  ] as const) {
    await signIn(app, account);
    const { accessToken } = await user(app);
    if (account === NOOR) await app.getByTestId('Topics_SkipWrapper').getByTestId('SkipSignInLink').click();
    await expect(app.getByTestId('BottomTab_Home')).toBeVisible();
    expect(await storedProgress(app)).toEqual({});
    await expect(app.getByTestId('MiniPlayer_Title')).toBeHidden();
    await playTalk(app, TALK);
    await expect.poll(() => storedProgress(app)).toHaveProperty(TALK);

    await app.evaluate(() => window.__app.user.getState().signOut());
    await control.clearLog();
    await expect(app.getByTestId('WelcomeScreen')).toBeVisible();
    await expect(app.getByTestId('Player_HlsVideo')).toHaveCount(0);
    await expect.poll(kept).not.toContain('sailthru_cookie');
    expect(await storedProgress(app)).toEqual({});
    for (const trace of [...traces, String(accessToken)]) expect(await kept()).not.toContain(trace);
    await app.reload();
    await expect(app.getByTestId('WelcomeScreen')).toBeVisible();
    // Analytics still delivers what happened before the sign-out.
    const asked = JSON.stringify((await control.log()).filter(({ host }) => !host.startsWith('events.')));
    for (const trace of [...traces, String(accessToken)]) expect(asked).not.toContain(trace);
  }
});

test('signing out with a service that hangs ends after ten seconds, and nothing of the user stays', async ({
  app,
  control,
  context,
}) => {
  await openSignIn(app);
  await enterAddress(app, MARA.email);
  await enterPassword(app, MARA.password);
  await expect.poll(() => session(app)).toEqual(SIGNED_IN);
  expect(await context.cookies()).not.toEqual([]);
  await app.evaluate(async () => {
    const { user, settings } = window.__app;
    settings.setState({ appTheme: 'light' });
    await user.getState().handleEngagement('1003', 'like');
  });
  await control.fault({ host: 'devices', path: 'activity', delayMs: 300_000 });
  const took = await app.evaluate(async () => {
    const start = performance.now();
    await window.__app.user.getState().signOut();
    return performance.now() - start;
  });
  expect(took).toBeLessThan(30_000); // long before the answer
  await expect(app.getByTestId('WelcomeScreen')).toBeVisible();
  expect(await user(app)).toMatchObject({ ...SIGNED_OUT, likedList: [], profile: null, email: null });
  expect(await context.cookies()).toEqual([]);

  await app.reload();
  await app.waitForFunction(() => window.__app?.user.persist.hasHydrated());
  expect(await session(app)).toEqual(SIGNED_OUT);
  expect(await app.evaluate(() => window.__app.settings.getState().appTheme)).toBe('light');
});

test('a deletion that the service refuses closes its ticket again', async ({ app, control }) => {
  await signIn(app);
  await control.fault({ host: 'devices', path: '/deactivate/', status: 500 });
  const remove = () =>
    app.evaluate(async () => {
      await window.__app.user.getState().deleteMyAccount();
      return window.__app.user.getState().deleteMyAccountResult;
    });
  expect(await remove()).toBe('FAILED');
  const tickets = async () => (await control.log('help')).map(({ method, path, body }) => [method, path, body]);
  const requester = { name: 'Mara Lindqvist', email: MARA.email };
  expect(await tickets()).toEqual([
    ['POST', '/api/v2/tickets.json', { ticket: expect.objectContaining({ requester }) }],
    ['PUT', '/api/v2/tickets/7001', { ticket: { status: 'closed' } }],
  ]);

  await control.clearFaults();
  expect(await remove()).toBe('SUCCESS');
  expect(await tickets()).toHaveLength(3);
});
