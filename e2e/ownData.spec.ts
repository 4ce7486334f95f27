import type { Locator, Page } from '@playwright/test';
import { type Account, enterAsGuest, MARA, NOOR, openSignIn, settleInvitation, signIn, signInByHand } from './account';
import { expect, test } from './fixtures';
import { jumpTo, playingVideo, playTalk, storedProgress, timeOf } from './playing';

// What a person made stays theirs, whoever signs in on this phone.

const HOME = 'OnBoardedNav/HomeStack/HomeScreen';
const LIBRARY = /^OnBoardedNav\/LibraryStack/;
/** Has a session with which the history can't be read. */
const PILAR: Account = { email: 'pilar@vyk.example', password: 'old-lanterns' };
const ACTIVITY = '/v3/activity/';
const TALK = '70101';
const LIKES = ['71001', '71002', '71003'];

const user = (app: Page) => app.evaluate(() => window.__app.user.getState());
const route = (app: Page) => app.evaluate(() => window.__app?.navigation.getCurrentRoutePath());
const openRecords = async (app: Page) => JSON.stringify(await app.evaluate(() => window.__platform.keyValue()));

async function enter(app: Page, account: Account = MARA): Promise<void> {
  await signIn(app, account);
  if (account === NOOR) await app.getByTestId('Topics_SkipWrapper').getByTestId('SkipSignInLink').click();
  await expect.poll(() => route(app)).toBe(HOME);
}

/** Likes three talks, and is in the middle of a talk and of an episode. */
async function use(app: Page): Promise<void> {
  await app.evaluate((likes) => {
    const { user: person, podcasts, videosProgress } = window.__app;
    for (const id of likes) void person.getState().handleEngagement(id, 'like');
    videosProgress.getState().videoProgressSet('70101', 0.4);
    podcasts.getState().progressSet('episode-1', 0.3);
    podcasts.getState().historySet('episode-1');
  }, LIKES);
}

const seen = (app: Page) =>
  app.evaluate(() => {
    const { user: person, podcasts, videosProgress } = window.__app;
    const { likedList, topics } = person.getState();
    const { progress } = podcasts.getState();
    return { likedList, topics, talks: videosProgress.getState().progress, episode: progress['episode-1'] };
  });

/** The account's lists as its service has them. */
async function accountOf(app: Page): Promise<Readonly<Record<'favorites' | 'watched', readonly string[]>>> {
  const { accessToken } = await user(app);
  const answer = await app.request.get('/~devices.vyk.example/api/v1/profile/react_native_v1.json', {
    headers: { 'X-Access-Token': accessToken ?? '' },
  });
  const ids = (list: readonly { readonly id: number }[]) => list.map(({ id }) => String(id));
  const { favorites, watched } = await answer.json();
  return { favorites: ids(favorites), watched: ids(watched) };
}

/** Later than this a second tap is no double tap. */
const DOUBLE_TAP_MS = 350;

/** Two taps at one place of the screen, whatever stands there by the second. On a busy machine that may come too late. */
async function doubleTap(target: Locator, gapMs: number): Promise<void> {
  await target.click({ trial: true });
  await target.evaluate(
    async (element, { pause, longest }) => {
      const { x, y, width, height } = element.getBoundingClientRect();
      const tap = () => {
        const hit = document.elementFromPoint(x + width / 2, y + height / 2);
        for (const type of ['mousedown', 'mouseup', 'click']) {
          hit?.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true }));
        }
      };
      const start = performance.now();
      tap();
      await new Promise((resolve) => setTimeout(resolve, pause));
      if (performance.now() - start < longest) tap();
    },
    { pause: gapMs, longest: DOUBLE_TAP_MS },
  );
}

