import type { Page } from '@playwright/test';
import { enterAsGuest, MARA, NOOR, signIn, signInByHand } from './account';
import { extendLimits } from './extendLimits';
import { expect, test } from './fixtures';

const HOME = 'OnBoardedNav/HomeStack/HomeScreen';
const PROFILE = '/v1/profile/';
const PERSONAL = 'get_personalized_content';

const user = (app: Page) => app.evaluate(() => window.__app.user.getState());
const route = (app: Page) => app.evaluate(() => window.__app?.navigation.getCurrentRoutePath());
const like = (app: Page, id: string) =>
  app.evaluate((talk) => window.__app.user.getState().handleEngagement(talk, 'like'), id);

async function enter(app: Page, account = MARA): Promise<void> {
  await signIn(app, account);
  await expect.poll(() => route(app)).toBe(HOME);
}

async function leaveAndReturn(app: Page): Promise<void> {
  await app.evaluate(() => window.__platform.setAppState('background'));
  await app.evaluate(() => window.__platform.setAppState('active'));
}

/** The account as its service sends it now. */
async function profileOf(app: Page): Promise<{ readonly favorites: readonly { readonly id: number }[] }> {
  const { accessToken } = await user(app);
  const answer = await app.request.get('/~devices.vyk.example/api/v1/profile/react_native_v1.json', {
    headers: { 'X-Access-Token': accessToken ?? '' },
  });
  return answer.json();
}

test('lists, topics and recommendations come with the sign-in, and none of them stay for the next user', async ({
  app,
  control,
}) => {
  await enter(app);
  await expect.poll(async () => (await user(app)).recommendedList.length).toBeGreaterThan(5);
  const mara = await user(app);
  expect(mara).toMatchObject({
    profile: { first_name: 'Mara' },
    topics: ['supertopic_science', 'supertopic_nature', 'supertopic_technology'],
  });
  expect([mara.likedList, mara.savedList, mara.historyList].map((list) => list.length)).toEqual([3, 4, 24]);
  // Newest first: the service tells the latest like last.
  expect(mara.likedList[0]).toBe(String((await profileOf(app)).favorites.at(-1)?.id));

  await app.evaluate(() => window.__app.user.getState().signOut());
  await expect.poll(() => route(app)).toBe('WelcomeScreen');
  await control.fault({ host: 'devices', path: PERSONAL, status: 500 });
  await signIn(app, NOOR);
  await expect.poll(() => route(app)).toBe('TopicsScreen');
  await app.getByTestId('SkipSignInLink').click();
  await expect.poll(() => route(app)).toBe(HOME);
  expect(await user(app)).toMatchObject({
    profile: { first_name: 'Noor' },
    likedList: [],
    savedList: [],
    historyList: [],
    recommendedList: [],
    topics: [],
  });

  // Who has skipped the topics isn't asked again.
  await control.clearLog();
  await leaveAndReturn(app);
  await expect.poll(() => control.log('devices', PROFILE)).toHaveLength(1);
  expect(await route(app)).toBe(HOME);
});

test('home opens though recommendations never come', async ({ page: app, control }) => {
  await extendLimits(app); // the app gives them up long after this journey does
  await app.goto('/app');
  await control.fault({ host: 'devices', path: 'sailthru', delayMs: 300_000 });
  await enter(app);
  await expect(app.getByTestId('HomeScreen')).toBeVisible();
});

test('who has no topics chooses some, and the marketing profile learns of them', async ({ page: app, control }) => {
  await extendLimits(app);
  await app.goto('/app');
  await signIn(app, NOOR);
  await expect.poll(() => route(app)).toBe('TopicsScreen');
  await leaveAndReturn(app);
  await app.getByText('Science', { exact: true }).click();
  await app.getByTestId('Save_Topics_Button').click();
  await expect.poll(() => route(app)).toBe(HOME);
  const told = async () =>
    (await control.log('sdk', '/marketing/variables')).findLast(({ method }) => method === 'POST');
  await expect.poll(async () => (await told())?.body).toMatchObject({ supertopic_science: true, first_name: 'Noor' });
  const completed = async () => {
    await leaveAndReturn(app); // sends what waits
    return control.events('sign_in_complete');
  };
  await expect.poll(completed).toMatchObject([{ sign_in_method: 'email' }]);
});

