import type { Page } from '@playwright/test';
import type { Changes } from '../services/world/liveCatalogue';
import { enterAsGuest, MARA } from './account';
import type { ControlClient } from './control';
import { boxOf } from './drag';
import { extendLimits } from './extendLimits';
import { expect, test } from './fixtures';
import { swipe } from './fling';
import { seePicture } from './see';

const KEY = '@home_snapshot_v3:anonymous:en';
const DAY_MS = 86_400_000;
const CATALOGUE = '/~cdn.vyk.example/data/v2/current_watermelon_sync_v1.json';

interface Row {
  readonly id: string;
  readonly title: string;
  readonly updated_at: number;
  readonly duration: number;
}

/** null while home shows its loader, and while the page is still loading. */
const titles = (page: Page) =>
  page.evaluate(() => {
    const app: typeof window.__app | undefined = window.__app;
    return app?.home().displayed?.videosFromNewest.map(({ title }) => title) ?? null;
  });
const shown = (app: Page, title = '') => app.getByTestId('HomeScreen').getByText(title).first();
const stored = (page: Page, storedAs = KEY) =>
  page.evaluate(async (key) => {
    const platform: typeof window.__platform | undefined = window.__platform;
    return (await platform?.keyValue())?.[key];
  }, storedAs);
const isOffered = (page: Page) =>
  page.evaluate(() => (window.__app as typeof window.__app | undefined)?.home().promptReady);

/** From the next pill on: calls it off as soon as it is there, and tells how much of it was seen, from 0 to 1. */
const callOffNextPill = (page: Page) =>
  page.evaluate(async () => {
    const find = () => document.querySelector('[data-testid=PullToRefreshPill]')?.parentElement;
    const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
    while (!find()) await frame();
    window.__platform.setConnectivity({ isConnected: false });
    let seen = 0;
    for (let pill = find(); pill; pill = find()) {
      seen = Math.max(seen, Number(getComputedStyle(pill).opacity));
      await frame();
    }
    window.__platform.setConnectivity({ isConnected: true });
    return seen;
  });

/** Inside the app without an account, with the first good home on the device; the titles of its newest talks. */
async function enter(app: Page): Promise<readonly string[]> {
  await enterAsGuest(app);
  await expect.poll(() => stored(app)).toBeTruthy(); // a whole sync
  // It is on the device a moment before it is on the page.
  await expect.poll(() => app.evaluate(() => window.__app.home().snapshot !== null)).toBe(true);
  return (await titles(app)) ?? [];
}

/** A new version of the catalogue, in which the first of these talks has changed. */
async function change(page: Page, title: string, changed: Partial<Row>): Promise<Changes> {
  const { changes } = await (await page.request.get(CATALOGUE)).json();
  const rows: readonly Row[] = Object.values(changes.videos ?? changes.videos_from_sync).flat() as Row[];
  return { videos: { updated: [{ ...rows.find((row) => row.title === title), ...changed }] } };
}

/** Makes the stored home eight days old. */
async function age(app: Page, storedAs = KEY): Promise<string> {
  const text = JSON.stringify({
    ...JSON.parse((await stored(app, storedAs)) ?? ''),
    appliedAt: Date.now() - 8 * DAY_MS,
  });
  await app.evaluate(([key, value]) => window.__platform.setKeyValue({ [key]: value }), [storedAs, text] as const);
  return text;
}

test('what the first sync brought is there at the next start without a network or a database, its pictures once it is back', async ({
  app,
  control,
}) => {
  const newest = await enter(app);
  expect(JSON.parse((await stored(app)) ?? '')).toMatchObject({ schemaVersion: 3, maxAgeKind: 'normal' });
  expect(newest).toHaveLength(20);
  await control.fault({ drop: true });
  await app.evaluate(() => window.__platform.fail('sqlite', 'open', 'hang'));
  await app.reload();
  await expect(shown(app, newest[0])).toBeVisible();
  expect(await titles(app)).toEqual(newest);

  await control.clearFaults();
  for (const isConnected of [false, true]) {
    await app.evaluate((state) => window.__platform.setConnectivity({ isConnected: state }), isConnected);
  }
  await seePicture(app.getByTestId('Spotlight'));
});

/** The content network answers nothing until the returned function is called. */
async function holdContent(page: Page): Promise<() => void> {
  let answer = () => {};
  const isAnswered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  await page.context().route('**/~cdn.vyk.example/**', async (route) => {
    await isAnswered;
    await route.continue();
  });
  return answer;
}

/**
 * The next start finds a changed talk, but only once `answer` lets the content network go on; home begins with its
 * loader.
 */
