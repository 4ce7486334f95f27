/*
 * Runs the synchronisation of the catalogue against a network that the tests control, and looks at
 * the outcome in three places: the cards on the page, the database through SQL, and the logs of
 * requests. Talks are published and faults set through control, then the page is mounted. A later
 * sync is brought about by moving the page's clock or by leaving the app and coming back. The
 * cursor, a stored value that says where the next sync goes on, tells whether a run was completed.
 */
import type { Page } from '@playwright/test';
import { loadCatalogue } from '../services/catalogue';
import type { CatalogueTables } from '../services/catalogue/types';
import type { ControlClient } from './control';
import { expect, test } from './fixtures';
import { mountPage } from './mountPage';

const cards = (page: Page) => page.getByRole('listitem');
/**
 * Rows come back as arrays of column values, so [0]?.[0] is the first column of the first row, or
 * undefined when there is none.
 */
const ask = (page: Page, sql: string) => page.evaluate((question) => window.talks.ask(question), sql);
const cursor = async (page: Page) =>
  (await ask(page, "SELECT value FROM storage WHERE id = 'datasync_last_pulled_at'"))[0]?.[0];

/**
 * Both changes of state follow each other at once; the return to the foreground is what makes the
 * app ask the network again.
 */
const comeBack = (page: Page) =>
  page.evaluate(() => {
    window.__platform.setAppState('background');
    window.__platform.setAppState('active');
  });

/**
 * The id is added to the time in milliseconds, so of talks made together the one with the highest
 * id is the newest and comes first in the list.
 */
const talk = (id: number, title: string) => ({
  id: String(id),
  title,
  slug: `talk_${id}`,
  duration: 600,
  published_timestamp: Date.now() + id,
});
/**
 * Digits go, and so does the rest from '_watermelon' on:
 * '/data/v2/current_watermelon_sync_v1.json' becomes '/data/v/current'. In the path of a diff a
 * slash stands before 'watermelon', so that word stays.
 */
const filesAsked = async (control: ControlClient) =>
  (await control.log('cdn')).map(({ path, status }) => `${path.replace(/\d+|_watermelon.*/g, '')} ${status}`);

test('new talks appear on the open screen, later ones with one small file', async ({ page, baseURL, control }) => {
  // The clock has to be in place before the page is mounted, so that the app's timers run on it
  // and can be moved forward below.
  await page.clock.install();
  // The first request for a diff fails, which makes the app fetch the whole catalogue. With times:
  // 1 the later diff gets through.
  await control.fault({ host: 'cdn', path: '/diff/', status: 404, times: 1 });
  // The delay leaves time to see the old list before the new talk arrives.
  await control.fault({ host: 'cdn', path: '/current_', delayMs: 500 });
  await control.publish({ videos: { created: [talk(99001, 'Brand new')] } });
  await mountPage(page, 'talks', baseURL);
  await expect(cards(page).nth(40)).toBeVisible();
  await expect(page.getByText('Brand new')).toBeHidden();
  await expect(cards(page).first()).toHaveText('Brand new');
  expect(await filesAsked(control)).toEqual(['/data/v/diff/watermelon_sync_v/.json 404', '/data/v/current 200']);
  for (const { headers } of await control.log('cdn')) {
    expect(headers).toMatchObject({ 'x-vyk-app-version': '1.0.0', 'x-vyk-build-number': '1' });
  }
  // The list was read once from what was stored and once after the sync; further reads would mean
  // needless work.
  expect(await page.evaluate(() => window.talks.reads)).toBe(2);

  await control.clearLog();
  await control.publish({ videos: { updated: [talk(99001, 'Better title')] } });
  // Nobody leaves the app here: 65 minutes on the page's clock are enough for the next sync to
  // start by itself.
  await page.clock.fastForward('01:05:00');
  await expect(cards(page).first()).toHaveText('Better title');
  expect(await filesAsked(control)).toEqual(['/data/v/diff/watermelon_sync_v/.json 200']);
  expect(await page.evaluate(() => window.talks.reads)).toBe(3);
});

test('texts come in the language of the reader, those that the catalogue lacks in as few requests as possible', async ({
  page,
  baseURL,
  control,
}) => {
  const created = Array.from({ length: 60 }, (_, index) => talk(99001 + index, `New ${index}`));
  await control.publish({ videos: { created } });
  // While the files with translations fail, missing texts have to come through graphql.
  await control.fault({ host: 'cdn', path: '/translations/', status: 500 });
  await mountPage(page, 'talks', baseURL);
  await expect(cards(page)).toHaveCount(120);
  await expect(cards(page).first()).toHaveText('New 59');

  // The device has not told yet whether there is a network.
  await page.evaluate(() => window.__platform.setConnectivity({ isConnected: null }));
  await page.evaluate(() => window.talks.choose('de'));
  // Gives the number of ids in each graphql request; a request without ids adds nothing to the
  // list.
  const sizes = async () =>
    (await control.log('graphql')).flatMap(
      ({ body }) => (body as { variables: { ids?: readonly number[] } }).variables.ids?.length ?? [],
    );
  // The failed file must have been asked for first. Before that, an empty list of requests would
  // prove nothing.
  await expect.poll(async () => (await control.log('cdn', '/translations/de/')).length).toBeGreaterThan(0);
  expect(await sizes()).toEqual([]);
  await page.evaluate(() => window.__platform.setConnectivity({ isConnected: true }));
  // The texts of the 120 cards are asked for in portions of at most 50, hence 50, 50 and 20.
  await expect.poll(sizes).toEqual([50, 50, 20]);
  await page.evaluate(() => window.talks.choose('fr'));
  await expect(page.getByText('Le phare qui a appris à écouter')).toBeVisible();

  await control.clearFaults();
  await page.evaluate(() => window.talks.choose('ar'));
  const isArabic = () =>
    ask(page, "SELECT count(*) FROM video_translations t JOIN languages l ON l.id = language_id WHERE code = 'ar'");
  await expect.poll(async () => Number((await isArabic())[0]?.[0])).toBeGreaterThan(12);
  await expect(
    cards(page)
      .filter({ hasText: /[\u0600-\u06ff]/ })
      .first(),
  ).toBeVisible();
});

