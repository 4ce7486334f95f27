import { mkdtemp, rm } from 'node:fs/promises';
import os from 'node:os';
import path from 'node:path';
import { test as base, chromium, type Page } from '@playwright/test';
import { type ControlClient, controlOf } from './control';
import { startServer } from './server';

export { expect } from '@playwright/test';

interface WorkerFixtures {
  /** Address of a server that no other worker uses: the app and all its services. */
  readonly server: string;
}

interface Options {
  /** Presses count as for people: what comes under the finger by itself takes none at first. */
  readonly hasFingers: boolean;
}

interface Fixtures extends Options {
  /** What the services were asked, what shall fail, what is new. */
  readonly control: ControlClient;
  /** The app, freshly installed and started. `page` is the same page before the start. */
  readonly app: Page;
}

export const test = base.extend<Fixtures, WorkerFixtures>({
  server: [
    // biome-ignore lint/correctness/noEmptyPattern: the runner reads the needed fixtures from this pattern.
    async ({}, use) => {
      const { address, close } = await startServer('--no-build');
      await use(address);
      await close();
    },
    { scope: 'worker' },
  ],
  hasFingers: [false, { option: true }],
  baseURL: async ({ server }, use) => use(server),
  control: async ({ server }, use) => use(controlOf(server)),
  // A browser with a folder of its own: in a private window the database would be ten times slower.
  context: async (
    {
      control,
      hasFingers,
      baseURL,
      viewport,
      locale,
      timezoneId,
      colorScheme,
      hasTouch,
      isMobile,
      permissions,
      launchOptions,
    },
    use,
  ) => {
    await control.reset();
    const folder = await mkdtemp(path.join(os.tmpdir(), 'vyk-browser-'));
    const context = await chromium.launchPersistentContext(folder, {
      ...launchOptions,
      baseURL,
      viewport,
      locale,
      timezoneId,
      colorScheme,
      hasTouch,
      isMobile,
      permissions,
    });
    await context.addInitScript((isFinger) => {
      if (location.protocol === 'about:') return; // the first page of a browser has no storage
      // Two pages at once would make every second look-up ambiguous.
      localStorage.setItem('platform.motion', 'reduced');
      // A journey presses faster than fingers, and looks first.
      if (!isFinger) localStorage.setItem('platform.press', 'any');
    }, hasFingers);
    await use(context);
    await context.close();
    await rm(folder, { recursive: true, force: true, maxRetries: 3 });
  },
  page: async ({ context }, use) => use(context.pages()[0] ?? (await context.newPage())),
  app: async ({ page }, use) => {
    await page.goto('/app');
    await page.locator('#root > *').first().waitFor();
    await use(page);
  },
});