async function startWithOldContent(app: Page, control: ControlClient) {
  const newest = await enter(app);
  await control.publish(await change(app, newest[1] ?? '', { title: 'Told anew' }));
  const text = await age(app);
  const answer = await holdContent(app);
  await app.reload();
  await expect(app.getByTestId('HomeLoadingState')).toBeVisible();
  expect(await titles(app)).toBe(null);
  return { newest, text, answer };
}

test('old content is renewed before home shows anything', async ({ app, control }) => {
  const startedAt = Date.now();
  await extendLimits(app);
  const { answer } = await startWithOldContent(app, control);
  answer();
  await expect(shown(app, 'Told anew')).toBeVisible();
  expect(JSON.parse((await stored(app)) ?? '').appliedAt).toBeGreaterThan(startedAt);
  await expect.poll(() => control.events('pull_to_refresh')).toMatchObject([{ trigger_source: 'forced_update' }]);
});

test('old content comes back when its renewal takes too long', async ({ app, control }) => {
  const { newest, text, answer } = await startWithOldContent(app, control);
  await expect(shown(app, newest[0])).toBeVisible();
  expect(await titles(app)).toEqual(newest);
  expect(await stored(app)).toBe(text);
  answer();
  await expect.poll(() => isOffered(app)).toBe(true);
  expect(await titles(app)).toEqual(newest);
});

test('a change that shows is offered by a pill, any other is not; the page stays as it is until the pill is tapped', async ({
  app,
  control,
}) => {
  const newest = await enter(app);
  const syncs = () => control.log('cdn', 'diff/watermelon').then(({ length }) => length);
  const restart = async () => {
    const before = await syncs();
    await app.reload();
    await expect.poll(syncs).toBeGreaterThan(before);
    await expect.poll(() => app.evaluate(() => window.__app.home().candidateIsPending)).toBe(true);
  };
  await control.publish(await change(app, newest[1] ?? '', { updated_at: Date.now() }));
  await restart();
  expect(await isOffered(app)).toBe(false);

  await control.publish(await change(app, newest[1] ?? '', { title: 'Told anew' }));
  await restart();
  expect(await callOffNextPill(app)).toBeLessThan(0.1);

  await restart();
  const pill = app.getByTestId('PullToRefreshPill');
  await expect(pill).toBeVisible();
  expect(await titles(app)).toEqual(newest);
  const counts = await stored(app, '@home_refresh_prompt_v2/anonymous');
  expect(JSON.parse(counts ?? '')).toMatchObject({ shownCount: 2, everUsed: false });
  const page = app.getByTestId('HomeScreen');
  const scrollTop = () => page.evaluate((element) => element.scrollTop);
  await page.evaluate((element) => {
    element.scrollTop = 900; // the screen's own `scrollTo` takes other values than the browser's
  });
  expect(await scrollTop()).toBe(900);
  await pill.click();
  await expect(shown(app, 'Told anew')).toBeVisible();
  await expect.poll(scrollTop).toBe(0);
});

test('another talk on the large card has a height of its own, and is read out as it is written', async ({
  app,
  control,
}) => {
  const [newest = ''] = await enter(app);
  const large = app.getByTestId('HomeScreen').getByTestId('Spotlight');
  await expect(large).toContainText(newest); // two lines
  const { changes } = await (await app.request.get(CATALOGUE)).json();
  const id = '99001';
  const talk = { ...changes.videos.created[0], id, video_id: id, title: 'Bread &amp; bridges' };
  await control.publish({
    videos: { created: [{ ...talk, slug: 'bread_and_bridges', published_timestamp: Date.now() }] },
    ribbon_videos: { created: [{ id: `newest_${id}`, index: -1, ribbon_id: 'newest', video_id: id } as never] },
  });
  await app.reload();
  await app.getByTestId('PullToRefreshPill').click();
  await expect(large.getByTestId('Spotlight_Thumb')).toHaveAccessibleName('Bread & bridges');
  const height = async () => Math.round((await boxOf(large)).height);
  const pulled = await height();
  await app.getByTestId('BottomTab_Discover').click();
  await app.getByTestId('BottomTab_Home').click();
  await expect(large).toBeVisible();
  expect(await height()).toBe(pulled);
});

