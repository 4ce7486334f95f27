// Somebody who taps at random, with a bad network and restarts: `npx tsx e2e/randomUse.ts [minutes] [seed]` after a
// build. Ends at the first uncaught error, blank screen or hole in a list, and tells how much memory the app held before
// each restart.
import { mkdtemp, rm } from 'node:fs/promises';
import os from 'node:os';
import path from 'node:path';
import { type BrowserContext, chromium, type Page } from '@playwright/test';
import { settleInvitation } from './account';
import { browserPath } from './browser';
import { controlOf } from './control';
import { startServer } from './server';

const MINUTES = Number(process.argv[2] ?? 15);
const SEED = Number(process.argv[3] ?? 1);
const ACTIONS_A_RUN = 250;
const VIEWPORT = { width: 390, height: 844 };

/** The same numbers for the same seed, so that a failure can be seen again. */
function createRandom(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state * 48_271) % 2_147_483_647;
    return state / 2_147_483_647;
  };
}

const random = createRandom(SEED);
const pick = <T>(values: readonly T[]): T => values[Math.floor(random() * values.length)] as T;
const control = (address: string) => controlOf(address);

type Action = (page: Page, services: ReturnType<typeof control>) => Promise<unknown>;

const somewhere = () => [random() * VIEWPORT.width, random() * VIEWPORT.height] as const;

/** Mostly a button or a field, as a person would, now and then beside it. */
const tap: Action = async (page) => {
  const marked = await page.evaluate((chance) => {
    const places = [...document.querySelectorAll('[role=button],[role=link],[role=tab],[role=switch],button,input,a')]
      .map((element) => element.getBoundingClientRect())
      .filter(({ x, y, width, height }) => width > 0 && height > 0 && x >= 0 && y >= 0 && x < 390 && y < 844)
      .map(({ x, y, width, height }) => [x + width / 2, y + height / 2] as const);
    return places[Math.floor(chance * places.length)];
  }, random());
  const [x, y] = random() < 0.9 && marked ? marked : somewhere();
  await page.mouse.click(x, y, { clickCount: random() < 0.1 ? 2 : 1 });
};

const drag: Action = async (page) => {
  await page.mouse.move(...somewhere());
  await page.mouse.down();
  await page.mouse.move(...somewhere(), { steps: 8 });
  await page.mouse.up();
};

const scroll: Action = async (page) => {
  await page.mouse.move(...somewhere());
  await page.mouse.wheel(0, (random() - 0.3) * 2_000);
};

const type: Action = (page) => page.keyboard.type(pick(['light', 'mara@vyk.example', '😀 ', "' OR 1", 'ß']));
const back: Action = (page) => page.evaluate(() => window.__platform.pressBack());

const changeNetwork: Action = (page) =>
  page.evaluate((isConnected) => window.__platform.setConnectivity({ isConnected }), random() < 0.6);

const lookAway: Action = async (page) => {
  await page.evaluate(() => window.__platform.setAppState('background'));
  await page.waitForTimeout(random() * 1_500);
  await page.evaluate(() => window.__platform.setAppState('active'));
};

const failSomewhere: Action = (_, services) =>
  services.fault({
    ...pick([{ status: 500 }, { status: 404, body: '<html>not here</html>' }, { delayMs: 4_000 }, { drop: true }]),
    path: pick(['.', 'manifest', 'graphql', 'json', 'images']),
    times: 1 + Math.floor(random() * 10),
  });

const mend: Action = (_, services) => services.clearFaults();

const ACTIONS: readonly (readonly [share: number, action: Action])[] = [
  [70, tap],
  [8, drag],
  [8, scroll],
  [2, type],
  [5, back],
  [2, changeNetwork],
  [2, lookAway],
  [1, failSomewhere],
  [2, mend],
];

function nextAction(): Action {
  return pick(ACTIONS.flatMap(([share, action]) => Array<Action>(share).fill(action)));
}

