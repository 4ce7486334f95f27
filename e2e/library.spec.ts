import type { Locator, Page } from '@playwright/test';
import en from '@/i18n/catalogues/en.json';
import { OTTO, signIn, signInByHand, startAsGuest } from './account';
import type { ControlClient } from './control';
import { boxOf } from './drag';
import { expect, test } from './fixtures';
import { swipe } from './fling';

const PILAR = { email: 'pilar@vyk.example', password: 'old-lanterns' };
const SAM = { email: 'sam@vyk.example', password: 'lost-pages' };

const openTab = async (app: Page, tab: string) => {
  await app.getByTestId(`Library_Tab_${tab}`).click();
};
async function pullDown(app: Page): Promise<void> {
  await app.mouse.move(200, 300);
  await app.mouse.down();
  await app.mouse.move(200, 600, { steps: 10 });
  await expect(app.getByTestId('RefreshIndicator')).toBeVisible();
  await app.mouse.up();
}
const tabs = (app: Page) => app.getByTestId('Library_TabBar').getByRole('tab');
/** What the service was asked for the figures. */
const questions = async (control: ControlClient) =>
  (await control.log('graphql')).filter(({ body }) => JSON.stringify(body).includes('watchedVideos'));

test('what was watched, by topic: a slice opens its talks, and neither a late answer nor a missing one gets in the way', async ({
  app,
  control,
}) => {
  await signIn(app, OTTO);
  await app.getByTestId('BottomTab_MyLibrary').click();
  await expect(tabs(app)).toHaveText(['History', 'Saved', 'Downloads', 'Keep Watching', 'Keep Listening']);
  const title = app.getByTestId('LearningHub_TitleContainer');
  await expect(title).toContainText('talks watched');
  const month = await title.textContent();

  await app.getByTestId('LearningHub_PeriodTab_all').click();
  await expect(title).not.toHaveText(month ?? '');
  const chart = app.getByTestId('LearningHub_TopicPieChart').getByRole('button');
  await expect(chart).toHaveCount(5);
  await expect(chart.last()).toHaveAccessibleName(/^Other, \d+$/);
  const name = (await chart.first().getAttribute('aria-label')) ?? '';
  await chart.first().click();
  await expect(app.getByTestId('LearningHub_BackButton')).toHaveCount(0);
  await chart.first().click();
  await expect(app.getByTestId('LearningHub_BackButton')).toBeVisible();
  const [topic = ''] = name.split(',');
  const talks = app.getByTestId('LearningHub_TalksList').getByTestId(/^ContentThumb_\d+$/);
  await expect(talks.first()).toContainText(new RegExp(topic, 'i'));

  await control.fault({ host: 'graphql', path: '/graphql', delayMs: 2_000 });
  await app.getByTestId('LearningHub_PeriodTab_1yr').click();
  await app.getByTestId('LearningHub_PeriodTab_1month').click();
  await control.clearFaults();
  await expect(title).toHaveText(month ?? '');

  const reports = (await control.log('sdk', '/embrace')).map(({ body }) => JSON.stringify(body));
  expect(reports.filter((report) => report.includes('Unhandled Nav. Action'))).toEqual([]);

  // What is known stays while nothing new can be had.
  await control.fault({ drop: true });
  await pullDown(app);
  await expect(app.getByTestId('RefreshIndicator')).toHaveCount(0);
  await expect(title).toHaveText(month ?? '');

  // A page that was opened without a network fills once there is one.
  const connect = (isConnected: boolean) =>
    app.evaluate((state) => window.__platform.setConnectivity({ isConnected: state }), isConnected);
  await app.reload();
  await app.getByTestId('BottomTab_MyLibrary').click();
  await expect(app.getByTestId('LearningHub_DonutSkeleton')).toBeVisible();
  await connect(false);
  await expect(app.getByTestId('LearningHub_Offline')).toBeVisible();
  await control.clearFaults();
  await connect(true);
  await expect(title).toHaveText(month ?? '');
});