test('whatever the network does, the catalogue stays, and the next chance is taken', async ({
  page,
  baseURL,
  control,
}) => {
  await page.clock.install();
  await control.publish({ videos: { created: [talk(99001, 'Brand new')] } });
  const reported = async () =>
    (await control.log('sdk'))
      .map(({ body }) => JSON.stringify(body))
      .filter((text) => text.includes('DataSync'))
      .join();
  const faults = [
    { fault: { status: 500 }, text: 'status=500, problem=SERVER_ERROR' },
    { fault: { body: '{"changes": {"videos": {"created": [{"id": "1"' }, text: 'status=200' },
    { fault: { body: { message: 'soon back' } }, text: 'status=200, problem=NO_PROBLEM' },
    { fault: { drop: true }, text: 'status=0, problem=CONNECTION_ERROR' },
  ];
  // This fault is there before the page is, so the published talk cannot slip in with the first
  // sync.
  await control.fault({ host: 'cdn', ...faults[0]?.fault });
  await mountPage(page, 'talks', baseURL);
  await expect(cards(page).nth(40)).toBeVisible();
  await expect.poll(() => cursor(page)).toBeDefined(); // the first run has found where to go on
  // Taken once a cursor exists; each failed sync below must leave both values as they are.
  const before = [await cursor(page), await cards(page).count()];
  for (const { fault, text } of faults) {
    await control.fault({ host: 'cdn', ...fault }); // over the one before
    await comeBack(page);
    await expect.poll(reported).toContain(text);
    // Had the cursor moved on although nothing was stored, the next sync would start behind the
    // missed talk and not bring it.
    expect([await cursor(page), await cards(page).count()]).toEqual(before);
  }

  await control.clearFaults();
  // The count of requests below has to start at 1.
  await control.clearLog();
  await control.fault({ host: 'cdn', delayMs: 300_000 });
  await comeBack(page);
  // An answer takes five minutes, longer than the app waits. Each step sees one more request and
  // then moves the clock ten seconds, so that the app gives it up; after the third the timeout is
  // reported.
  for (const count of [1, 2, 3]) {
    await expect.poll(async () => (await control.log('cdn')).length).toBe(count);
    await page.clock.fastForward(10_000);
  }
  await expect.poll(reported).toContain('status=0, problem=TIMEOUT_ERROR');
  expect([await cursor(page), await cards(page).count()]).toEqual(before);

  await control.clearFaults();
  await comeBack(page);
  await expect(cards(page).first()).toHaveText('Brand new');
});

/** Beside other work it takes minutes. */
const WHOLE_CATALOGUE = { timeout: 240_000 };

test.describe('with 7,000 talks', () => {
  // Triples the time that these tests may take.
  test.slow();
  let tables: CatalogueTables;
  test.beforeAll(() => {
    ({ tables } = loadCatalogue({ talks: 7000 }));
  });

  test('an app that is closed in the middle of a whole catalogue goes on with a sound one', async ({
    page,
    baseURL,
    control,
  }) => {
    // Turns each table into a change that creates its rows: videos becomes { videos: { created:
    // rows } }.
    await control.publish(Object.fromEntries(Object.entries(tables).map(([name, created]) => [name, { created }])));
    await mountPage(page, 'talks', baseURL);
    await expect(cards(page).first()).toBeVisible();
    const talks = async () => Number((await ask(page, 'SELECT count(*) FROM videos_from_sync'))[0]?.[0]);
    // With more than 3000 of 7000 talks stored, the reload falls into the middle of the work.
    await expect.poll(talks, WHOLE_CATALOGUE).toBeGreaterThan(3000);
    const before = await cursor(page);

    // The next download is held up for three seconds, so the checks after the reload see what the
    // interrupted run left behind.
    await control.fault({ host: 'cdn', delayMs: 3000 });
    await page.reload();
    await expect(cards(page).first()).toBeVisible();
    expect(await ask(page, 'PRAGMA integrity_check')).toEqual([['ok']]);
    expect(await cursor(page)).toBe(before);
    // A new cursor marks the end of the run; only then do the counts below mean anything.
    await expect.poll(() => cursor(page), WHOLE_CATALOGUE).not.toBe(before);
    expect(await talks()).toBeGreaterThan(6900);
    const [[links]] = (await ask(page, 'SELECT count(*) FROM video_languages')) as [[number]];
    // At least as many, not exactly: the database may hold links besides those that were
    // published.
    expect(links).toBeGreaterThanOrEqual(tables.video_languages.length);
  });
});