test('of two people in turn neither finds nor sends anything of the other; likes that nobody took come back', async ({
  app,
  control,
}) => {
  await enter(app);
  await control.fault({ host: 'devices', path: ACTIVITY, status: 503 });
  await use(app);
  await app.evaluate(() => window.__app.user.getState().signOut());
  await expect(app.getByTestId('WelcomeScreen')).toBeVisible();
  await control.clearLog();

  await enter(app, NOOR);
  expect(await seen(app)).toEqual({ likedList: [], topics: [], talks: {} });
  await app.evaluate(() => window.__app.user.getState().handleEngagement('71020', 'like'));
  await expect.poll(() => control.log('devices', ACTIVITY)).not.toEqual([]);
  const asked = JSON.stringify((await control.log()).filter(({ host }) => !host.startsWith('events.')));
  for (const id of LIKES) expect(asked).not.toContain(`"id":"${id}"`);
  await app.evaluate(() => window.__app.user.getState().signOut());
  await expect(app.getByTestId('WelcomeScreen')).toBeVisible();

  await control.clearFaults();
  await enter(app);
  const { likedList } = await user(app);
  expect(likedList).toHaveLength(3 + LIKES.length);
  expect(likedList).toEqual(expect.arrayContaining(LIKES));
  await expect.poll(async () => (await accountOf(app)).favorites).toEqual(expect.arrayContaining(LIKES));
  expect((await accountOf(app)).favorites).not.toContain('71020');
});

test('places in talks come back to whoever signs in again, and the further one holds', async ({ app }) => {
  const watch = (ids: readonly string[], fraction: number) =>
    app.evaluate(
      ([talks, place]) => {
        for (const id of talks) {
          void window.__app.user.getState().handleEngagement(id, 'watch');
          window.__app.videosProgress.getState().videoProgressSet(id, place);
        }
      },
      [ids, fraction] as const,
    );
  const leave = async () => {
    await app.evaluate(() => window.__app.user.getState().signOut());
    await expect(app.getByTestId('WelcomeScreen')).toBeVisible();
  };
  const talks = [TALK, '71001', '71002'];
  await enter(app);
  await watch(talks, 0.4);
  await leave();
  await enter(app, NOOR);
  expect((await seen(app)).talks).toEqual({});
  await leave();
  await watch([TALK], 0.6);
  await enter(app);
  await app.getByTestId('BottomTab_MyLibrary').click();
  await app.getByTestId('Library_Tab_KeepWatching').click();
  const list = app.getByTestId('MyLibrary_KeepWatching');
  await expect(list).toContainText('3 talks');
  for (const id of talks) await expect(list.getByTestId(`ContentThumb_${id}`)).toBeVisible();
  expect(await storedProgress(app)).toEqual({ [TALK]: 0.6, 71001: 0.4, 71002: 0.4 });
});

test('a session that has ended is told once, and signing in again finds everything where it was', async ({
  app,
  control,
}) => {
  await enter(app);
  const { topics } = await user(app);
  await control.fault({ host: 'devices', path: '/(activity|profile)/', status: 401 });
  await use(app);
  const notice = app.getByText("You've been signed out of VYK");
  await expect(notice).toBeVisible();
  await app.getByText('Cancel', { exact: true }).click();
  await expect(notice).toBeHidden();
  await control.clearLog();
  await expect.poll(() => control.log('devices', ACTIVITY)).toHaveLength(2);
  await expect(notice).toBeHidden();

  await app.reload();
  await expect(notice).toBeVisible();
  await app.getByText('Sign in', { exact: true }).click();
  await control.clearFaults();
  await signInByHand(app);
  await expect.poll(() => route(app)).toBe(HOME);
  const found = await seen(app);
  expect(found).toMatchObject({ topics, talks: { [TALK]: 0.4 }, episode: 0.3 });
  expect(found.likedList).toEqual(expect.arrayContaining(LIKES));
  await expect.poll(async () => (await user(app)).activity.favorited).toEqual([]);
  await expect(notice).toBeHidden();
});

test('a guest who likes a talk in its middle signs in and goes on there, and the account knows the talk', async ({
  app,
}) => {
  await enterAsGuest(app);
  await playTalk(app, TALK);
  await jumpTo(playingVideo(app), 64);
  await expect.poll(() => storedProgress(app)).toHaveProperty(TALK);
  await app.getByTestId('VideoScreen').getByTestId('LikeEngagementButton').locator('visible=true').click();
  await app.getByText('Sign in', { exact: true }).click();
  await signInByHand(app);
  await expect.poll(() => route(app)).toContain(`VideoScreen?id=${TALK}`);
  expect(await storedProgress(app)).toHaveProperty(TALK);
  await expect.poll(async () => (await user(app)).likedList).toContain(TALK);
  expect(await timeOf(playingVideo(app))).toBeGreaterThan(60);
  await playingVideo(app).evaluate((video: HTMLVideoElement) => video.play());
  await expect.poll(async () => (await accountOf(app)).watched).toContain(TALK);
});