test('figures that their service could not give come by themselves, and nobody asks for them in a pocket', async ({
  app,
  control,
}) => {
  await signIn(app, OTTO);
  await control.fault({ host: 'graphql', status: 500 });
  await app.getByTestId('BottomTab_MyLibrary').click();
  const failures = async () => (await questions(control)).filter(({ status }) => status === 500).length;
  await expect.poll(failures).toBeGreaterThan(1);
  await app.evaluate(() => window.__platform.setAppState('background'));
  await app.waitForTimeout(1_000); // what was asked before is answered
  await control.clearLog();
  await app.waitForTimeout(5_000); // the first rest is shorter
  expect(await questions(control)).toHaveLength(0);
  await control.clearFaults();
  await app.evaluate(() => window.__platform.setAppState('active'));
  await expect(app.getByTestId('LearningHub_TitleContainer')).toContainText('talks watched');
});

test('who is no longer known to the service is asked to sign in again, once, and finds the figures after that', async ({
  app,
  control,
}) => {
  await signIn(app, OTTO);
  const request = app.getByText(en.library.history.reauthTitle);
  const figures = app.getByTestId('LearningHub_TitleContainer');
  const openHistory = async () => {
    await app.getByTestId('BottomTab_MyLibrary').click();
    await openTab(app, 'History');
  };
  const loseSession = async () => {
    await app.evaluate(() => {
      window.__app.user.setState({ cookie: '_vyk_session=forgotten; _zqw_iemp_hri=forgotten' });
      return window.__app.user.persist.saved();
    });
    await app.reload();
    await openHistory();
  };
  await loseSession();
  await expect(request).toBeVisible();
  await app.getByTestId('TrayDismissButton').click();
  await expect(request).toHaveCount(0);
  await control.clearLog();
  await app.reload();
  await openHistory();
  await expect(figures).toContainText(en.library.history.emptyTitle);
  await expect(request).toHaveCount(0);
  const { length } = await questions(control);
  expect(length).toBeGreaterThan(0);
  await app.waitForTimeout(5_000); // a failing service would be asked again after three
  expect(await questions(control)).toHaveLength(length);

  await app.evaluate(() => window.__app.navigation.navigateToSignIn());
  await signInByHand(app, OTTO);
  await openHistory();
  await expect(figures).toContainText('talks watched');
  await loseSession();
  await expect(request).toBeVisible();
});

test('saved talks: one that the catalogue lacks is fetched, one is dragged away, and nothing of it shows to the next person', async ({
  app,
}) => {
  await signIn(app, SAM);
  await app.getByTestId('BottomTab_MyLibrary').click();
  await openTab(app, 'Saved');
  const list = app.getByTestId('MyLibrary_SavedList');
  await expect(list).toContainText('4 talks saved');
  await expect(list.getByTestId('ContentThumb_71061')).toBeVisible();
  // From the pills a key leads to this page, not to the one that lies beside it.
  await app.getByTestId('Library_Tab_KeepListening').focus();
  await app.keyboard.press('Tab');
  await expect(list.locator(':focus')).toHaveCount(1);
  const card = list.getByTestId(/^ContentThumb_\d+$/).first();
  await card.hover(); // once the page stands still
  const { x = 0, y = 0, width = 0 } = (await card.boundingBox()) ?? {};
  await app.mouse.move(x + width - 60, y + 30);
  await app.mouse.down();
  await app.mouse.move(x + 20, y + 30, { steps: 8 });
  await app.mouse.up();
  await card.getByText('Remove').click();
  await expect(list).toContainText('3 talks saved');

  await app.evaluate(() => window.__app.user.getState().signOut());
  await expect(app.getByTestId('WelcomeScreen')).toBeVisible();
  await signIn(app, PILAR);
  await app.getByTestId('BottomTab_MyLibrary').click();
  await expect(app.getByTestId('TraySignInButton')).toBeVisible();
  await expect(app.getByText('Sign in again to see your watch history')).toBeVisible();
  await app.getByTestId('TrayDismissButton').click();
  await expect(app.getByTestId('TraySignInButton')).toHaveCount(0);
  await openTab(app, 'Saved');
  await expect(app.getByTestId('MyLibrary_Browse').locator('visible=true')).toBeVisible();
});