/** What a person would call an empty screen: no word and no picture of any size. */
const isBlank = (page: Page) =>
  page.evaluate(
    () =>
      !document.querySelector('#root')?.textContent?.trim() &&
      ![...document.querySelectorAll('img,video,svg,iframe')].some((element) =>
        element.checkVisibility({ opacityProperty: true, visibilityProperty: true }),
      ),
  );

/** A long list that draws nothing where it stands, and where that is. */
const findHole = (page: Page) =>
  page.evaluate(() => {
    const { x, y } = { x: innerWidth / 2, y: innerHeight / 2 };
    let list = document.elementFromPoint(x, y);
    while (list && !(list.clientHeight > 300 && list.scrollHeight > list.clientHeight + 400)) list = list.parentElement;
    if (!list || getComputedStyle(list).overflowY !== 'auto') return '';
    const { top, bottom } = list.getBoundingClientRect();
    const isSeen = (element: Element) => {
      const place = element.getBoundingClientRect();
      return place.height > 0 && place.bottom > top && place.top < bottom;
    };
    const says = (element: Element) => element.matches('img,video,svg') || element.firstChild instanceof Text;
    if ([...list.querySelectorAll('*')].some((element) => says(element) && isSeen(element))) return '';
    return `${list.closest('[data-testid]')?.getAttribute('data-testid')} at ${list.scrollTop} of ${list.scrollHeight}`;
  });

/** In megabytes, without what is only waiting to be cleared away. */
async function memoryOf(context: BrowserContext, page: Page): Promise<number> {
  const session = await context.newCDPSession(page);
  await session.send('HeapProfiler.collectGarbage');
  const { usedSize } = await session.send('Runtime.getHeapUsage');
  await session.detach();
  return Math.round(usedSize / 1e6);
}

/** What comes within some seconds is on its way. */
async function lookForEmptiness(page: Page): Promise<string> {
  const look = async () => {
    if (await isBlank(page)) return `a blank screen at ${page.url()}`;
    const hole = await findHole(page);
    return hole && `a hole in ${hole}`;
  };
  if (!(await look().catch(() => 'no answer'))) return '';
  await page.waitForTimeout(5_000);
  return look().catch(() => 'no answer');
}

async function main(): Promise<number> {
  const server = await startServer('--no-build');
  const services = control(server.address);
  const folder = await mkdtemp(path.join(os.tmpdir(), 'vyk-random-'));
  const context = await chromium.launchPersistentContext(folder, { executablePath: browserPath(), viewport: VIEWPORT });
  // The tool that runs this file names each function with a helper that a page doesn't have.
  await context.addInitScript('globalThis.__name = (named) => named');
  const page = context.pages()[0] ?? (await context.newPage());
  const errors: string[] = [];
  page.on('pageerror', ({ stack, message }) => {
    const isLateLayout = message.startsWith('ResizeObserver loop'); // the rest comes in the next frame
    if (!isLateLayout) errors.push(stack ?? message);
  });
  page.on('crash', () => errors.push('the page crashed'));
  context.on('page', (other) => void other.close()); // links that open beside the app

  const end = Date.now() + MINUTES * 60_000;
  let count = 0;
  let trouble = '';
  while (Date.now() < end && !trouble) {
    await page.goto(`${server.address}/app`);
    await settleInvitation(page);
    await page.waitForTimeout(3_000);
    for (let action = 0; action < ACTIONS_A_RUN && Date.now() < end && !trouble; action++) {
      await nextAction()(page, services).catch((error) => console.log(`  ${String(error).split('\n')[0]}`));
      await page.waitForTimeout(random() * 400);
      count++;
      if (errors.length > 0) trouble = errors.join('\n');
      else trouble = await lookForEmptiness(page);
    }
    console.log(`${count} actions, ${await memoryOf(context, page)} MB`);
  }
  if (trouble) {
    await page.screenshot({ path: path.join('test-results', 'randomUse.png') });
    console.log(`After ${count} actions with seed ${SEED}:\n${trouble}`);
  }
  await context.close();
  await server.close();
  await rm(folder, { recursive: true, force: true, maxRetries: 3 });
  return trouble ? 1 : 0;
}

main().then((code) => process.exit(code));