for (const who of ['a guest', 'somebody signed in'] as const) {
  test(`${who} who changes their mind at the sign-in is back in the Library, and nothing has changed`, async ({
    app,
  }) => {
    if (who === 'a guest') await enterAsGuest(app);
    else await enter(app, PILAR);
    await app.getByTestId('BottomTab_MyLibrary').click();
    await expect.poll(() => route(app)).toMatch(LIBRARY);
    const before = [await route(app), await seen(app), (await user(app)).accessToken];
    await app.getByTestId('TraySignInButton').click();
    await doubleTap(app.getByTestId('AuthScreen').getByTestId('SkipSignInLink'), 150);
    await expect(app.getByTestId('AuthScreen')).toHaveCount(0);
    expect([await route(app), await seen(app), (await user(app)).accessToken]).toEqual(before);
  });
}

for (const way of ['"Cancel"', 'the back key'] as const) {
  test(`a guest who turns back by ${way} where the account lacks a name is a guest as before`, async ({ app }) => {
    await enterAsGuest(app);
    await app.evaluate(() => window.__app.user.getState().setTopics(['supertopic_health']));
    await playTalk(app, TALK);
    await jumpTo(playingVideo(app), 64);
    await expect.poll(() => storedProgress(app)).toHaveProperty(TALK);
    await app.getByTestId('BottomTab_MyLibrary').click();
    const before = await user(app);
    await app.getByTestId('TraySignInButton').click();
    await app.getByTestId('GoogleSocialSignIn').click();
    await app.getByTestId('GoogleSheet_someone.new@vyk.example').click();
    const names = app.getByTestId('SignUpNameScreen');
    await expect(names).toBeVisible();
    await expect.poll(async () => (await user(app)).profile).not.toBeNull();
    if (way === 'the back key') await app.evaluate(() => window.__platform.pressBack());
    else await names.getByTestId('Cancel').click();
    await expect(names).toHaveCount(0);
    if (way === 'the back key') await app.evaluate(() => window.__platform.pressBack());
    else await app.getByTestId('AuthScreen').getByTestId('SkipSignInLink').click();
    await expect(app.getByTestId('AuthScreen')).toHaveCount(0);

    await app.evaluate(() => window.__app.user.persist.saved());

    const asBefore = ({ historyList, topics, isAnonymous, owner }: typeof before) => ({
      historyList,
      topics,
      isAnonymous,
      owner,
    });
    for (const isLater of [false, true]) {
      if (isLater) await app.reload();
      await expect(app.getByTestId('BottomTab_Home')).toBeVisible();
      const now = await user(app);
      expect(asBefore(now)).toEqual(asBefore(before));
      expect(now).toMatchObject({ isAuthenticated: false, accessToken: null, profile: null });
      expect(await storedProgress(app)).toHaveProperty(TALK);
    }
  });
}

test('a double tap on the way past a sign-in counts once', async ({ app }) => {
  await settleInvitation(app);
  for (const gapMs of [60, 150]) {
    await app.reload();
    await app.getByTestId('Next').click();
    await app.getByTestId('Topics_SkipWrapper').getByTestId('SkipSignInLink').click();
    await doubleTap(app.getByTestId('AuthScreen').getByTestId('SkipSignInLink'), gapMs);
    await expect.poll(() => route(app)).toBe(HOME);
    await expect(app.getByTestId('AuthScreen')).toHaveCount(0);
    expect(await route(app)).toBe(HOME);
    await app.evaluate(() => {
      window.__app.user.getState().clearUserData();
      return window.__app.user.persist.saved();
    });
  }
});

test('a clock that was set back keeps nobody from the sign-in', async ({ app }) => {
  await openSignIn(app);
  await app.evaluate(() => {
    const { now } = Date;
    Date.now = () => now() - 3_600_000;
    window.__platform.pressBack();
  });
  await expect(app.getByTestId('AuthScreen')).toHaveCount(0);
  await app.getByTestId('WelcomeScreen').getByTestId('SignInLink').click();
  await expect(app.getByTestId('AuthScreen')).toBeVisible();
});