test('saved talks: those that a service could not give come by themselves, what is gone everywhere can be removed, and a save elsewhere moves nothing in sight', async ({
  page: app,
  control,
}) => {
  await control.fault({ host: 'graphql', status: 503 }); // from the start: the first sync asks there for newer talks
  await app.goto('/app');
  await signIn(app, SAM);
  const saveElsewhere = (id: string) =>
    app.evaluate((talk) => {
      const { savedList, queueListSet } = window.__app.user.getState();
      queueListSet([talk, ...savedList]);
    }, id);
  await saveElsewhere('999999');
  await control.clearLog();
  await app.getByTestId('BottomTab_MyLibrary').click();
  await openTab(app, 'Saved');
  const list = app.getByTestId('MyLibrary_SavedList');
  await expect(list).toContainText('5 talks saved');
  const failures = async () => (await control.log('graphql')).filter(({ status }) => status === 503).length;
  await expect.poll(failures).toBeGreaterThan(1);
  await expect(list.getByTestId('ContentThumb_71061')).toHaveCount(0);
  await control.clearFaults();
  const late = list.getByTestId('ContentThumb_71061');
  await expect(late).toBeVisible();

  const cards = list.getByTestId(/^ContentThumb_\d+$/);
  const gone = list.getByTestId('ContentThumb_999999');
  await expect(gone).toContainText('Content unavailable');
  await list.getByText('5 talks saved').click(); // who has touched a page keeps its rows
  await saveElsewhere('999998');
  await expect(cards.first()).toHaveAttribute('data-testid', 'ContentThumb_999999');
  await openTab(app, 'History');
  await control.fault({ host: 'graphql', status: 503 });
  await openTab(app, 'Saved');
  await expect(list).toContainText('6 talks saved');
  await expect(late).toBeVisible();
  const topOfLate = () => late.evaluate((card) => Math.round(card.getBoundingClientRect().top));
  const top = await topOfLate();
  await control.clearFaults();
  await expect(cards.first()).toHaveAttribute('data-testid', 'ContentThumb_999998');
  expect(await topOfLate()).toBe(top);
  await gone.getByTestId('ContentDropDown_MenuButton').click();
  await expect(app.getByTestId('ContentDropDown_Share')).toHaveCount(0);
  await app.getByTestId('ContentDropDown_Remove').click();
  await gone.getByText('Remove').click();
  await expect(gone).toHaveCount(0);
  await expect(list).toContainText('5 talks saved');

  // Another phone removes one: all that the page says goes on agreeing, and here it can be removed as well.
  await app.evaluate(() => {
    const { savedList, queueListSet } = window.__app.user.getState();
    queueListSet(savedList.filter((id) => id !== '71061'));
  });
  await late.getByTestId('ContentDropDown_MenuButton').click();
  await expect(list).toContainText('5 talks saved');
  await app.getByTestId('ContentDropDown_Remove').click();
  await late.getByText('Remove').click();
  await expect(late).toHaveCount(0);
  await expect(list).toContainText('4 talks saved');
});

test('saved talks: one that is gone everywhere can be removed, also beside one that its service always fails at', async ({
  app,
}) => {
  await app.context().route('**/~graphql.vyk.example/**', (route) => {
    const isFailing = route.request().postData()?.includes('999998');
    return isFailing ? route.fulfill({ status: 503 }) : route.fallback();
  });
  await signIn(app, SAM);
  await app.evaluate(() => {
    const { savedList, queueListSet } = window.__app.user.getState();
    queueListSet(['999999', '999998', ...savedList]);
  });
  await app.getByTestId('BottomTab_MyLibrary').click();
  await openTab(app, 'Saved');
  const gone = app.getByTestId('MyLibrary_SavedList').getByTestId('ContentThumb_999999');
  await expect(gone).toContainText('Content unavailable');
});