test('an account starts with the general home and is offered its own talks', async ({ app }) => {
  const newest = await enter(app);
  await app.evaluate((account) => window.__app.user.getState().doSignIn('email', account), MARA);
  const home = () =>
    app.evaluate(() => {
      const { identity, displayed, candidate, promptReady } = window.__app.home();
      const count = (data: typeof displayed) => data?.userRecommendedVideos.length;
      return { identity, shown: count(displayed), ready: count(candidate), promptReady };
    });
  await expect.poll(home).toMatchObject({ shown: 0, promptReady: true });
  expect(await titles(app)).toEqual(newest);

  await age(app, KEY.replace('anonymous', (await home()).identity ?? ''));
  await extendLimits(app);
  await app.reload();
  await expect(shown(app, 'Your latest recommendation')).toBeVisible();
});

test('new talks are offered once home has been explained', async ({ app, control }) => {
  const storedAs = KEY.replace(/en$/, 'fr');
  await app.evaluate(() => window.__app.settings.getState().appLocaleSet('fr'));
  await enterAsGuest(app);
  await expect.poll(() => stored(app, storedAs)).toBeTruthy();
  const [, second = ''] = (await titles(app)) ?? [];
  await control.publish(await change(app, second, { duration: 77 }));
  await app.reload();
  await expect.poll(() => isOffered(app)).toBe(true);
  const pill = app.getByTestId('PullToRefreshPill');
  await app.waitForTimeout(1_500); // it would have come by now
  await expect(pill).toHaveCount(0);
  await app.getByTestId('FeatureTooltip_GotItButton').click();
  await expect(pill).toBeVisible();
});

test('on the very first start nothing moves once home was touched: a pill offers today’s talks, or one comes back to them', async ({
  page,
}) => {
  const answer = await holdContent(page);
  await page.goto('/app');
  await enterAsGuest(page);
  await expect.poll(() => titles(page)).toHaveLength(20);
  const before = (await titles(page)) ?? [];
  const place = () => page.getByTestId('Ribbon_newest').boundingBox();
  await page.getByTestId('HomeScreen').hover();
  // A desktop Chromium forgets some turns of the wheel.
  await expect(async () => {
    await page.mouse.wheel(0, 60);
    await expect(page.getByTestId('HomeScreen')).toHaveJSProperty('scrollTop', 60, { timeout: 5_000 });
  }).toPass();
  const placeBefore = await place();
  answer();
  await expect.poll(() => page.evaluate(() => window.__app.home().snapshot !== null)).toBe(true);
  expect(await titles(page)).toEqual(before);
  expect(await place()).toEqual(placeBefore);
  await expect(page.getByTestId('PullToRefreshPill')).toBeVisible();
  expect(await titles(page)).toEqual(before);
  await page.getByTestId('BottomTab_Discover').click();
  await page.getByTestId('BottomTab_Home').click();
  await expect.poll(() => titles(page)).not.toEqual(before);
  expect(await isOffered(page)).toBe(false);
});

test('a talk that was withdrawn leaves the large card the next time that home is looked at', async ({
  app,
  control,
}) => {
  const newest = await enter(app);
  const large = app.getByTestId('HomeScreen').getByTestId('Spotlight');
  await expect(large).toContainText(newest[0] ?? '');
  const id = await app.evaluate(() => window.__app.home().displayed?.videosFromNewest[0]?.id ?? '');
  await control.publish({ videos: { deleted: [id] } });
  await app.reload();
  await expect.poll(() => stored(app)).not.toContain(`"id":"${id}"`);
  await expect(large).toContainText(newest[0] ?? '');
  await app.getByTestId('BottomTab_Discover').click();
  await app.getByTestId('BottomTab_Home').click();
  await expect(large).toContainText(newest[1] ?? '');
});

test.describe(() => {
  test.use({ hasTouch: true });
  test('an account without recommendations finds today’s talks after days away, at the start and by a pull', async ({
    app,
    control,
  }) => {
    const newest = await enter(app);
    await control.fault({ host: 'devices', path: 'get_vars', status: 404 });
    await app.evaluate((account) => window.__app.user.getState().doSignIn('email', account), MARA);
    const identity = () => app.evaluate(() => window.__app.home().snapshot?.identity);
    await expect.poll(identity).toMatch(/^\d+$/);
    await expect(app.getByTestId('HomeScreen')).toBeVisible();
    await age(app, KEY.replace('anonymous', (await identity()) ?? ''));
    await control.publish(await change(app, newest[1] ?? '', { title: 'Told anew' }));
    await extendLimits(app);
    await app.reload();
    await expect(shown(app, 'Told anew')).toBeVisible();

    await control.publish(await change(app, 'Told anew', { title: 'Told today' }));
    // A pull during a sync may still bring what that has found.
    await expect(async () => {
      await swipe(app, { x: 200, y: 250 }, { x: 0, y: 150 });
      await expect(shown(app, 'Told today')).toBeVisible({ timeout: 12_000 });
    }).toPass();
  });
});