test('interests that could not be read come with the next return, though the question was skipped', async ({
  app,
  control,
}) => {
  const INTERESTS = ['supertopic_science', 'supertopic_nature', 'supertopic_technology'];
  await control.fault({ host: 'sdk', path: '/marketing', status: 503 });
  await signIn(app, MARA);
  await expect.poll(() => route(app)).toBe('TopicsScreen');
  await control.clearFaults();
  await app.getByTestId('SkipSignInLink').click();
  await expect.poll(() => route(app)).toBe(HOME);
  await leaveAndReturn(app);
  await expect.poll(async () => (await user(app)).topics).toEqual(INTERESTS);
  const answer = await app.request.get(`/~sdk.vyk.example/marketing/variables?email=${MARA.email}`);
  const kept = await answer.json();
  for (const topic of INTERESTS) expect(kept[topic], topic).toBeTruthy(); // 1 as it was, or told anew
});

test('a talk that a guest wants to save is saved once they have signed in', async ({ app }) => {
  await enterAsGuest(app);
  await app.getByTestId('ContentDropDown_MenuButton').first().click();
  await app.getByText('Save', { exact: true }).click();
  await app.getByText('Sign in', { exact: true }).click();
  await signInByHand(app);
  await expect.poll(() => route(app)).toBe(HOME);
  await expect.poll(async () => (await user(app)).savedList).toHaveLength(5);
});

test('a guest who signs in to like a talk finds it liked and silent, also when they turn back from the choice of topics', async ({
  app,
}) => {
  const like = app.getByTestId('LikeEngagementButton').locator('visible=true');
  const play = app.getByTestId('VideoScreenPlayButton_Play').locator('visible=true');
  await enterAsGuest(app);
  for (const account of [MARA, NOOR]) {
    await app.getByTestId('Spotlight_Thumb').click();
    await like.click();
    await app.getByText('Sign in', { exact: true }).click();
    await signInByHand(app, account);
    if (account === NOOR) {
      await expect(app.getByTestId('TopicsScreen')).toBeVisible();
      for (const _ of ['password', 'address', 'talk']) await app.evaluate(() => window.__platform.pressBack());
    }
    await expect(like).toHaveText('Liked');
    await app.waitForTimeout(1_500); // a talk that begins by itself has begun by now
    await expect(play).toBeVisible();
    await app.evaluate(() => window.__app.user.getState().signOut());
    await app.getByTestId('SignInLink').click();
    await app.getByTestId('SkipSignInLink').click();
  }
});

test('what is liked or taken back while the lists are fetched holds over an answer that is older', async ({
  app,
  control,
}) => {
  await enter(app);
  const [first = '', second = ''] = (await user(app)).likedList;
  await control.clearLog();
  await control.fault({ host: 'devices', path: PROFILE, body: await profileOf(app), delayMs: 7_000 });
  await leaveAndReturn(app);
  await expect.poll(() => control.log('devices', PROFILE)).toHaveLength(2);
  await like(app, first);
  await like(app, '71040');
  await expect.poll(async () => (await user(app)).activity.favorited).toEqual([]);
  const before = (await user(app)).profile?.lastSync;
  await expect.poll(async () => (await user(app)).profile?.lastSync).not.toBe(before);
  const { likedList } = await user(app);
  expect(likedList).toContain('71040');
  expect(likedList).toContain(second);
  expect(likedList).not.toContain(first);
});

test('a return to the app brings what was saved elsewhere; a start without a network keeps what there is', async ({
  app,
  control,
}) => {
  await enter(app);
  const { accessToken } = await user(app);
  await app.request.post('/~devices.vyk.example/api/v3/activity/react_native_v1.json', {
    headers: { 'X-Access-Token': accessToken ?? '' },
    data: { queued: [{ op: 'add', id: '71030' }] },
  });
  await leaveAndReturn(app);
  await expect.poll(async () => (await user(app)).savedList[0]).toBe('71030');
  expect(await route(app)).toBe(HOME);

  await app.evaluate(() => window.__app.user.persist.saved());
  await control.fault({ host: 'devices', drop: true });
  await app.reload();
  await expect.poll(() => route(app)).toBe(HOME);
  expect((await user(app)).savedList).toHaveLength(5);
});