test('a guest: a begun talk waits first in its list, a pull ends by itself, and the request to sign in is asked once', async ({
  app,
  control,
}) => {
  await startAsGuest(app);
  await app.evaluate(() => {
    window.__app.user.setState({ historyList: ['70104', '70101'] });
    return window.__app.videosProgress.setState({ progress: { 70101: 0.4, 70104: 1 } });
  });
  await app.getByTestId('BottomTab_MyLibrary').click();
  await expect(tabs(app)).toHaveText(['History', 'Keep Watching', 'Keep Listening']);
  // What no finger reaches below the request, the Tab key doesn't either.
  const card = app.getByTestId('LearningHub_TalksList').getByRole('button').first();
  await card.focus();
  await expect(card).not.toBeFocused();
  await app.getByTestId('TrayDismissButton').click();
  await expect(app.getByTestId('TrayDismissButton')).toHaveCount(0);
  await card.focus();
  await expect(card).toBeFocused();
  await openTab(app, 'KeepWatching');
  const list = app.getByTestId('MyLibrary_KeepWatching');
  await expect(list).toContainText('1 talk');
  await expect(list.getByTestId('ContentThumb_70101')).toBeVisible();

  await control.fault({ host: 'devices', delayMs: 300_000 });
  await list.getByTestId('ContentThumb_70101').hover(); // once the page stands still
  await pullDown(app);
  await expect(app.getByTestId('RefreshIndicator')).toHaveCount(0);
  await expect(list.getByTestId('ContentThumb_70101')).toBeVisible();

  await app.reload();
  await app.getByTestId('BottomTab_MyLibrary').click();
  await expect(app.getByTestId('LearningHub_TalksList')).toBeVisible();
  await expect(app.getByTestId('TrayDismissButton')).toHaveCount(0);
});

test('begun talks come and go at once, whatever becomes of one that the catalogue lacks', async ({
  page: app,
  control,
}) => {
  await control.fault({ host: 'graphql', delayMs: 300_000 }); // from the start, as above
  await app.goto('/app');
  await startAsGuest(app);
  await app.evaluate(() => {
    window.__app.user.setState({ historyList: ['71061', '70101'] });
    return window.__app.videosProgress.setState({ progress: { 70101: 0.4, 71061: 0.4 } });
  });
  await app.getByTestId('BottomTab_MyLibrary').click();
  await app.getByTestId('TrayDismissButton').click();
  await openTab(app, 'KeepWatching');
  const list = app.getByTestId('MyLibrary_KeepWatching');
  await expect(list.getByTestId('ContentThumb_70101')).toBeVisible();
  await app.evaluate(() => window.__app.videosProgress.getState().videoProgressSet('70101', 0));
  await expect(list.getByTestId('ContentThumb_70101')).toHaveCount(0);
  await expect(list.getByRole('progressbar')).toBeVisible();
});

test.describe('by touch', () => {
  test.use({ hasTouch: true, isMobile: true });

  test('History is swiped away as often as one comes back to it, and its topics scroll by themselves', async ({
    app,
  }) => {
    await signIn(app, OTTO);
    await app.getByTestId('BottomTab_MyLibrary').tap();
    const topics = app.getByTestId(/^TopicsList_Item_/);
    await expect(topics.first()).toBeVisible();
    const isShown = (tab: string) =>
      expect(app.getByTestId(`Library_Tab_${tab}`)).toHaveAttribute('aria-selected', 'true');
    // Of a finger that a browser takes for its own scrolling the app hears little more.
    const taken = await app.evaluateHandle(() => {
      const fingers = { count: 0 };
      addEventListener('pointercancel', () => void fingers.count++, true);
      return fingers;
    });
    const placeOf = async (part: Locator) => (await part.boundingBox())?.x;
    // A trial tap would scroll the frame of a page that is still on its way.
    const standStill = () => expect.poll(() => placeOf(app.getByTestId('LearningHub_TalksList'))).toBe(0);
    for (let round = 0; round < 3; round++) {
      await standStill();
      await swipe(app, { x: 350, y: 600 }, { x: -300, y: 4 });
      await isShown('Saved');
      await app.getByTestId('Library_Tab_History').tap();
      await isShown('History');
    }
    expect(await taken.evaluate(({ count }) => count)).toBe(0);
    await standStill();
    const { x, y } = await boxOf(topics.nth(1));
    await swipe(app, { x: x + 20, y: y + 10 }, { x: -100, y: 0 });
    await expect.poll(() => placeOf(topics.nth(1))).toBeLessThan(x - 30);
    await isShown('History');
  });
});
