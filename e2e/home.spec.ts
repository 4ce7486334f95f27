import type { Page } from '@playwright/test';
import { enterAsGuest, openSignIn, signInByHand } from './account';
import type { ControlClient } from './control';
import { expect, test } from './fixtures';
import { cardAt, seePicture } from './see';

const SURPRISE = 'Home_SurpriseMeSection';
const VOCARI = 'VYK Vocari: Watch in your language, New';
const CATALOGUE = ["Editor's Picks", 'Small films, big questions', 'VYK Talks on democracy', 'Ten minutes or less'];

/** What stands on home, from top to bottom. */
const sections = (app: Page) =>
  app.evaluate(() => {
    const places =
      '[data-testid=Spotlight], [data-testid=Home_SurpriseMeSection], [data-testid=HomeScreen] [role=group]';
    return [...document.querySelectorAll<HTMLElement>(places)].map(
      (section) => section.ariaLabel ?? section.dataset.testid,
    );
  });

const route = (app: Page) =>
  app.evaluate(() => {
    const { name, params } = window.__app.navigation.getCurrentRoute() ?? {};
    return { ...params, name };
  });

async function startAgain(app: Page): Promise<void> {
  await app.reload();
  await expect(app.getByTestId('Spotlight')).toBeVisible();
  await expect(app.getByTestId('ContentLoading')).toHaveCount(0);
  await expect(app.getByTestId('SplashScreen')).toHaveCount(0);
  // Only what has been on the screen for a frame counts as seen.
  await app.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve))));
}

/** How long home let a person wait, as analytics was told. */
async function entries(app: Page, control: ControlClient): Promise<readonly string[]> {
  // What waits goes out when the app leaves the screen.
  await app.evaluate(() => window.__platform.setAppState('background'));
  const events = await control.events('home_entry_timing');
  return events.map(({ flow, outcome }) => `${flow} ${outcome}`);
}

test('without an account: the order of home, a talk from its ribbon, and one measurement a start', async ({
  app,
  control,
}) => {
  await enterAsGuest(app);
  await expect.poll(() => sections(app)).toEqual(['Spotlight', 'More Newest Talks', SURPRISE, VOCARI, ...CATALOGUE]);
  await seePicture(app.getByTestId('Spotlight'));
  // The talks of today take the place of those that the app brought along.
  const newest = app.getByTestId('Ribbon_newest');
  await expect(newest.getByTestId('ContentThumb_71051')).toBeVisible();
  const third = await cardAt(newest, 2);
  await third.card.click();
  const opened = { name: 'VideoScreen', id: third.id, sourceContext: 'Home: [ribbon-newest]', startPlaying: false };
  await expect.poll(() => route(app)).toMatchObject(opened);

  await startAgain(app);
  await expect.poll(() => entries(app, control)).toEqual(['cold_start success']);

  await app.evaluate(() => {
    window.__platform.setAppState('active');
    window.__app.settings.getState().appLocaleSet('fr');
  });
  await expect
    .poll(() => sections(app))
    .toEqual([
      'Spotlight',
      'VYK Vocari : regardez dans votre langue, Nouveau',
      'Dernières conférences',
      SURPRISE,
      'Le choix de la rédaction',
      'Small films, big questions',
      'Conférences VYK sur la démocratie',
      'Ten minutes or less',
    ]);
});