test('an app that is closed while it signs out starts without the user', async ({ app, control }) => {
  await enter(app);
  await use(app);
  await control.fault({ host: 'devices', path: ACTIVITY, delayMs: 300_000 });
  await app.evaluate(() => void window.__app.user.getState().signOut());
  await expect(app.getByTestId('ContentLoading')).toBeVisible();
  await expect.poll(() => openRecords(app)).toContain('\\"leaving\\":\\"signOut\\"');
  await app.reload();
  await expect(app.getByTestId('WelcomeScreen')).toBeVisible();
  expect(await seen(app)).toEqual({ likedList: [], topics: [], talks: {} });
  await expect.poll(() => openRecords(app)).not.toContain(MARA.email);
});

test('a press on Google subscribes nobody to news, and tells of a box that was unticked', async ({ app }) => {
  const consent = () => app.evaluate(async () => (await window.__platform.keyValue()).STORAGE_ACCEPTED_RECOMMENDATIONS);
  await openSignIn(app);
  await app.getByTestId('GoogleSocialSignIn').click();
  await app.getByTestId('GoogleSheet_Cancel').click();
  await expect(app.getByTestId('GoogleSheet')).toBeHidden();
  expect(await consent()).toBeUndefined();
  // Somebody else has said yes here.
  await app.evaluate(() => window.__platform.setKeyValue({ STORAGE_ACCEPTED_RECOMMENDATIONS: 'true' }));
  await app.reload();
  await openSignIn(app);
  expect(await consent()).toBe('true');
  await app.getByTestId('SignInTosPp_ConsentToggle').click();
  await app.getByTestId('GoogleSocialSignIn').click();
  await app.getByTestId('GoogleSheet_june@vyk.example').click();
  await expect.poll(async () => (await user(app)).isAuthenticated).toBe(true);
  expect(await consent()).toBe('false');
});

test('another account that signs in over an ended session finds nothing of the first', async ({ app, control }) => {
  await enter(app);
  await use(app);
  await playTalk(app, TALK);
  await control.fault({ host: 'devices', path: '/(activity|profile)/', status: 401 });
  await app.evaluate(() => window.__app.user.getState().handleEngagement('71020', 'like')); // all else may be sent already
  await app.getByText('Sign in', { exact: true }).click();
  await control.clearFaults();
  // What were left could only be the first one's.
  await control.fault({ host: 'devices', path: 'get_personalized_content', status: 500 });
  await control.clearLog();
  await signInByHand(app, NOOR);
  await app.getByTestId('Topics_SkipWrapper').getByTestId('SkipSignInLink').click();
  await expect.poll(() => route(app)).toBe(HOME);
  await expect(app.getByTestId('MiniPlayer_Title')).toBeHidden();
  expect(await seen(app)).toEqual({ likedList: [], topics: [], talks: {} });
  expect((await user(app)).recommendedList).toEqual([]);
  const asked = JSON.stringify((await control.log()).filter(({ host }) => !host.startsWith('events.')));
  for (const trace of [MARA.email, 'Lindqvist', ...LIKES.map((id) => `"id":"${id}"`)])
    expect(asked).not.toContain(trace);
});

for (const isClosed of [false, true]) {
  test(`a deleted account is left wherever its user is${isClosed ? ', also by the next start' : ''}`, async ({
    app,
  }) => {
    await enter(app);
    await app.evaluate(() => window.__app.user.getState().deleteMyAccount());
    await expect(app.getByText('Account deletion request has been sent to VYK support.')).toBeVisible();
    await app.evaluate(() => window.__app.user.persist.saved());
    if (isClosed) await app.reload();
    else await app.getByTestId('DeletionResultDialog_Ok').click();
    await expect(app.getByTestId('WelcomeScreen')).toBeVisible();
    await expect(app.getByTestId('DeletionSurvey')).toBeVisible();
    expect(await user(app)).toMatchObject({ isAuthenticated: false, profile: null, likedList: [], unsent: {} });
  });
}
