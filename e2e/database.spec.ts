import type { BrowserContext, Page } from '@playwright/test';
import { sqlite } from '../src/platform/sqlite/index.node';
import { expect, test } from './fixtures';

const FILE = 'vyk_livestore.db';

/** Opens the app and waits until its database is open. */
async function start(page: Page): Promise<void> {
  const isOpen = page.waitForEvent('console', (message) =>
    message.text().includes('[DatabaseProvider] Database initialized successfully'),
  );
  await page.goto('/app');
  await isOpen;
}

async function ask(page: Page, sql: string): Promise<unknown[][]> {
  await sqlite.place('seen.db', await page.evaluate((name) => window.__platform.exportDatabase(name), FILE));
  const copy = await sqlite.open('seen.db');
  const rows = await copy.all(sql);
  await copy.close();
  return rows;
}

const HEALTH = `SELECT (SELECT integrity_check FROM pragma_integrity_check),
  (SELECT count(*) FROM sqlite_schema WHERE type = 'table'), (SELECT count(*) FROM sqlite_schema WHERE sql LIKE 'CREATE INDEX%'),
  (SELECT count(*) FROM videos_from_sync) > 50, (SELECT count(*) FROM videos_from_cache)`;

const withoutShippedCopy = (context: BrowserContext) =>
  context.route(/vyk_livestore.*\.db/, (route) => route.fulfill({ status: 404 }));

test('the catalogue is there at the first start without a network', async ({ page, control }) => {
  await control.fault({ host: 'cdn', path: '.*', drop: true });
  await start(page);
  expect(await ask(page, HEALTH)).toEqual([['ok', 28, 34, 1, 0]]);
});

test('without the shipped catalogue the app has the dubbed talks that are built in', async ({
  page,
  context,
  control,
}) => {
  await control.fault({ host: 'cdn', path: '.*', drop: true });
  await withoutShippedCopy(context);
  await start(page);
  expect(await ask(page, HEALTH)).toEqual([['ok', 28, 34, 0, 29]]);
});

test('a page killed during the first copy leaves nothing half done', async ({ page }) => {
  for (const waitMs of [0, 15, 40, 80]) {
    const isAsked = page.waitForRequest(/vyk_livestore.*\.db/, { timeout: 3000 }).catch(() => null);
    await page.goto('/app', { waitUntil: 'commit' });
    if (!(await isAsked)) break; // an earlier round got the copy in place
    await page.waitForTimeout(waitMs);
    await page.goto('about:blank');
  }
  await start(page);
  expect((await ask(page, HEALTH))[0]?.slice(0, 4)).toEqual(['ok', 28, 34, 1]);
});

test('on a full device the app says so, and it starts once there is room', async ({ page, context, server }) => {
  const device = await context.newCDPSession(page);
  await device.send('Storage.overrideQuotaForOrigin', { origin: server, quotaSize: 200_000 });
  await page.goto('/app');
  await expect(page.getByText('not enough available storage')).toBeVisible();
  await device.send('Storage.overrideQuotaForOrigin', { origin: server });
  await start(page);
  expect((await ask(page, HEALTH))[0]?.slice(0, 4)).toEqual(['ok', 28, 34, 1]);
});

test('where a page that was left still holds the files the app says so, and starts once they are free', async ({
  page,
  context,
}) => {
  await start(page);
  const other = await context.newPage();
  await other.goto('/handset.css');
  await page.goto('about:blank');
  await other.evaluate(async () => {
    const holdAll = async (folder: FileSystemDirectoryHandle): Promise<void> => {
      for await (const entry of (folder as unknown as { values(): AsyncIterable<FileSystemHandle> }).values()) {
        if (entry.kind === 'directory') await holdAll(entry as FileSystemDirectoryHandle);
        else while (!(await hold(entry as Holdable).catch(() => false)));
      }
    };
    type Holdable = FileSystemFileHandle & { createSyncAccessHandle(): Promise<unknown> };
    const hold = (file: Holdable) => file.createSyncAccessHandle().then(Boolean);
    const steps = `const hold = ${hold}; const holdAll = ${holdAll};`;
    const run = 'navigator.storage.getDirectory().then(holdAll).then(postMessage)';
    const worker = new Worker(URL.createObjectURL(new Blob([steps, run])));
    await new Promise((resolve) => {
      worker.onmessage = resolve;
    });
  });
  await page.goto('/app');
  const refresh = page.getByTestId('UnavailableAppErrorButton');
  await expect(refresh).toBeVisible();
  await expect(page.getByTestId('UnavailableAppErrorTitle')).toHaveText('Uh-oh');

  await other.close();
  await refresh.click();
  await expect(page.getByTestId('UnavailableAppError')).toBeHidden();
  await expect(page.getByTestId('Next')).toBeVisible();
});