test('a page that is read has the whole screen until its tab is pressed or it begins anew; a surprise opens from it', async ({
  app,
}) => {
  await enterAsGuest(app);
  await expect(app.getByTestId('Ribbon_newest')).toBeVisible();
  const isHidden = () =>
    app.evaluate(() => {
      const looks = window.__platform.calls.filter(({ operation }) => operation === 'setStatusBar');
      return looks
        .map(({ arguments: [look] }) => (look as { hidden?: boolean }).hidden)
        .findLast((is) => is !== undefined);
    });
  /** Where the page begins, however far it is scrolled. */
  const beginning = () =>
    app.getByTestId('HomeScreen').evaluate((page) => {
      const header = page.querySelector('[data-testid=MyProfilePageButton]');
      return page.scrollTop + (header?.getBoundingClientRect().top ?? 0);
    });
  await app.evaluate(() => window.__platform.setInsets({ top: 32 }));
  const atTop = await beginning();
  await app.getByTestId('HomeScreen').hover();
  await app.mouse.wheel(0, 600);
  await expect.poll(isHidden).toBe(true);
  // As a device does once the bar is gone.
  await app.evaluate(() => window.__platform.setInsets({ top: 0 }));
  expect(await beginning()).toBe(atTop);
  await expect.poll(() => route(app)).toMatchObject({ name: 'HomeScreen', statusBarHidden: true });
  await app.getByTestId('BottomTab_Home').click();
  await expect.poll(isHidden).toBe(false);

  await app.getByTestId('HomeScreen').hover();
  await app.mouse.wheel(0, 600);
  await expect.poll(isHidden).toBe(true);
  await app.getByTestId('BottomTab_MyLibrary').click();
  await app.evaluate(() => window.__app.settings.getState().appLocaleSet('de'));
  await app.getByTestId('BottomTab_Home').click();
  await expect(app.getByTestId('Spotlight')).toBeVisible();
  await expect.poll(isHidden).toBe(false);
  await app.getByTestId('FeatureTooltip_GotItButton').click();

  await app.getByTestId('SurpriseMe_Button').click();
  const opened = { name: 'SurpriseMeScreen', id: expect.stringMatching(/^\d+$/), sourceContext: 'Home: [surprise-me]' };
  await expect.poll(() => route(app)).toMatchObject(opened);
});

test('with an account: what is recommended stands first, and the own talks play on from their ribbon', async ({
  page: app,
  control,
}) => {
  const features = { 'vykApp-homeRibbonsTest': { defaultValue: 'KEEP-WATCHING' } };
  await control.fault({ host: 'flags', path: '/api/features', body: { status: 200, features } });
  await app.goto('/app');
  await openSignIn(app);
  await signInByHand(app);
  await expect(app.getByTestId('Spotlight')).toBeVisible();
  await expect.poll(() => app.evaluate(() => window.__app.user.getState().historyList.length)).toBeGreaterThan(2);

  const begun = await app.evaluate(async () => {
    const [first = '', second = '', finished = ''] = window.__app.user.getState().historyList;
    const stored = await window.__platform.keyValue();
    const [home = ''] = Object.keys(stored).filter((key) => /^@home_snapshot_v3:\d+:en$/.test(key));
    const snapshot = JSON.parse(stored[home] ?? '');
    snapshot.data.userRecommendedVideos = snapshot.data.videosFromNewest.slice(3, 6);
    await window.__platform.setKeyValue({
      [home]: JSON.stringify(snapshot),
      'videos-progress-storage': JSON.stringify({
        state: { progress: { [first]: 0.4, [second]: 0.2, [finished]: 1 } },
        version: 0,
      }),
    });
    return [first, second];
  });
  await startAgain(app);
  const own = ['More recommendations', SURPRISE, VOCARI, 'Keep Watching', 'Newest Talks'];
  await expect.poll(() => sections(app)).toEqual(['Spotlight', ...own, ...CATALOGUE]);
  await expect(app.getByTestId('Spotlight_Label')).toHaveText('Your latest recommendation');
  await expect(app.getByTestId('Ribbon_keep-watching').getByTestId(/^ContentThumb_\d+$/)).toHaveCount(begun.length);

  const { card, id } = await cardAt(app.getByTestId('Ribbon_keep-watching'), 1);
  expect(id).toBe(begun[1]);
  await card.click();
  const opened = { name: 'VideoScreen', id, sourceContext: 'Home: [ribbon-keep-watching]', startPlaying: true };
  await expect.poll(() => route(app)).toMatchObject(opened);
  await app.evaluate(() => window.__platform.setAppState('background'));
  await expect
    .poll(() => control.events('home_ribbon_impression'))
    .toMatchObject([{ ribbon_type: 'keep_watching', items_count: 2 }]);
  await expect
    .poll(() => control.events('home_ribbon_selection'))
    .toMatchObject([{ ribbon_type: 'keep_watching', talk_id: id }]);

  // Two days later the service for flags fails at a start.
  await control.clearFaults();
  await control.fault({ host: 'flags', status: 503 });
  await app.evaluate(async () => {
    const name = 'growthbook_features_cache_v1';
    const entries: [string, object][] = JSON.parse((await window.__platform.keyValue())[name] ?? '');
    const staleAt = new Date(Date.now() - 2 * 86_400_000);
    const aged = JSON.stringify(entries.map(([key, entry]) => [key, { ...entry, staleAt }]));
    await window.__platform.setKeyValue({ [name]: aged });
  });
  await startAgain(app);
  await expect.poll(() => sections(app)).toContain('Keep Watching');
});
