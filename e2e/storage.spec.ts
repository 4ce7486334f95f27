/*
 * Tests the storage layer on a bare page, without the app: the database, the key-value and secure
 * stores and HTTP requests. Before each test the page is mounted and its script awaited, because
 * the calls go through window.storage. Faults and prepared data come in through window.__platform,
 * and a reload plays the part of a new start.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';
import { mountPage } from './mountPage';

/** The page's script comes once the worker is there that stands in for the network. */
const ready = (page: Page) => page.waitForFunction(() => 'storage' in window);

/** Opens the database in the page: how many talks it holds, or why it could not be opened. */
const openTalks = (page: Page) =>
  page.evaluate(async () => {
    try {
      const db = await window.storage.sqlite.open('talks.db');
      await db.exec('CREATE TABLE IF NOT EXISTS talks (id INTEGER PRIMARY KEY, title TEXT)');
      return Number((await db.all('SELECT count(*) FROM talks'))[0]?.[0]);
    } catch (error) {
      // The reason is returned as a value, so one call can be compared with a count such as 0 or
      // with 'corrupt'.
      return (error as { reason: string }).reason;
    }
  });

test.beforeEach(async ({ page, baseURL }) => {
  await mountPage(page, 'storage', baseURL);
  await ready(page);
});

test('a reload in the middle of writes keeps whole ones only, and a copy of the file is sound', async ({ page }) => {
  const BATCH = 5000;
  // Three delays cut the writing at different moments. The rows stay from one round to the next,
  // so the count goes on growing.
  for (const delayMs of [40, 90, 160]) {
    await openTalks(page);
    await page.evaluate(async (size) => {
      const db = await window.storage.sqlite.open('talks.db');
      const insert = () => db.bulk('INSERT INTO talks (title) VALUES (?)', Array(size).fill(['A talk']));
      // This batch is awaited, which guarantees at least 5000 rows before the cut.
      await insert();
      // Nobody awaits this loop, so evaluate returns while it writes on, until the reload ends the
      // page.
      (async () => {
        for (;;) await insert();
      })();
    }, BATCH);
    await page.waitForTimeout(delayMs); // not for something to appear: the moment of the cut is the subject
    await page.reload();
    await ready(page);
    const count = await openTalks(page);
    expect(count).toBeGreaterThanOrEqual(BATCH);
    // Whole batches leave no remainder, 15000 for example; 12000 would leave 2000 and show a batch
    // cut in two.
    expect(Number(count) % BATCH).toBe(0);
  }

  const check = await page.evaluate(async () => {
    const { sqlite } = window.storage;
    // The exported bytes are stored under another name, so the check below reads the copy and not
    // the original.
    await sqlite.place('copy.db', await window.__platform.exportDatabase('talks.db'));
    return (await sqlite.open('copy.db')).all('PRAGMA integrity_check');
  });
  expect(check).toEqual([['ok']]);
});

test('a second tab takes over from one that is writing, and finds each finished write', async ({ page, context }) => {
  expect(await openTalks(page)).toBe(0);
  const written: number[] = [];
  // The listener is there before the loop starts. A number is logged after its write has resolved,
  // so the list holds finished writes.
  page.on('console', (message) => written.push(Number(message.text())));
  await page.evaluate(() => {
    (async () => {
      for (let count = 1; ; count++) {
        await window.storage.keyValue.set('count', String(count));
        console.log(count);
      }
    })();
  });
  await expect.poll(() => written.length).toBeGreaterThan(0);
  const second = await context.newPage();
  await second.goto(page.url());
  await ready(second);
  expect(await openTalks(second)).toBe(0);
  await expect(page.getByRole('button', { name: 'Use it here' })).toBeVisible();
  const found = () => second.evaluate(async () => Number(await window.storage.keyValue.get('count')));
  // A smaller number would mean that a write reported as finished was lost in the change of tabs.
  expect(await found()).toBe(written.at(-1));
});

test('what the console prepares holds at the next start, faults for that start alone', async ({ page }) => {
  await openTalks(page);
  await page.evaluate(async () => {
    const { keyValue, secureStore } = window.storage;
    await Promise.all([keyValue.setMany({ kept: 'a', replaced: 'b' }), secureStore.set('token', 'secret')]);
    // These bytes are no database, but the one in use stays open: the count below is still 0, and
    // 'corrupt' comes after the reload.
    await window.__platform.importDatabase('talks.db', new TextEncoder().encode('no database'));
    // This adds to the stored pairs and does not replace them as a whole: 'kept' is still there
    // after the reload.
    await window.__platform.setKeyValue({ replaced: 'c' });
    window.__platform.fail('secureStore', 'get', 'error');
  });
  const token = () => page.evaluate(() => window.storage.secureStore.get('token').catch(() => 'failed'));
  expect(await token()).toBe('secret');
  expect(await openTalks(page)).toBe(0);

  await page.reload();
  await ready(page);
  expect(await openTalks(page)).toBe('corrupt');
  expect(await page.evaluate(() => window.__platform.keyValue())).toEqual({ kept: 'a', replaced: 'c' });
  expect(await token()).toBe('failed');

  await page.evaluate(() => window.storage.sqlite.remove('talks.db'));
  expect(await openTalks(page)).toBe(0);
  // The fault lasted for one start. The token was stored all the while and can be read again.
  await page.reload();
  await ready(page);
  expect(await token()).toBe('secret');
});

test('cookies pass a browser that would keep them to itself, and flight mode keeps requests in', async ({
  page,
  control,
}) => {
  // Browsers do not let a page set a Cookie header or read Set-Cookie. The test therefore looks at
  // both ends: the answer must carry setCookie, and the log of the server must show the cookie
  // that was sent.
  const signIn = () =>
    page.evaluate(() =>
      window.storage.http.request({
        url: 'https://devices.vyk.example/api/v1/users/authorize/react_native_v1.json',
        headers: { Cookie: 'visitor=7' },
        body: { json: { email: 'mara@vyk.example', password: 'harbour-lights' } },
      }),
    );
  expect(await signIn()).toMatchObject({
    status: 200,
    setCookie: expect.stringMatching(/^_vyk_session=.+, _vyk_user/),
  });
  const [asked] = await control.log('devices', 'authorize');
  expect(asked?.headers.cookie).toBe('visitor=7');

  await page.evaluate(() => window.__platform.setConnectivity({ isConnected: false }));
  // Being offline is an answer with a reason, not an exception, so the caller has to look at ok.
  expect(await signIn()).toMatchObject({ ok: false, reason: 'noNetwork' });
});
